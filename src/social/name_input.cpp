#include "social/name_input.h"

#include <algorithm>

#include "data/user_settings.h"
#include "engine/fields.h"
#include "engine/keyboard.h"
#include "engine/touch.h"
#include "engine/utf8.h"
#include "shell/string_extensions.h"
#include "social/bad_word_filter.h"
#include "social/emoji_helper.h"
#include "ui/input_field.h"
#include "ui/toast_manager.h"

namespace game {
namespace {

const engine::Register<NameInput> registered{"NameInput"};

int CountVisibleCharacters(std::string_view text) {
  int count = 0;
  for (size_t at = 0; at < text.size();)
    if (engine::NextCodePoint(text, at) > ' ') ++count;
  return count;
}

}  // namespace

void NameInput::Describe(engine::Fields& fields) {
  fields("ActiveButton", ActiveButton);
  fields("DeactiveButton", DeactiveButton);
  fields("AllowsAllLetters", AllowsAllLetters);
  fields("WarningPosition", WarningPosition);
}

InputField& NameInput::Field() const { return *Host().Get<InputField>(); }

void NameInput::OnCreated() {
  Field().OnValueChanged = engine::Action(*this, [this] { OnChanged(); });
  UpdateButton();
}

std::string NameInput::Name() const {
  const bool isComposing = Field().IsOpen() && !engine::Keyboard::Instance().Composition().empty();
  if (isComposing) {
    Field().Close();  // commits the text
    Field().Open();
  }
  return std::string(StringExtensions::Trim(Field().Text()));
}

bool NameInput::IsLongEnough() const { return RegexLib::CountNameLetters(Clean(Field().ShownText())) > 2; }

bool NameInput::Validate() const {
  if (!Field().CanBeClicked) return false;  // a name is already being sent
  const std::string name = Name();          // commits the text first
  if (!IsLongEnough()) {
    Reject("Error_ThreeCharacters");
    return false;
  }
  if (!BadWordFilter::GetFilter().IsWordValid(name, UserSettings::Instance()->GetLanguage())) {
    Reject("Error_InvalidName");
    return false;
  }
  // If the tap on the send button has committed text that had to be corrected, the player should see the
  // corrected name first. The next tap sends it.
  const bool wasCorrectedByThisTap = _touchOfLastCorrection == engine::Input::Instance().Current().Number;
  return !wasCorrectedByThisTap;
}

void NameInput::Reject(std::string_view reasonTerm) const {
  Field().Open();  // the return key may have closed it
  ToastManager::ShowTerm(reasonTerm, engine::Vec3(WarningPosition, 0));
}

void NameInput::Clear() {
  Field().SetText("");
  UpdateButton();
}

void NameInput::Open() {
  Field().StaysOpen = Field().KeepsPlaceholder = true;
  Field().Open();
}

void NameInput::EnableInput(bool enabled) {
  Field().EnableInput(enabled);
  UpdateButton();
}

void NameInput::OnChanged() {
  const std::string& text = Field().Text();
  const std::string clean = Clean(text);
  if (!AllowsAllLetters && CountVisibleCharacters(clean) != CountVisibleCharacters(text))
    ToastManager::ShowTerm("CharacterNotSupported", engine::Vec3(WarningPosition, 0));
  const std::string_view name = engine::TruncateText(clean, CharacterLimit);
  if (name != text) {
    Field().SetText(std::string(name));
    _touchOfLastCorrection = engine::Input::Instance().Current().Number;  // for Validate
  }
  UpdateButton();
}

std::string NameInput::Clean(const std::string& text) const {
  if (AllowsAllLetters) return EmojiHelper::ParseEmojis(RegexLib::CleanLine(text));
  return std::string(StringExtensions::TrimStart(RegexLib::GetAvailableCharacters(text)));
}

void NameInput::UpdateButton() {
  const bool active = Field().CanBeClicked && IsLongEnough();
  if (ActiveButton) ActiveButton->SetActive(active);
  if (DeactiveButton) DeactiveButton->SetActive(!active);
}

}  // namespace game
