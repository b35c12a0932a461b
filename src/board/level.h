// The level that is being played: moves, goals, counts, and how it ends.
#pragma once

#include <array>
#include <deque>
#include <memory>
#include <optional>
#include <set>
#include <string>
#include <vector>

#include "board/attempt.h"
#include "board/goal.h"
#include "board/item_description.h"
#include "board/match_group.h"
#include "engine/component.h"
#include "engine/enum_names.h"
#include "engine/hold.h"
#include "engine/routine.h"
#include "engine/tween.h"
#include "levels/match_type.h"

namespace game {

enum class GroupId;
enum class ItemType;
class Item;
class ItemGroups;
class JellyManager;
class LevelBuilder;
class TessaryGrid;
class TessaryTopPanel;
class WinAnimation;
struct LevelOutcome;

// How far an attempt has come.
enum class LevelPhase {
  Playing,    // or more moves are offered
  Lost,       // which is told
  GivenUp,    // lost by the player's wish: nothing is counted or collected any more
  Won,        // the show after the last goal
  Skippable,  // it can be tapped away
  Shown,      // the dialog tells of the win
};

// One for each attempt. It sits on the node that holds the cells, owns the grid, and ends with that node: so
// do all routines that it runs and whatever is kept PerLevel. The level builder makes and fills it.
//
// Sources: level.cpp (moves, counts, questions), level_goals.cpp, level_refill.cpp, level_end.cpp.
class Level : public engine::Component {
 public:
  Level();
  ~Level() override;
  void OnDestroyed() override { Abandon(); }
  // The attempt is over and its pieces are about to be taken back. Holds that end from now on mean nothing
  // any more, so no turn ends and no jelly grows because of them.
  void Abandon();

  // --- What it is ---

  game::Attempt Attempt;
  // Another one for each attempt, for analytics.
  const std::string GameId;
  LevelBuilder* CurrentLevelBuilder = nullptr;  // outlives the level
  engine::Ref<TessaryTopPanel> CurrentTopPanel;
  std::unique_ptr<TessaryGrid> CurrentGrid;
  std::unique_ptr<JellyManager> JellyItemManager;
  // The scores for one, two and three stars.
  std::array<int, 3> Stars{};
  // The player won this level before.
  bool HasWonBefore = false;
  LevelPhase Phase = LevelPhase::Playing;
  bool LevelWon() const { return Phase >= LevelPhase::Won; }

  // --- Moves ---

  int MaximumMovesAllowed = 0;
  int LevelMoves = 0;                                             // those of the stored level alone
  int MovesGiven = 0;                                             // at the start
  int LevelIncreasedMoveCount = 0;                                // those bought during the level
  int MovesLeft() const { return MaximumMovesAllowed - _moves; }  // may be below 0
  int MovesUserPerformed() const { return _moves; }
  // One for each move and each booster.
  int TurnNo() const { return _turnNo; }
  // A move is made. The last one closes the board to taps.
  void IncreaseMoveCount();
  // A booster is used.
  void IncreaseTurnNo() { ++_turnNo; }

  // --- Goals ---

  // In the order in which they are shown; a goal's index is its slot in the top panel.
  std::vector<Goal> Goals;
  // The first goal of that kind, or none.
  const Goal* GetGoalFromItemType(ItemType type) const;
  // Whether a goal still needs pieces of that kind.
  bool CanBeCollected(ItemType itemType) const;
  // Whether all goals, or those of a kind, are met once everything that flies to the panel has arrived.
  bool IsGoalsCompleted() const;
  bool IsGoalCompleted(ItemType itemType) const;
  // One piece counts; the last one wins the level. Whoever flew it there has counted the flight in the top
  // panel.
  void DecreaseGoal(ItemType goalType, bool flightIsCounted = false);
  // One more is needed.
  void IncreaseGoal(ItemType goalType);
  // A piece is about to fly to its goal. The flight that finishes the level closes the board to taps and
  // stops the jelly; it opens again if the level isn't won when nothing moves any more.
  void PreCheckDecreaseGoal(ItemType goalType);
  // Bubbles that may still be made.
  int LeftBubbleCount() const;

  int MovesLeftBeforeWin = 0;

  // --- Counts, by Index(kind) ---

  std::vector<int> ItemCounts;          // on the board
  std::vector<int> ToGoalToItemCounts;  // on their way to the top panel
  void IncreaseItemCountOnGrid(ItemType type) { ++ItemCounts[size_t(engine::Index(type))]; }
  void DecreaseItemCountOnGrid(ItemType type) { --ItemCounts[size_t(engine::Index(type))]; }
  // Pieces that exploded in this level.
  int TotalExplodedItemCount = 0;
  // The colours of the cubes that came onto the board, in ascending order.
  std::set<MatchType> MatchTypes;
  // One of them by chance; None when there is none.
  MatchType GetRandomCubeColor() const;

