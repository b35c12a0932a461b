// Turns a stored level into a playable board, and creates every piece that enters the board.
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
#include "engine/signal.h"
#include "engine/tween.h"
#include "levels/level_meta_data.h"

namespace engine {
class BoxCollider;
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

// Central component of the gameplay scene. Loads the level when the scene starts, and rebuilds the board for
// each attempt: the pieces return to their pools, then a new node is created for the cells and their Level.
//
// Attached to the node in the middle of the area for the board.
//
// Sources: level_builder.cpp (scene and attempts), level_builder_board.cpp (cells, columns, goals),
// level_builder_items.cpp (pieces), level_builder_boosters.cpp (special items that are dropped onto the
// board), level_builder_end.cpp (tap to skip), level_builder_ab.cpp (extra moves in an A/B test).
class LevelBuilder : public engine::Component, public engine::SingleInstance<LevelBuilder> {
 public:
  void Describe(engine::Fields& fields) override;
  void OnCreated() override;
  void OnStart() override;
  void OnDestroyed() override;

  // Switches to the gameplay scene and starts the attempt there.
  static void Open(Attempt attempt);

  // --- Available everywhere, even after the scene has ended ---

  // The attempt that starts when the gameplay scene is loaded. For the level being played, use ActiveLevel
  // instead.
  static inline engine::PerRun<Attempt> OpenedAttempt;
  // The level being played, or null.
  static Level* ActiveLevel();
  static inline engine::PerRun<game::LastLevel> LastLevel;
  // Whether the board is ready to be played. No hints are shown until then.
  static inline engine::PerRun<bool> BackgroundAssetsLoaded{false};
  // Called when the account changes. Sets OpenedAttempt to the player's highest level and clears LastLevel.
  static void Reset();

  // --- Attempts ---

  // Called after a loss. Restarts the level in the same scene as soon as the board has settled.
  // `specialItems`: chosen by the player for the new attempt.
  void RetryLevel(std::vector<ItemType> specialItems = {});
  // Raised by RetryLevel. `spentAllMoves`: whether the player had run out of moves in the lost attempt.
  static inline engine::Signal<bool> LevelRetried;
  // Starts the next song. Further calls in the same attempt have no effect.
  void PlayMusic();
  void PlayTutorial(std::unique_ptr<TutorialBase> tutorial);
  // Delays the start of the level as long as the hold exists. Meanwhile, the loading screen stays.
  [[nodiscard]] engine::Hold HoldLevelStart() { return _levelStartHolds.Take(); }
  // Handles a tap on a cell. Overridden by the level editor, where a tap selects the cell.
  virtual void OnCellTapped(Cell& cell);

  Level* CurrentLevel() const;
  // CellContainer is the parent of the cells and holds the Level component; ItemContainer is the parent of
  // the pieces. In both, the centre of cell (x, y) is at (x, y).
  engine::Node& CellContainer() const { return *_cellContainer; }
  engine::Node& ItemContainer() const { return *_itemContainer; }

  // --- Creating pieces ---

  // If a piece can't be created, the functions in this section return null or false.

  // Creates a piece, together with the cage and the wall that the description asks for.
  Item* CreateItem(const ItemDescription& description);
  // Creates a piece of this type in the cell, without a cage or a wall.
  bool CreateItemAtCell(ItemType type, Cell& cell);
  // Create rockets that aren't in a cell.
  HorizontalRocketItem* CreateHorizantalRocket(engine::Vec3 position);
  HorizontalRocketItem* CreateVerticallRocket(engine::Vec3 position);
  HorizontalRocketItem* CreateRandomRocket(engine::Vec3 position);
  // Creates a bomb, rocket or disco ball for the cell, but doesn't put it there. `color`: colour of the
  // disco ball.
  SpecialItem* CreateSpecialItem(ItemType type, MatchType color, engine::Vec3 position, const Cell& cell);
  SpecialItem* CreateSpecialItemWithoutCell(ItemType type, MatchType color, engine::Vec3 position);
  // Creates the combo into which the special items of the group merge.
  SpecialItem* CreateComboItem(const MatchGroup& group, engine::Vec3 position);
  // Special items to drop onto the board. `Paid` items that find a place are taken from the player's
  // inventory, `Free` ones aren't. `Avoided` cells are used only if there is no room elsewhere.
  struct SelectedItems {
    std::vector<ItemType> Paid, Free;
    std::vector<Cell*> Avoided;
    bool PlayParticle = true;
    bool HasTutorial = false;  // a tutorial is shown, so the items appear immediately, without a sound
  };
  void CreateSelectedSpecialItems(const SelectedItems& items);
  // Raised with the special items that the player chose before the level, just before they are dropped.
  // Subscribers can add free ones.
  static inline engine::Signal<const Level&, SelectedItems&> SpecialItemsRequested;

