// Text input from the keyboard.
#pragma once

#include <functional>
#include <string>
#include <string_view>
#include <utility>

#include "engine/math.h"

namespace engine {

// Edits the text of the open input field. While no field is open, the on-screen keyboard is hidden, and input
// methods don't intercept key presses.
class Keyboard {
 public:
  // Starts editing, at the end of the text. `area`: position of the field, in window pixels from the lower
  // left, like touches. The on-screen keyboard doesn't cover the field, and suggestions of an input method
  // appear next to it.
  void Open(std::string text, Rect area);
  // Ends editing. Text that an input method was still composing is kept.
  void Close();
  bool IsOpen() const { return _open; }

  // The text of the field. Long input arrives in several pieces between two frames, and a piece may end in
  // the middle of an emoji. So apply length limits in OnFrame, when all pieces have arrived.
  std::string Text;
  // Text that an input method is still composing. Input fields show it right after `Text`.
  const std::string& Composition() const { return _composition; }
  // ConsumeEnter returns whether the Enter key has been pressed since its last call. ConsumeBack does the
  // same for the back key.
  bool ConsumeEnter() { return std::exchange(_enter, false); }
  bool ConsumeBack() { return std::exchange(_back, false); }

  // Inserts typed text. Called by the application, or by a test, at any time between frames.
  void Type(std::string_view piece);
  // Sets the text that is being composed. Long text arrives in several pieces. `start`: position of this
  // piece in the whole text.
  void Compose(std::string_view piece, int start);
  // Inserts text from the clipboard: as one line, and without invalid characters.
  void Paste(std::string_view text);
  // Deletes the last character as a whole, even an emoji that consists of several code points.
  void Backspace();
  void PressEnter() { _enter = _open && _composition.empty(); }
  void PressBack() { _back = _open; }

  // Shows or hides the system's keyboard; set by the application.
  std::function<void(bool open, Rect area)> Show;

  // The keyboard of the running application; it always exists.
  static Keyboard& Instance();

 private:
  std::string _composition;
  bool _open = false, _enter = false, _back = false;
};

}  // namespace engine
