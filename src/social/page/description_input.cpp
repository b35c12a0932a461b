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

std::string Clean(const std::string& text) {
  const std::string clean = EmojiHelper::ParseEmojis(RegexLib::CleanLine(text));
  return std::string(engine::TruncateText(clean, DescriptionInput::CharacterLimit));
}

}  // namespace

InputField& DescriptionInput::Field() const { return *Host().Get<InputField>(); }

void DescriptionInput::OnCreated() {
  Field().OnValueChanged = engine::Action(*this, [this] { OnChanged(); });
}

std::string DescriptionInput::Text() const { return std::string(StringExtensions::Trim(Field().Text())); }

void DescriptionInput::SetText(const std::string& text) { Field().SetText(Clean(text)); }

void DescriptionInput::OnChanged() {
  if (const std::string clean = Clean(Field().Text()); clean != Field().Text()) Field().SetText(clean);
}

bool DescriptionInput::Validate() const {
  if (BadWordFilter::GetFilter().IsWordValid(Text(), UserSettings::Instance()->GetLanguage())) return true;
  ToastManager::ShowTerm("Error_InvalidDescription");
  return false;
}

void DescriptionInput::EnableInput(bool enabled) { Field().EnableInput(enabled); }

}  // namespace game
