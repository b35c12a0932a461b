#include "items/light_bulb_item.h"

#include "engine/sprite.h"
#include "play/particle_player.h"

namespace game {

static const engine::Register<LightBulbItem> registered{"LightBulbItem"};

void LightBulbItem::StartTranformationToNewLayer() {
  PlayAudio(0);
  CurrentSpriteRenderer->Picture = engine::Picture("items/light_bulb_1");
  _light = PlayParticleOnItem(0);
  ChangeSorting(GetSorting());
}

void LightBulbItem::ChangeSorting(Sorting sorting) {
  LayeredItem::ChangeSorting(sorting);
  if (_light) _light->Sort(sorting.Above(1));
}

}  // namespace game
