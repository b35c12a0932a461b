#include "items/hanoi_item.h"

#include "board/cell.h"
#include "engine/animator.h"
#include "engine/fields.h"
#include "engine/format.h"
#include "ui/audio_manager.h"

namespace game {

static const engine::Register<HanoiItem> registered{"HanoiItem"};

void HanoiItem::Describe(engine::Fields& fields) {
  LayeredItem::Describe(fields);
  fields("CurrentAnimator", CurrentAnimator);
}

// Plays the clip in which the top ring flies off. Neighbouring towers use different versions of the clip.
void HanoiItem::StartTranformationToNewLayer() {
  const Cell* cell = CurrentCell();
  if (_transformSequenceId < 0) _transformSequenceId = cell ? (cell->X + cell->Y) % 3 : 0;
  constexpr const char* versions[] = {"", "vers2", "vers3"};
  CurrentAnimator->Play(
      engine::Format("HanoiTransform{0}-{1}{2}", LayerCount + 1, LayerCount, versions[_transformSequenceId]));
  PlayAudio(0);
  AudioManager::FilterQueue(AudioTag::ClassicExplode);  // the tower is heard instead of the exploding group
  PlayParticle(size_t(3 - LayerCount));  // each ring has its own effect, starting with the top one
}

}  // namespace game
