// The level being played: its moves, goals and counters, and how it ends.
#pragma once

#include <array>
#include <deque>
#include <memory>
#include <optional>
#include <set>
#include <string>
#include <vector>

#include "board/abstract_tap_listener.h"
#include "board/attempt.h"
#include "board/goal.h"
#include "board/item_description.h"
#include "board/match_group.h"
#include "engine/component.h"
#include "engine/enum_names.h"
#include "engine/hold.h"
#include "engine/routine.h"
#include "engine/signal.h"
#include "engine/tween.h"
#include "levels/match_type.h"

namespace game {

enum class GroupId;
enum class InventoryItemType : int;
enum class ItemType;
class Item;
class ItemGroups;
class JellyManager;
class LevelBuilder;
class TessaryGrid;
class TessaryTopPanel;
class WinAnimation;
struct LevelOutcome;

// Phases of an attempt.
enum class LevelPhase {
  Playing,         // also while more moves are offered
  Lost,            // the loss has been reported
  GivenUp,         // lost because the player quit; nothing is counted or collected any more
  Won,             // celebration after the last goal
  Skippable,       // celebration that a tap can skip
  WinDialogShown,  // the win dialog is open
};

// A level being played, with its board, moves and goals. One instance per attempt, attached to the parent
// node of the cells, and filled by the level builder. When the node is destroyed, the level's routines and
// everything derived from PerLevel end with it.
//
// Sources: level.cpp (moves, counters, queries), level_goals.cpp, level_refill.cpp, level_end.cpp.
class Level : public engine::Component {
 public:
  Level();
  ~Level() override;
  void OnDestroyed() override { DropHolds(); }
  // Called when the attempt is over and its pieces are about to return to their pools. Resets the hold
  // counters, so that releasing a hold later can't end a turn or spread jelly.
  void DropHolds();

  // --- Setup ---

  game::Attempt Attempt;
  // Unique ID of the attempt, for analytics.
  const std::string GameId;
  LevelBuilder* CurrentLevelBuilder = nullptr;  // outlives the level
  engine::Ref<TessaryTopPanel> CurrentTopPanel;
  std::unique_ptr<TessaryGrid> CurrentGrid;
  std::unique_ptr<JellyManager> JellyItemManager;
  // Scores needed for one, two and three stars.
  std::array<int, 3> Stars{};
  // Whether the player won this level in an earlier attempt. If so, its tutorial isn't shown again.
  bool HasWonBefore = false;
  LevelPhase Phase() const { return _phase; }
  bool LevelWon() const { return _phase >= LevelPhase::Won; }

  // --- Moves ---

  int MaximumMovesAllowed = 0;
  int LevelMoves = 0;               // of the stored level, without any extras
  int MovesAtStart = 0;             // including league and A/B test extras
  int LevelIncreasedMoveCount = 0;  // bought during the level
  int MovesLeft() const { return MaximumMovesAllowed - _moves; }
  int MovesUserPerformed() const { return _moves; }
  // Returns the number of moves made and boosters used so far.
  int TurnNo() const { return _turnNo; }
  // Called when a move is made. After a win, also called for each remaining move. After the last move, the
  // board ignores taps.
  void IncreaseMoveCount();
  // Called when a booster is used.
  void IncreaseTurnNo() { ++_turnNo; }
  // Raised when one of the player's boosters or special items has been used in a level.
  static inline engine::Signal<const Level&, InventoryItemType> BoosterSpent;

  // --- Goals ---

  // Goals in the order in which they are shown. The index of a goal is its slot in the top panel.
  std::vector<Goal> Goals;
  // Returns the first goal for pieces of this type, or null.
  const Goal* GetGoalFromItemType(ItemType type) const;
  // Whether a goal still needs pieces of this type.
  bool CanBeCollected(ItemType itemType) const;
  // Whether all goals, or those for one type of piece, are met. Pieces that are still flying to the top panel
  // count as collected.
  bool IsGoalsCompleted() const;
  bool IsGoalCompleted(ItemType itemType) const;
  // Counts one piece towards its goal. If all goals are met, the level is won. `flightIsCounted`: whether the
  // piece has flown to the top panel.
  void DecreaseGoal(ItemType goalType, bool flightIsCounted = false);
  // Raises the number of pieces that the goal needs by one. Called when a new jelly appears or when soap
  // creates a bubble.
  void IncreaseGoal(ItemType goalType);
  // Called when a piece is about to fly to its goal. If it is the last piece that the goals need, blocks taps
  // and stops jelly from spreading until nothing moves any more.
  void PreCheckDecreaseGoal(ItemType goalType);
  // Number of bubbles that may still be created.
  int LeftBubbleCount() const;

  int MovesLeftBeforeWin = 0;

  // --- Counters ---

  // Numbers of pieces of each type, indexed by Index(ItemType). ItemCounts isn't exact for all types: special
  // items and stones, for example, are still counted after they have disappeared.
  std::vector<int> ItemCounts;          // pieces on the board
  std::vector<int> ToGoalToItemCounts;  // pieces flying to the top panel
  void IncreaseItemCountOnGrid(ItemType type) { ++ItemCounts[size_t(engine::Index(type))]; }
  void DecreaseItemCountOnGrid(ItemType type) { --ItemCounts[size_t(engine::Index(type))]; }
  // Determines when an ItemGroup with a DropInterval supplies its next piece.
  int TotalExplodedItemCount = 0;
  // Colours of all cubes that have entered the board, in ascending order.
  std::set<MatchType> MatchTypes;
  // Returns one of the colours in MatchTypes at random, or None if there are none.
  MatchType GetRandomCubeColor() const;

  // --- Refill ---

