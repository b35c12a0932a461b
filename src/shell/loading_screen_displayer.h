// The picture in front of a change of scenes, and of whatever else takes long.
#pragma once

#include <functional>
#include <string>

#include "shell/survivor.h"

namespace game {

// What the screen shows.
enum class LoadingType {
  None,
  Initial,  // the splash picture
  Default,
  Loading,  // a little car
  Rocket,
  Bomb,
  Discoball,
  DoubleBomb,
  DoubleRocket,
  RocketBomb,
  ToMap,            // one of the characters
  FacebookLoading,  // the car
  Gorvin,
  Pelto,
  Dusko,
  RandomRocket
};

class LoadingScreenDisplayer : public Survivor<LoadingScreenDisplayer> {
 public:
  // While it is shown, nobody can touch what lies behind. One that fades out counts as gone.
  static bool IsLoadingBeingDiplayed();

  // Fades it in and then runs the action. `bottomLineKey` names the words on it, if not the usual ones.
  void ShowLoading(LoadingType type, std::function<void()> onComplete = {}, std::string bottomLineKey = {});
  void StartFadeOut(std::function<void()> onComplete = {}, bool hideImages = false);
};

}  // namespace game
