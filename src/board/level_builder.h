// Turns a stored level into a board that can be played, and makes every piece that comes onto it.
#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <span>
#include <string>
#include <vector>

#include "board/attempt.h"
#include "board/item_description.h"
#include "board/last_level.h"
#include "engine/component.h"
#include "engine/hold.h"
#include "engine/math.h"
#include "engine/node.h"
#include "engine/object.h"
#include "engine/per_run.h"
#include "engine/routine.h"
#include "engine/tween.h"
#include "levels/level_meta_data.h"

namespace engine {
class Box;
class Label;
class Sprite;
class Template;
}  // namespace engine

namespace game {

class CameraSizer;
class Cell;
class HorizontalRocketItem;
class Item;
class ItemGroups;
class Level;
class MatchGroup;
class SpecialItem;
class TessaryGrid;
class TessaryTopPanel;
class TutorialBase;
class WinCharsAnimation;
class WinLogoAnimation;

// The heart of the gameplay scene. It loads the level when the scene starts, and sets the board up anew for
// each attempt: a new node for the cells with its Level, the pieces taken back into their pools first.
//
// It sits on the node in the middle of the room for the board.
//
// Sources: level_builder.cpp (scene and attempts), level_builder_board.cpp (cells, columns, goals),
// level_builder_items.cpp (pieces), level_builder_boosters.cpp (special items that are dropped onto the
// board), level_builder_end.cpp (tap to skip), level_builder_ab.cpp (moves of the A/B test).
class LevelBuilder : public engine::Component, public engine::SingleInstance<LevelBuilder> {
 public:
  void Describe(engine::Fields& fields) override;
  void OnCreated() override;
  void OnStart() override;
  void OnDestroyed() override;
  void OnQuit() override;

  // Changes to the gameplay scene and plays that there.
  static void Open(Attempt attempt);

  // --- Known everywhere, also after the scene has gone ---

  // What was opened last. Of the level that is being played, ask the ActiveLevel.
  static inline engine::PerRun<Attempt> Opened;
  // The level being played, or none.
  static Level* ActiveLevel();
  static inline engine::PerRun<game::LastLevel> LastLevel;
  // The board stands and can be played: the hints may begin.
  static inline engine::PerRun<bool> BackgroundAssetsLoaded{false};
  // Goes back to the player's highest level and forgets the last win, when the account changes.
  static void Reset();

  // --- Attempts ---

  // The level is lost: begins it again in the same scene, as soon as the board is calm. The player takes
  // these special items along.
  void RetryLevel(std::vector<ItemType> specialItems = {});
  // Starts the next song, once for each attempt.
  void PlayMusic();
  void PlayTutorial(std::unique_ptr<TutorialBase> tutorial);
  // The player's finger has tapped that cell.
  virtual void OnCellTapped(Cell& cell);

  Level* CurrentLevel() const;
  // Holds the cells, the pieces and the level of this attempt: the middle of cell (x, y) is at (x, y).
  engine::Node& CellContainer() const { return *_cellContainer; }
  engine::Node& ItemContainer() const { return *_itemContainer; }

  // --- Pieces: ready to be put into a cell, or none when the kind can't be made, which is logged ---

  // With the cage and the wall that the description asks for around it.
  Item* CreateItem(const ItemDescription& description);
  // Puts a plain piece of that kind into the cell.
  bool CreateItemAtCell(ItemType type, Cell& cell);
  // Rockets stand in no cell.
  HorizontalRocketItem* CreateHorizantalRocket(engine::Vec3 position);
  HorizontalRocketItem* CreateVerticallRocket(engine::Vec3 position);
  HorizontalRocketItem* CreateRandomRocket(engine::Vec3 position);
  // A bomb, rocket or disco ball, as a group of that colour leaves it behind in the cell.
  SpecialItem* CreateSpecialItem(ItemType type, MatchType color, engine::Vec3 position, const Cell& cell);
  SpecialItem* CreateSpecialItemWithoutCell(ItemType type, MatchType color, engine::Vec3 position);
  // What the special items of the group become together.
  SpecialItem* CreateComboItem(const MatchGroup& group, engine::Vec3 position);
  // Drops special items onto the board: those that were chosen and are paid for when they find a place, and
  // those that are free. Excluded cells are only taken where there is no other room.
  struct SelectedItems {
    std::vector<ItemType> Paid, Free;
    std::vector<Cell*> Excluded;
    bool PlayParticle = true;
    bool TutorialPlays = false;  // they are there at once, without a sound
  };
  void CreateSelectedSpecialItems(const SelectedItems& items);

