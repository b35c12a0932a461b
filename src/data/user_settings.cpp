#include "data/user_settings.h"

#include "data/keys.h"
#include "data/simple_db_property_dao.h"
#include "engine/texts.h"

namespace game {
namespace {

int CountThisStart() {
  SimpleDbPropertyDao& properties = *SimpleDbPropertyDao::Instance();
  const int before = StoredNumber(properties.FindValueByKey(KeyCounter));
  properties.UpdateOrCreateValueByKey(KeyCounter, std::to_string(before + 1));
  return before + 1;
}

// What was never switched is on.
bool IsOn(StoredKey key) { return SimpleDbPropertyDao::Instance()->FindValueByKey(key).value_or("t") == "t"; }

void Switch(StoredKey key, bool on) {
  SimpleDbPropertyDao::Instance()->UpdateOrCreateValueByKey(key, on ? "t" : "f");
}

}  // namespace

UserSettings::UserSettings() : PlayCount(CountThisStart()) {}

std::string UserSettings::GetLanguage() const {
  return SimpleDbPropertyDao::Instance()->FindValueByKey(KeyLang).value_or(
      ExtractLanguage(engine::SystemLocale()));
}

void UserSettings::SetLanguage(std::string_view code) {
  SimpleDbPropertyDao::Instance()->UpdateOrCreateValueByKey(KeyLang, std::string(code));
}

std::string UserSettings::ExtractLanguage(std::string_view locale) {
  const std::string_view language = locale.substr(0, locale.find_first_of("_-.@"));
  if (language == "pt") return "pt-BR";
  for (const char* known : {"zh", "fr", "de", "it", "ja", "ru", "es", "tr"})
    if (language == known) return known;
  return "en";
}

bool UserSettings::IsChatEnabled() const { return IsOn(KeyChatEnabled); }

void UserSettings::SetChatEnabled(bool on) { Switch(KeyChatEnabled, on); }

bool UserSettings::IsMusicEnabled() const { return IsOn(KeyMusic); }

bool UserSettings::IsFxEnabled() const { return IsOn(KeyFx); }

void UserSettings::SetMusicEnabled(bool on) {
  Switch(KeyMusic, on);
  MusicSwitched(on);
}

void UserSettings::SetFxEnabled(bool on) {
  Switch(KeyFx, on);
  FxSwitched(on);
}

}  // namespace game
