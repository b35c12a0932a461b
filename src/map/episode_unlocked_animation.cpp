#include "map/episode_unlocked_animation.h"

#include "map/map_manager.h"

namespace game {

void EpisodeUnlockedAnimation::Process(bool wasSomethingShown, bool, Completion onComplete) {
  if (!wasSomethingShown) _mapManager->EpisodeUnlocked = false;
  onComplete(false);
}

bool EpisodeUnlockedAnimation::WillProcess() const { return _mapManager->EpisodeUnlocked; }

}  // namespace game
