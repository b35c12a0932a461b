#include "engine/keyboard.h"

#include "engine/per_run.h"
#include "engine/utf8.h"

namespace engine {
namespace {
PerRun<Keyboard> instance;
}

Keyboard& Keyboard::Instance() { return *instance; }

void Keyboard::Open(std::string text, Rect area) {
  Text = std::move(text);
  _composition.clear();
  _open = true;
  _enter = _back = false;
  if (Show) Show(true, area);
}

void Keyboard::Close() {
  if (!std::exchange(_open, false)) return;
  Text += std::exchange(_composition, {});
  if (Show) Show(false, {});
}

void Keyboard::Type(std::string_view piece) {
  if (!_open) return;
  _composition.clear();
  Text += piece;
}

// Replaces the text that is being composed, or appends `piece` to it if a long text arrives in several
// pieces. `start` should be the position of `piece` in the whole text, but some systems set it to the
// position of the cursor. So the length is checked as well: every piece except the last has at least
// `FullPiece` bytes. If the text composed so far is shorter than that, `piece` replaces it.
void Keyboard::Compose(std::string_view piece, int start) {
  constexpr size_t FullPiece = 28;
  if (!_open) return;
  if (start == 0 || _composition.size() < FullPiece) _composition.clear();
  _composition += piece;
}

void Keyboard::Paste(std::string_view text) { Type(ToSingleLine(text)); }

void Keyboard::Backspace() {
  if (!_open || !_composition.empty()) return;
  size_t last = 0;
  for (size_t at = 0; at < Text.size(); at = CharacterEnd(Text, at)) last = at;
  Text.resize(last);
}

}  // namespace engine
