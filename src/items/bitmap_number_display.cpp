#include "items/bitmap_number_display.h"

#include "board/sorting.h"
#include "engine/fields.h"
#include "engine/sprite.h"

namespace game {
namespace {
const engine::Register<BitmapNumberDisplay> registered{"BitmapNumberDisplay"};
constexpr float DigitWidth = 0.3f;
constexpr float MissingDigitShift = 0.1f;
}  // namespace

void BitmapNumberDisplay::Describe(engine::Fields& fields) {
  fields("Sprites", Sprites);
  fields("SpriteRenderers", SpriteRenderers);
}

void BitmapNumberDisplay::Show(int no) {
  const int places = int(SpriteRenderers.size());
  int shown = 0;
  for (const auto& slot : SpriteRenderers) {
    const bool hasDigit = no > 0 || (no == 0 && shown == 0);
    if (slot) slot->SetEnabled(hasDigit);
    if (!hasDigit) {
      no = -1;
      continue;
    }
    if (slot) slot->Picture = Sprites.at(size_t(no % 10));
    no /= 10;
    ++shown;
  }
  // Shorter numbers are moved to the left, so that they stay centred.
  for (int i = 0; i < shown; ++i)
    if (const auto& slot = SpriteRenderers[size_t(i)])
      slot->Host().SetPosition(
          engine::Vec3(float(i) * -DigitWidth - float(places - shown) * MissingDigitShift, 0, 0));
}

void BitmapNumberDisplay::UpdateSorting(const Sorting& sorting) {
  int order = 0;
  for (const auto& slot : SpriteRenderers)
    if (slot) sorting.Above(order++).ApplyTo(slot->Host());
}

}  // namespace game