  // --- The end of a level ---

  // The words were not shown often enough yet.
  bool ShouldDisplayTapToSkipContent() const { return _currentTapToSkipCount < 30; }
  void IncreaseTapToSkipCount();
  // The player taps the show away.
  void TapToSkip();

  // --- Moves of the A/B test ---

  // More moves after many tries of a level.
  int LevelMoveABCount(int levelNo) const;
  // One more try of that level, and none.
  static void IncreaseLevelTryCount(int levelNo);
  static void ResetLevelTryCount();

  // --- Parts of the scene ---

  engine::Link<engine::Sprite> NewMapBackgroundImage;
  engine::Link<CameraSizer> CurrentCameraSizer;
  engine::Link<TessaryTopPanel> CurrentTopPanel;
  // Tremble when something heavy strikes.
  std::vector<engine::Link<engine::Node>> ShakePanels;
  engine::Link<game::WinLogoAnimation> WinLogoAnimation;
  engine::Link<game::WinCharsAnimation> WinCharsAnimation;
  engine::Link<engine::Label> TapToSkipText;
  engine::Link<engine::Box> TapToSkipCollider;
  const engine::Template* CellTemplate = nullptr;
  const engine::Template* TutorialManagerTemplate = nullptr;
  // The flights of collected pieces: to the top panel, and into blasters and walls.
  const engine::Template* GenericCollectItem = nullptr;
  const engine::Template* BlasterItemCollectAnimation = nullptr;

 protected:
  // The loading screen may go.
  void ReadyToBeSeen();
  // The stored level, and the board that is made from it: the old one is taken away first.
  std::optional<LevelMetaData> _currentLevelMetaData;
  void ReplaceContainers();
  void CreateAndSetCurrentLevel(Attempt attempt);

 private:
  static inline engine::PerRun<engine::Ref<Level>> _activeLevel;

  // Scene and attempts.
  engine::Routine StartLevel();
  void FollowWindow();
  void SceneCreatedSetups();
  bool BeginAttempt(Attempt attempt);
  void LeaveLevel();
  void SceneReloadedSetups(Attempt& attempt);
  void TakeBack(Item& item);
  void PrepareScene(Level& level);
  void ShowGoalsBanner();
  void AfterBanner();
  engine::Routine PlayIntroMusic();
  static engine::Routine WaitForAgreement();
  engine::Routine RetryWhenCalm(Attempt attempt);

  // Board.
  void BuildGrid(Level& level);
  void FillPredefinedQueues(Level& level, int separatorRow);
  Cell& CreateCell(int x, int y, Level& level);
  void LinkColumns(TessaryGrid& grid);
  void AddGoals(Level& level);
  void UpdateFillLayerGroups(Level& level);
  // What the level says of a place, and the group that its piece is drawn from.
  const CellMetaData& CellData(int x, int y) const;
  const TiledObjectMetaData& ObjectAt(int x, int y) const;
  GroupId GroupAt(int x, int y) const;

  // Pieces.
  Item* CreateItemInternal(const ItemDescription& description);
  Item* PutInto(const ItemDescription& description, Item& inner);
  void PutIntoCell(Item& item, Cell& cell);
  HorizontalRocketItem* CreateRocket(TiledEditorId direction, engine::Vec3 position);
  static ItemDescription DescriptionOf(const TiledObjectMetaData& object, const ItemGroups& groups);
  void UpdateItemFromMetaData(Cell& cell, const TiledObjectMetaData& data, const ItemGroups& groups);
  bool AreThereAvailableMatches(const Level& level) const;
  void TryCreateAMatch(Level& level);
  bool TryToChangeGroupItem(Level& level, GroupId group, ItemType type, int x, int y);

  // Special items that are dropped onto the board.
  void PopulateSelectedPreLevelItems(std::vector<Cell*> levelCells, bool tutorialPlays);
  engine::Routine HoldBoard(engine::Tween movement, engine::Hold taps, engine::Hold falls);
  void PayFor(ItemType type);

  // End.
  void PrepareTapToSkip();
  void PlaceTapToSkip();

  void ReadLevelMoveABData();

  engine::Hold _loadingScreen;
  engine::Ref<Level> _currentLevel;
  engine::Ref<engine::Node> _cellContainer, _itemContainer;
  int _currentTapToSkipCount = 0;
  int _levelMoveABStartCount = 0, _levelMoveABInterval = 0;
  bool _musicStarted = false;
};

}  // namespace game
