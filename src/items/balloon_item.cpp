#include "items/balloon_item.h"

#include "engine/random.h"
#include "items/item_resources.h"
#include "play/fall_listener.h"
#include "ui/audio_manager.h"

namespace game {

static const engine::Register<BalloonItem> registered{"BalloonItem"};

void BalloonItem::ReactToUpperFall() {
  if (FallListener) FallListener->EndFall(-1);
}

void BalloonItem::PlayExplodeAudio() {
  if (Resources) PlayAudio(size_t(engine::Random::Visuals().Range(0, int(Resources->AudioClips.size()))));
}

}  // namespace game
