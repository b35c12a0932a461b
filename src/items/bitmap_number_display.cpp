#include "items/bitmap_number_display.h"

#include <algorithm>

#include "board/sorting.h"
#include "engine/fields.h"
#include "engine/sprite.h"

namespace game {
namespace {
const engine::Register<BitmapNumberDisplay> registered{"BitmapNumberDisplay"};
constexpr float DigitWidth = 0.3f;
constexpr float MissingDigitShift = 0.1f;

// Returns 0 for negative numbers, which aren't shown.
size_t CountDigits(int number) {
  if (number < 0) return 0;
  size_t count = 1;
  for (int rest = number / 10; rest > 0; rest /= 10) ++count;
  return count;
}
}  // namespace

void BitmapNumberDisplay::Describe(engine::Fields& fields) {
  fields("Sprites", Sprites);
  fields("SpriteRenderers", SpriteRenderers);
}

void BitmapNumberDisplay::Show(int number) {
  const size_t places = SpriteRenderers.size(), shown = std::min(CountDigits(number), places);
  // Shorter numbers are moved to the left, so that they stay centred.
  const float unitsX = -float(places - shown) * MissingDigitShift;
  int rest = number;
  for (size_t i = 0; i < places; ++i) {
    const int digit = rest % 10;
    rest /= 10;
    const auto& slot = SpriteRenderers[i];
    if (!slot) continue;
    slot->SetEnabled(i < shown);
    if (i >= shown) continue;
    slot->Picture = Sprites.at(size_t(digit));
    slot->Host().SetPosition(engine::Vec3(unitsX - float(i) * DigitWidth, 0, 0));
  }
}

void BitmapNumberDisplay::UpdateSorting(const Sorting& sorting) {
  int order = 0;
  for (const auto& slot : SpriteRenderers)
    if (slot) sorting.Above(order++).ApplyTo(slot->Host());
}

}  // namespace game
