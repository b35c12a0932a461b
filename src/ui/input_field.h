// Something that the player writes.
#pragma once

#include <string>

#include "engine/fields.h"
#include "engine/per_run.h"
#include "ui/base_button.h"

namespace engine {
class Label;
}

namespace game {

// A tap opens it. One field at a time is open: all that is typed goes there, until a touch beside it, the
// return key or the back key closes it. A line that is too long for the field shows its end.
class InputField : public BaseButton {
 public:
  void Describe(engine::Fields& fields) override;
  void OnStart() override;
  void OnFrame() override;
  void OnDisabled() override { Close(); }
  void PerformAction() override { Open(); }

  // What is written, without what an input method is still putting together.
  const std::string& Text() const { return _text; }
  // Puts something else there, also while the player writes. Doesn't raise OnValueChanged.
  void SetText(std::string text);

  void Open();
  void Close();
  bool IsOpen() const { return _open; }
  // Switched off, it closes and can't be opened.
  void EnableInput(bool enabled);

  int CharacterLimit = 0;  // in codes, as servers count (engine/utf8.h); 0 is no limit
  bool StaysOpen = false;  // touches beside it don't close it
  // What is wanted stands there until something is written; otherwise it goes when the field opens.
  bool KeepsPlaceholder = false;
  engine::Action OnValueChanged;  // the player has written or removed something
  engine::Action OnSubmit;        // the return key has closed it

  engine::Link<engine::Label> Label, Placeholder;
  engine::Link<engine::Node> Caret;

 private:
  bool IsLeft() const;
  void Read();
  void Show();
  void SlideTo(float slide);

  static inline engine::PerRun<engine::Ref<InputField>> _current{nullptr};

  std::string _text;
  std::string _shown;
  bool _open = false;
  float _slide = 0;  // how far the text has moved to the left
};

}  // namespace game
