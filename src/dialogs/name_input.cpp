#include "dialogs/name_input.h"

#include <algorithm>

#include "data/user_settings.h"
#include "dialogs/input_field.h"
#include "engine/fields.h"
#include "engine/utf8.h"
#include "shell/string_extensions.h"
#include "shell/toast_manager.h"
#include "social/bad_word_filter.h"

namespace game {
namespace {

const engine::Register<NameInput> registered{"NameInput"};

int CountLetters(std::string_view text) {
  int count = 0;
  for (size_t at = 0; at < text.size();)
    if (engine::NextCode(text, at) > ' ') ++count;
  return count;
}

}  // namespace

void NameInput::Describe(engine::Fields& fields) {
  fields("ActiveButton", ActiveButton);
  fields("DeactiveButton", DeactiveButton);
  fields("AllowsAllLetters", AllowsAllLetters);
  fields("WarningPosition", WarningPosition);
}

void NameInput::OnCreated() {
  _field = Host().Get<InputField>();
  _field->OnValueChanged = engine::Action(*this, [this] { Changed(); });
  ShowButton();
}

std::string NameInput::Name() const { return std::string(StringExtensions::Trim(_field->Text())); }

bool NameInput::IsLongEnough() const { return RegexLib::CountAsciiLetters(_field->Text()) > 2; }

bool NameInput::IsAllowed() const {
  if (!IsLongEnough()) return false;
  if (BadWordFilter::GetFilter().IsWordValid(Name(), UserSettings::Instance()->GetLanguage())) return true;
  ToastManager::Say("Error_InvalidName", engine::Vec3(WarningPosition, 0));
  return false;
}

void NameInput::Clear() {
  _field->SetText("");
  ShowButton();
}

void NameInput::Open() {
  _field->StaysOpen = _field->KeepsPlaceholder = true;
  _field->Open();
}

void NameInput::EnableInput(bool enabled) {
  _field->EnableInput(enabled);
  ShowButton();
}

void NameInput::Changed() {
  const std::string clean = Clean(_field->Text());
  const std::string_view name = engine::FirstCharacters(clean, CharacterLimit);
  if (name != _field->Text()) _field->SetText(std::string(name));
  ShowButton();
}

std::string NameInput::Clean(const std::string& text) const {
  if (AllowsAllLetters) return RegexLib::CleanLine(text);
  const std::string available = RegexLib::GetAvailableCharacters(text);
  if (CountLetters(available) != CountLetters(text))
    ToastManager::Say("CharacterNotSupported", engine::Vec3(WarningPosition, 0));
  return std::string(StringExtensions::TrimStart(available));
}

void NameInput::ShowButton() {
  const bool active = _field->CanBeClicked && IsLongEnough();
  if (ActiveButton) ActiveButton->SetActive(active);
  if (DeactiveButton) DeactiveButton->SetActive(!active);
}

}  // namespace game
