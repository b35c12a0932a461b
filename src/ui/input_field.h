// Lets the player type text, for example a name or a chat message.
#pragma once

#include <string>

#include "engine/fields.h"
#include "engine/per_run.h"
#include "ui/base_button.h"

namespace engine {
class Label;
}

namespace game {

// A text field that gets the focus when tapped. Only one field has the focus at a time. It receives all typed
// text until a touch outside, the return key or the back key ends the input. If a line is too long for the
// field, the end of the line is visible.
class InputField : public BaseButton {
 public:
  void Describe(engine::Fields& fields) override;
  void OnStart() override;
  void OnFrame() override;
  void OnDisabled() override { Close(); }
  void PerformAction() override { Open(); }

  // The entered text, without characters that an input method is still composing.
  const std::string& Text() const { return _text; }
  // The text as the player sees it, with the characters that an input method is still composing.
  const std::string& ShownText() const { return _shownText; }
  // Replaces the text, even while the player is typing. Doesn't raise OnValueChanged.
  void SetText(std::string text);

  void Open();
  void Close();
  bool IsOpen() const { return _open; }
  // Enables or disables the field. A disabled field loses the focus and ignores taps.
  void EnableInput(bool enabled);

  int CharacterLimit = 0;  // in code points, as servers count (engine/utf8.h); 0: no limit
  bool StaysOpen = false;  // touches outside don't end the input
  // Whether the placeholder stays until something is typed. If false, it disappears when the field gets the
  // focus.
  bool KeepsPlaceholder = false;
  engine::Action OnValueChanged;  // the player has changed Text or ShownText
  engine::Action OnSubmit;        // the return key has ended the input

  engine::Link<engine::Label> Label, Placeholder;
  engine::Link<engine::Node> Caret;

 private:
  bool IsBehindDialog() const;
  bool HandleTouchOutside() const;
  void Read();
  bool RefreshText();
  void ScrollText(float offset);

  static inline engine::PerRun<engine::Ref<InputField>> _current{nullptr};

  std::string _text;
  std::string _shownText;
  bool _open = false;
  float _textOffset = 0;  // how far the text is shifted to the left
};

}  // namespace game
