// Opens the map of a player who has won some levels. The test can then tap buttons and read labels.
#pragma once

#include <functional>
#include <stdexcept>
#include <string>
#include <string_view>

#include "app/game_run.h"
#include "board/level_builder.h"
#include "data/inventory_item_type.h"
#include "engine/guard.h"
#include "engine/label.h"
#include "map/container_manager.h"
#include "map/map_manager.h"
#include "map/new_map_animation_controller.h"
#include "support/dialog_driver.h"
#include "ui/sprite_button_listener.h"
#include "ui/tessary_scene_manager.h"

namespace game {

// Example:
//   MapFixture map({.LevelsWon = 4});
//   map.StepUntilSettled();
//   map.Tap("Pages/Map/Bottom/LevelButton/Button");
struct MapFixture : DialogDriver {
  struct Setup {
    int LevelsWon = 0;
    int Stars = 0;         // in the star chest
    int StarsJustWon = 0;  // how many of the stars come from a level that was just won
    bool DailyBonus = false;
    std::function<void(PlayerData&)> BeforeOpening = {};  // called right before the map opens
  };

  explicit MapFixture(const Setup& setup) {
    PlayerData& player = *Run.Data;
    player.Inventory.SetInitialValues();
    for (int no = 1; no <= setup.LevelsWon; ++no) player.Levels.SaveOrUpdateLevel(no, 1000, 3);
    player.Inventory.SetItemAmount(InventoryItemType::Stars, setup.Stars, false, false);
    player.Chests.StarCollectCount = setup.StarsJustWon;
    if (setup.StarsJustWon) LevelBuilder::LastLevel->Won(setup.StarsJustWon);
    player.DailyBonus.InformDailyBonusAvailability(setup.DailyBonus);
    if (setup.StarsJustWon) TessarySceneManager::CurrentScene = Scenes::GamePlay;
    if (setup.BeforeOpening) setup.BeforeOpening(player);
    Loop.LoadScene("NewMapScene");
    Step(3);
    TessarySceneManager::CurrentScene = Scenes::Map;
  }

  MapManager& Manager() const { return *MapManager::Instance(); }
  // Returns the opening sequence, whose steps show new stars, events and so on.
  NewMapAnimationController& Chain() const { return *Manager().CurrentNewMapAnimationController; }
  ContainerManager& Pages() const { return *Manager().CurrentContainerManager; }
  // Whether the game accepts taps at the moment.
  bool CanTap() const { return SpriteButtonListener::Instance()->AreClicksEnabled(); }
  // Steps until the map has finished all its opening animations.
  void StepUntilSettled() const {
    for (int i = 0; i < 600 && Chain().AnimationFlowInProgress; ++i) Step();
    if (Chain().AnimationFlowInProgress) throw std::runtime_error("the map never settles");
  }

  // Returns the node with this path from the root of the scene.
  engine::Node& At(std::string_view path) const {
    engine::Node* node = Manager().Host().Find(path);
    if (!node) throw std::runtime_error("no \"" + std::string(path) + "\" on the map");
    return *node;
  }
  std::string TextAt(std::string_view path) const { return At(path).Get<engine::Label>()->Text(); }
  using DialogDriver::Tap;
  void Tap(std::string_view path) const { Tap(engine::Vec2(At(path).WorldPosition())); }

  engine::MemoryFiles Files;
  engine::Loop Loop;
  GameRun Run;
};

}  // namespace game
