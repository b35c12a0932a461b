#include "data/user_settings.h"

#include "data/keys.h"
#include "data/simple_db_property_dao.h"
#include "engine/texts.h"

namespace game {
namespace {

int CountThisStart() {
  SimpleDbPropertyDao& properties = *SimpleDbPropertyDao::Instance();
  const int before = NumberOrZero(properties.FindValueByKey(KeyCounter));
  properties.UpdateOrCreateValueByKey(KeyCounter, std::to_string(before + 1));
  return before + 1;
}

// Whether a setting is on, which is the default.
bool IsOn(StoredKey key) { return SimpleDbPropertyDao::Instance()->FindValueByKey(key).value_or("t") == "t"; }

void Switch(StoredKey key, bool on) {
  SimpleDbPropertyDao::Instance()->UpdateOrCreateValueByKey(key, on ? "t" : "f");
}

}  // namespace

UserSettings::UserSettings() : PlayCount(CountThisStart()) {}

std::string UserSettings::GetLanguage() const {
  const auto chosen = SimpleDbPropertyDao::Instance()->FindValueByKey(KeyLang);
  return chosen ? *chosen : engine::LanguageFor(engine::SystemLocales());
}

void UserSettings::SetLanguage(std::string_view code) {
  SimpleDbPropertyDao::Instance()->UpdateOrCreateValueByKey(KeyLang, std::string(code));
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
