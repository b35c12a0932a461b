#include "map/level_unlocked_animation.h"

#include "board/level_builder.h"
#include "data/chest_helper.h"
#include "engine/tween.h"
#include "map/level_button.h"
#include "map/map_manager.h"
#include "map/new_map_page.h"

namespace game {

void LevelUnlockedAnimation::Process(bool status, bool shouldWaitForNextProcess, Completion onComplete) {
  if (!LevelBuilder::LastLevel->MovedToNextLevel || _mapManager->EpisodeUnlocked) return onComplete(false);
  // If another step of the opening sequence follows, it has to wait until this animation has ended.
  const bool moreFollows = shouldWaitForNextProcess || ChestHelper::Instance()->UserHasTavoChest();
  engine::Sequence sequence(*_mapManager);
  sequence.AppendCallback(
      [map = _mapManager] { map->NewMapContent->CurrentLevelButton().PlayButtonAnimation(); });
  sequence.AppendInterval(moreFollows ? 1.8f : 0.85f);
  sequence.OnComplete([onComplete] { onComplete(true); });
}

}  // namespace game
