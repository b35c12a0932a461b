// The page in the middle of the map: the room of toys, the level button, and the icons around it.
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

  // Fits the page to the screen.
  void FitToScreen(const CameraSizer& sizer);
  // Shows the room: 1 by day, 0 while the player is in the league. The action runs when it can be seen.
  void LoadMapAsset(int id, std::function<void()> onMapAssetLoaded = {});
  // Its picture is there.
  bool IsReady = false;
  // Brings the icons up to date, and the level button unless the map is just showing what is new.
  void PrepareMapDisplays();
  // In the league, its stage and the player's place take the places of the next level and of the level chest.
  void PrepareChampionsLeagueDisplay();

  // The one that is shown: it leads into the next level, or into the next stage of the league.
  game::LevelButton& CurrentLevelButton() const;

  // Where the coins of rewards begin to fly.
  static inline engine::PerRun<engine::Vec3> CoinAnimationStartPosition;

  engine::Link<MapManager> CurrentMapManager;
  engine::Link<engine::Sprite> BackgroundImage;
  engine::Link<game::LevelButton> LevelButton;
  engine::Link<engine::Node> LevelChest;
  // For the league.
  engine::Link<game::CLStageButton> CLStageButton;
  engine::Link<game::CLRankDisplay> CLRankDisplay;
  engine::Link<game::MapDisplayController> MapDisplayController;
  engine::Link<engine::Node> TopContainer, BottomContainer;  // icons at the upper and at the lower edge

 private:
  engine::Routine WaitForPicture(std::function<void()> onMapAssetLoaded);
};

}  // namespace game