  std::unique_ptr<ItemGroups> CurrentItemGroups;
  bool HasIntervalGroups = false;
  // Pieces that enter each column first, before any are chosen from the groups.
  std::array<std::deque<ItemDescription>, MaxBoardSize> PreDefinedFills;

  // Creates a piece from the group. Returns null if the group has none to supply now.
  Item* GetItemByGroupId(GroupId id);
  // Returns the first of these groups that is due to supply a piece, or None. A group is due when more than
  // DropInterval pieces have exploded since this function last returned it.
  GroupId GetIntervalCompletedGroups(const std::vector<GroupId>& ids);
  // Stops all groups from supplying pieces of this type.
  void StopGenerationForItemType(ItemType type);
  // Stop supplying pieces of this type if those on the board and in flight are enough for its goal.
  void StopRefillIfNeeded(ItemType type);
  void StopRefillIfNeeded(ItemType type, const Goal& goal);
  // Returns how many more pieces of this type may be created; -1 if no goal counts them.
  int CanGenerateCount(ItemType type) const;

  // --- Potions ---

  // Sets the colours through which potions cycle: those stored in the level or, if there are none, the
  // colours of the cubes in `itemGroups`.
  void ParsePotionData(const std::vector<int>& potionColorData, const ItemGroups& itemGroups);
  // Returns the colour's index among the potion colours, or -1.
  int GetPotionMatchTypeIndex(MatchType type) const;
  // Return a colour from the level's list of potion colours: GetNextMatchType the one after `index`,
  // GetRandomMatchType a random one. Both set `index` to the position of the returned colour. If the list
  // is empty, both return None and leave `index` unchanged.
  MatchType GetNextMatchType(int& index) const;
  MatchType GetRandomMatchType(int& index) const;

  // --- Turns ---

  // Pieces that are notified of the end of a turn (IExplodeAware) or of a tap (ITouchAware).
  std::vector<engine::Ref<Item>> ExplodeAwareItem, TouchAwareItem;
  // Ends the turn that began with the last move: jelly spreads, and the pieces are notified. Called after
  // each tap that had an effect, and when the last active special item has finished. Does nothing while
  // special items are active, or if this turn has already ended.
  void ExplodeEnded();
  void TouchOccured();

  // --- Winning and losing ---

  // Raised when all moves are spent, when the attempt is lost, and when the celebration of a win is over.
  // Each dialog that opens then subscribes in its source file:
  //   const auto subscription = Level::AttemptLost.Subscribe(LostDialog::Show);
  static inline engine::Signal<Level&> MovesSpent, AttemptLost;
  // `afterCelebration`: see ShowWinDialog.
  static inline engine::Signal<const LevelOutcome&, bool> AttemptWon;

  // Delays the celebration after a win as long as the hold exists.
  [[nodiscard]] engine::Hold IncreaseBlockWin() { return WinBlockers.Take(); }
  engine::HoldCounter WinBlockers{"win"};

  // Returns the attempt with its current score, stars and goals. Can also be called before the level has
  // ended.
  LevelOutcome Outcome() const;
  // Called when all moves are spent. Offers more moves.
  void LostLevel();
  // Called when no move is possible any more. The level is lost without an offer of more moves.
  void LostLevelWithoutExtraMoves();
  // Ends the attempt as lost: reports the loss and shows LostDialog. Does nothing if the level has already
  // ended. `gaveUp`: whether the player quit the level.
  void Lose(bool gaveUp);
  // Called when the player has accepted an offer of more moves. Play continues a moment later.
  // `specialItems`: put onto the board as part of the offer.
  void ContinueLevelAfterDelay(int moves, std::vector<ItemType> specialItems);
  // Called when the player taps during the celebration. Skips the rest of it, if that is possible.
  void SkipWinAnimations();
  // Stores the win and its rewards, then shows the win dialog. `afterCelebration`: whether the celebration
  // was played to the end, including the stars.
  void ShowWinDialog(bool afterCelebration);

  engine::Ref<WinAnimation> CurrentWinAnimation;
  // Number of times that the player has been offered more moves in this attempt.
  int EgoDialogIndex = 0;
  // Points per remaining move if the celebration is skipped. Otherwise, a move earns
  // WinAnimation::RocketScore, and its rocket earns more points when it explodes.
  static constexpr int SkipRocketScore = 2300;
  static constexpr float TapToSkipDelay = 1.0f;  // seconds from the logo to the "tap to skip" text

 private:
  int CountPiecesToCreate(const Goal& goal) const;
  void Win();
  void AllowToSkip();
  void ShowTapToSkip();
  void HideTapToSkip();
  engine::Routine BlockInputWhileMoving();
  engine::Routine CelebrateWin();
  engine::Routine CelebrateMovesLeft();
  engine::Routine WaitForFallingItems();
  engine::Routine FadeTapToSkipText();
  engine::Routine ShowEgo();
  engine::Routine ContinueLevelDelayed(int moves, std::vector<ItemType> specialItems);

  LevelPhase _phase = LevelPhase::Playing;
  int _moves = 0;
  int _turnNo = 0;
  int _lastEndedMove = 0;  // number of the last move whose turn has ended
  double _startTime = 0;   // real seconds from the program's start to the first move; 0 before that move
  std::vector<MatchType> _potionColorList;

  // `Hold` objects that block taps and boosters, pause the hints and keep jelly from spreading.
  engine::Hold _lastMoveBlocker;
  InputBlocker _inputBlocker;
  engine::Hold _hintBlocker, _jellyBlocker;
  engine::RoutineHandle _lastFlightRoutine;  // blocks taps while the last pieces fly to their goals
  engine::RoutineHandle _celebration;
};

}  // namespace game
