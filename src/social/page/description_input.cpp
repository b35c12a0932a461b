#include "social/page/description_input.h"

#include "data/user_settings.h"
#include "engine/utf8.h"
#include "shell/string_extensions.h"
#include "social/bad_word_filter.h"
#include "social/emoji_helper.h"
#include "ui/input_field.h"
#include "ui/toast_manager.h"

namespace game {
namespace {

const engine::Register<DescriptionInput> registered{"DescriptionInput"};

// The server counts each part of an emoji, and refuses what is too long.
std::string Clean(const std::string& text) {
  std::string clean = EmojiHelper::ParseEmojis(RegexLib::CleanLine(text));
  int length = 0;
  for (size_t begin = 0, at = 0; begin < clean.size(); begin = at) {
    for (const size_t end = engine::CharacterEnd(clean, begin); at < end; ++length)
      engine::NextCode(clean, at);
    if (length > DescriptionInput::CharacterLimit) clean.resize(begin);
  }
  return clean;
}

}  // namespace

InputField& DescriptionInput::Field() const { return *Host().Get<InputField>(); }

void DescriptionInput::OnCreated() {
  Field().OnValueChanged = engine::Action(*this, [this] { Changed(); });
}

std::string DescriptionInput::Text() const { return std::string(StringExtensions::Trim(Field().Text())); }

void DescriptionInput::SetText(const std::string& text) { Field().SetText(Clean(text)); }

void DescriptionInput::Changed() {
  if (const std::string clean = Clean(Field().Text()); clean != Field().Text()) Field().SetText(clean);
}

bool DescriptionInput::IsAllowed() const {
  if (BadWordFilter::GetFilter().IsWordValid(Text(), UserSettings::Instance()->GetLanguage())) return true;
  ToastManager::Say("Error_InvalidDescription");
  return false;
}

void DescriptionInput::EnableInput(bool enabled) { Field().EnableInput(enabled); }

}  // namespace game
