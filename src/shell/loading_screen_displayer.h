// The picture in front of a change of scenes.
#pragma once

namespace game {

class LoadingScreenDisplayer {
 public:
  // While it is shown, nobody can touch what lies behind. One that fades out counts as gone.
  static bool IsLoadingBeingDiplayed();
};

}  // namespace game
