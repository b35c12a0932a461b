#include "map/episode_unlocked_animation.h"

#include "map/map_manager.h"

namespace game {

void EpisodeUnlockedAnimation::Process(bool status, bool shouldWaitForNextProcess, Completion onComplete) {
  if (!status) _mapManager->EpisodeUnlocked = false;
  onComplete(false);
}

bool EpisodeUnlockedAnimation::WillProcess() const { return _mapManager->EpisodeUnlocked; }

}  // namespace game