  // --- Refill ---

  std::unique_ptr<ItemGroups> CurrentItemGroups;
  bool HasIntervalGroups = false;
  // What comes in before the groups are asked, by column.
  std::array<std::deque<ItemDescription>, MaxBoardSize> PreDefinedFills;

  // A new piece from the group, or none when it has nothing to give now.
  Item* GetItemByGroupId(GroupId id);
  // The first of the groups whose interval has come; it starts again. None when no one's has.
  GroupId GetIntervalCompletedGroups(const std::vector<GroupId>& ids);
  // No group gives that kind any more: at once, or when what is on the board and on its way covers the goal.
  void StopGenerationForItemType(ItemType type);
  void StopRefillIfNeeded(ItemType type);
  void StopRefillIfNeeded(ItemType type, const Goal& goal);
  // How many more of the kind may be made; -1 when no goal counts it.
  int CanGenerateCount(ItemType type) const;

  // --- Potions: a cycle of colours ---

  // The stored colours, or those of the groups when there are none.
  void ParsePotionData(const std::vector<int>& potionColorData, const ItemGroups& itemGroups);
  // Its place in the cycle, or -1.
  int GetPotionMatchTypeIndex(MatchType type) const;
  // Moves the index on, or to a place by chance, and gives the colour there; None when there is no cycle.
  MatchType GetNextMatchType(int& index) const;
  MatchType GetRandomMatchType(int& index) const;

  // --- Turns ---

  // Pieces that want to hear of the end of a turn (IExplodeAware) or of a tap (ITouchAware).
  std::vector<engine::Ref<Item>> ExplodeAwareItem, TouchAwareItem;
  // The explosions of a tap or of special items are over. Ends the turn: jelly grows, and the pieces hear of
  // it. Each move has one turn: it ends when no special item is at work any more, and what a booster, a
  // marker or fireworks set off later belongs to none.
  void ExplodeEnded();
  void TouchOccured();

  // --- End ---

  // The win waits while a hold is kept.
  [[nodiscard]] engine::Hold IncreaseBlockWin() { return WinBlocks.Take(); }
  engine::HoldCounter WinBlocks{"win"};

  // How the attempt stands now.
  LevelOutcome Outcome() const;
  // The moves are spent: offers more.
  void LostLevel();
  // Nothing can be done any more.
  void LostLevelWithoutExtraMoves();
  // It is over and not won: told once, then shown.
  void Lose(bool gaveUp);
  // The player took an offer of so many moves, with special items that come onto the board: play goes on a
  // moment later.
  void ContinueLevelAfterDelay(int moves, std::vector<ItemType> specialItems);
  // The moves left are spent or paid: the celebration, then the win dialog.
  void ContinueWinAfterMovesLeft();
  // The player tapped the show away.
  void SkipWinAnimations();
  // Once for each level. The celebration has shown the stars already, unless it was tapped away.
  void ShowWinDialog(bool afterCelebration = false);

  engine::Ref<WinAnimation> CurrentWinAnimation;
  // Offers of more moves that were shown.
  int EgoDialogIndex = 0;
  static constexpr int SkipRocketScore = 2300;   // for each move left when the show is skipped
  static constexpr float TapToSkipDelay = 1.0f;  // from the logo to the words that say so

 private:
  int OpenCount(const Goal& goal) const;
  void Win();
  // Neither taps nor boosters reach the board while it is kept.
  struct ClosedBoard {
    engine::Hold Taps, Boosters;
  };
  static ClosedBoard CloseBoard();
  void AllowToSkip();
  void ShowTapToSkip();
  void HideTapToSkip();
  void ShowMovesLeft();
  engine::Routine HoldWhileFlying();
  engine::Routine WaitForFallingItems();
  engine::Routine FadeTapToSkipText();
  engine::Routine ShowEgo();
  engine::Routine ContinueLevelDelayed(int moves, std::vector<ItemType> specialItems);

  int _moves = 0;
  int _turnNo = 0;
  int _endedTurn = 0;     // the number of its move
  double _startTime = 0;  // of the first move: real seconds since the program started; 0 before it
  std::vector<MatchType> _potionColorList;

  // Why the board and the boosters take no taps, and why the hints rest.
  engine::Hold _lastMove;
  ClosedBoard _ended;
  engine::Hold _endHints, _endJelly;
  engine::RoutineHandle _lastFlight;  // closes the board, too
};

}  // namespace game
