// Opens the dialog for entering the champions league or claiming its prize, when the map is shown.
#pragma once

#include "map/map_animation.h"

namespace game {

class ChampionsLeagueAnimation : public MapAnimation {
 public:
  // `showAfterActiveDialogIsClosed`: whether to wait until an open dialog has closed, instead of covering it.
  explicit ChampionsLeagueAnimation(bool showAfterActiveDialogIsClosed)
      : _showAfterActiveDialogIsClosed(showAfterActiveDialogIsClosed) {}
  void Process(bool wasSomethingShown, bool willMoreBeShown, Completion onComplete) override;
  bool WillProcess() const override;

 private:
  bool _showAfterActiveDialogIsClosed;
};

}  // namespace game
