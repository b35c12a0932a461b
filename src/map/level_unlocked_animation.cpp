#include "map/level_unlocked_animation.h"

#include "board/level_builder.h"
#include "data/chest_helper.h"
#include "engine/tween.h"
#include "map/level_button.h"
#include "map/map_manager.h"
#include "map/new_map_page.h"

namespace game {
namespace {
// Seconds until the next step: the length of LevelButtonUnlockAnimation or, if something else opens then,
// enough time to also see the new level on the button.
constexpr float AnimationTime = 0.85f, ViewingTime = 1.8f;
}  // namespace

void LevelUnlockedAnimation::Process(bool, bool willMoreBeShown, Completion onComplete) {
  if (!LevelBuilder::LastLevel->MovedToNextLevel || _mapManager->EpisodeUnlocked) return onComplete(false);
  const bool somethingFollows = willMoreBeShown || ChestHelper::Instance()->UserHasTavoChest();
  engine::Sequence sequence(*_mapManager);
  sequence.AppendCallback(
      [map = _mapManager] { map->NewMapContent->CurrentLevelButton().PlayButtonAnimation(); });
  sequence.AppendInterval(somethingFollows ? ViewingTime : AnimationTime);
  sequence.OnComplete([onComplete] { onComplete(true); });
}

}  // namespace game