  // --- End of a level ---

  // Whether to show the "tap to skip" text. Players who have seen it 30 times no longer need it.
  bool ShouldDisplayTapToSkipContent() const { return _currentTapToSkipCount < 30; }
  void IncreaseTapToSkipCount();
  // Called when the player skips the celebration with a tap.
  void TapToSkip();

  // --- Extra moves in the A/B test ---

  // Returns the number of extra moves for a level that the player has tried many times.
  int LevelMoveABCount(int levelNo) const;
  // Called when the player has made enough moves for the A/B test to count the attempt.
  static void IncreaseLevelTryCount(int levelNo);
  static void ResetLevelTryCount();

  // --- Parts of the scene ---

  engine::Link<engine::Sprite> NewMapBackgroundImage;
  engine::Link<CameraSizer> CurrentCameraSizer;
  engine::Link<TessaryTopPanel> CurrentTopPanel;
  // Panels that shake after heavy hits, such as a hammer blow.
  std::vector<engine::Link<engine::Node>> ShakePanels;
  engine::Link<game::WinLogoAnimation> WinLogoAnimation;
  engine::Link<game::WinCharsAnimation> WinCharsAnimation;
  engine::Link<engine::Label> TapToSkipText;
  engine::Link<engine::BoxCollider> TapToSkipCollider;
  const engine::Template* CellTemplate = nullptr;
  const engine::Template* TutorialManagerTemplate = nullptr;
  // Templates of pieces that fly to the top panel, and of pieces that fly into blasters and walls.
  const engine::Template* GenericCollectItem = nullptr;
  const engine::Template* BlasterItemCollectAnimation = nullptr;

 protected:
  // Lets the loading screen close.
  void ReleaseLoadingScreen();
  // Stored level from which the board is built.
  std::optional<LevelMetaData> _currentLevelMetaData;
  void ReplaceContainers();
  void CreateAndSetCurrentLevel(Attempt attempt);

 private:
  static inline engine::PerRun<engine::Ref<Level>> _activeLevel;

  // Defined in level_builder.cpp.
  engine::Routine StartLevel();
  void OnWindowResized();
  void SceneCreatedSetups();
  bool BeginAttempt(Attempt attempt);
  void ReturnToMap();
  void SceneReloadedSetups(const Attempt& attempt);
  void RecycleItem(Item& item);
  void ResetScene(Level& level);
  void ShowGoalsBanner();
  void OnBannerClosed();
  engine::Routine PlayIntroMusic();
  engine::Routine RetryWhenSettled(Attempt attempt);

  // Defined in level_builder_board.cpp.
  void BuildGrid(Level& level);
  void FillPredefinedQueues(Level& level, int separatorRow);
  Cell& CreateCell(int x, int y, Level& level);
  void InitLevel(Level& level, Attempt attempt);
  void CompleteBoard(const TessaryGrid& grid);
  void AddGoals(Level& level);
  void UpdateFillLayerGroups(Level& level);
  // Return the level's data for a position, and the group from which the piece there is chosen.
  const CellMetaData& CellData(int x, int y) const;
  const TiledObjectMetaData& ObjectAt(int x, int y) const;
  GroupId GroupAt(int x, int y) const;

  // Defined in level_builder_items.cpp.
  Item* CreateItemInternal(const ItemDescription& description);
  Item* WrapItem(const ItemDescription& description, Item& inner);
  void PutIntoCell(Item& item, Cell& cell);
  HorizontalRocketItem* CreateRocket(TiledEditorId direction, engine::Vec3 position);
  static ItemDescription DescriptionOf(const TiledObjectMetaData& object, const ItemGroups& groups);
  void UpdateItemFromMetaData(Cell& cell, const TiledObjectMetaData& data, const ItemGroups& groups);
  bool AreThereAvailableMatches(const Level& level) const;
  void TryCreateAMatch(Level& level);
  bool TryToChangeGroupItem(Level& level, GroupId group, ItemType type, int x, int y);

  // Defined in level_builder_boosters.cpp.
  void PopulateSelectedPreLevelItems(std::vector<Cell*> tutorialCells, bool hasTutorial);
  engine::Routine BlockBoardDuring(engine::Tween movement, engine::Hold taps, engine::Hold falls);
  void SpendSpecialItem(ItemType type);

  // Defined in level_builder_end.cpp.
  void PrepareTapToSkip();
  void PlaceTapToSkip();

  void ReadLevelMoveABData();

  engine::Hold _loadingScreen;
  engine::HoldCounter _levelStartHolds{"level start"};
  engine::Ref<Level> _currentLevel;
  engine::Ref<engine::Node> _cellContainer, _itemContainer;
  int _currentTapToSkipCount = 0;
  int _levelMoveABStartCount = 0, _levelMoveABInterval = 0;
  bool _musicStarted = false;
};

}  // namespace game
