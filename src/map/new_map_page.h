// The middle page of the map: the level button and other icons, in front of a picture of the toy room.
#pragma once

#include <functional>

#include "engine/component.h"
#include "engine/node.h"
#include "engine/object.h"
#include "engine/per_run.h"
#include "engine/routine.h"

namespace engine {
class Sprite;
}

namespace game {

class CLRankDisplay;
class CLStageButton;
class CameraSizer;
class LevelButton;
class MapDisplayController;
class MapManager;

class NewMapPage : public engine::Component {
 public:
  void Describe(engine::Fields& fields) override;
  void OnPause(bool paused) override;

  void FitToScreen(const CameraSizer& sizer);
  // Shows a background picture. `id`: 0 for the league's picture, 1 for the usual one. Calls
  // `onMapAssetLoaded` when the picture is visible.
  void LoadMapAsset(int id, std::function<void()> onMapAssetLoaded = {});
  // Whether the background picture is loaded.
  bool IsReady = false;
  // Updates the icons beside the map. Also updates the level button, unless the map's opening sequence is
  // still running.
  void PrepareMapDisplays();
  // During the league, replaces the level button with the league's stage, and the level chest with the
  // player's rank.
  void PrepareChampionsLeagueDisplay();

  // Returns the visible level button. It opens the next level, or the next stage of the league.
  game::LevelButton& CurrentLevelButton() const;

  // World position where coins from chests and events start their flight to the player's coin counter.
  static inline engine::PerRun<engine::Vec3> CoinAnimationStartPosition;

  engine::Link<MapManager> CurrentMapManager;
  engine::Link<engine::Sprite> BackgroundImage;
  engine::Link<game::LevelButton> LevelButton;
  engine::Link<engine::Node> LevelChest;
  // CLStageButton and CLRankDisplay replace the level button and the level chest during the league.
  engine::Link<game::CLStageButton> CLStageButton;
  engine::Link<game::CLRankDisplay> CLRankDisplay;
  engine::Link<game::MapDisplayController> MapDisplayController;
  engine::Link<engine::Node> TopContainer, BottomContainer;  // icons at the upper and at the lower edge

 private:
  void PlaceIcons(const CameraSizer& sizer);
  void CoverScreenWithBackground();
  void UpdateLevelButton();
  engine::Routine WaitForPicture(std::function<void()> onMapAssetLoaded);
};

}  // namespace game
