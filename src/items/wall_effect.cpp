#include "items/wall_effect.h"

#include "engine/fields.h"
#include "engine/random.h"

namespace game {

static const engine::Register<WallEffect> registered{"WallEffect"};

void WallEffect::Describe(engine::Fields& fields) {
  fields("SideOverlay", SideOverlay);
  fields("Overlays", Overlays);
}

void WallEffect::ShowOverlays(int chanceInTen) {
  const auto mayShow = [&](engine::Node& part) {
    part.SetActive(engine::Random::Visuals().Range(0, 10) < chanceInTen);
  };
  mayShow(*SideOverlay);
  for (const auto& overlay : Overlays) mayShow(*overlay);
}

void WallEffect::UpdateSorting(Sorting sorting) {
  sorting.Above(5).ApplyTo(*SideOverlay);
  for (const auto& overlay : Overlays) sorting.Above(5).ApplyTo(*overlay);
}

}  // namespace game
