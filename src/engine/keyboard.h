// The keyboard, while something is written.
#pragma once

#include <functional>
#include <string>
#include <string_view>
#include <utility>

#include "engine/math.h"

namespace engine {

// Writes the text of the one field that is open. As long as none is, no input method takes keys away from the
// game, and a phone shows no keyboard.
class Keyboard {
 public:
  // Goes on at the end of the text. The area is that of the field, in pixels of the window from the lower
  // left, as touches are given: the system's keyboard leaves it free, and candidates show beside it.
  void Open(std::string text, Rect area);
  // What was still put together counts as written.
  void Close();
  bool IsOpen() const { return _open; }

  // What is written. A long text comes in pieces, so that it may end in half an emoji while the window tells
  // of them: read it once a frame, and set limits then.
  std::string Text;
  // What an input method is still putting together. It stands behind the text.
  std::string Composition;
  // Whether the return key, or the back key, was pressed since this was asked last.
  bool TakeEnter() { return std::exchange(_enter, false); }
  bool TakeBack() { return std::exchange(_back, false); }

  // Called by the window, or by a test, at any time between frames.
  void Type(std::string_view piece);
  // A long composition comes in full pieces, each with the place where it begins.
  void Compose(std::string_view piece, int start);
  // Text of other programs: without broken letters, and in one line.
  void Paste(std::string_view text);
  // Takes away the last whole character.
  void Erase();
  void Enter() { _enter = _open && Composition.empty(); }
  void Back() { _back = _open; }

  // Shows or hides the system's keyboard; set by the window.
  std::function<void(bool open, Rect area)> Show;

  // That of the running application; there always is one.
  static Keyboard& Instance();

 private:
  bool _open = false, _enter = false, _back = false;
};

}  // namespace engine
