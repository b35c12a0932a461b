// The panel above the board: goals, moves, score and stars.
#pragma once

#include <array>
#include <vector>

#include "engine/component.h"
#include "engine/tween.h"

namespace engine {
class Label;
class Node;
class Template;
}  // namespace engine

namespace game {

enum class ItemType;
class Level;
class ScoreBarStar;
class TopPanelGoalUI;

// A goal has the slot with its index in Level::Goals; there are at most four.
class TessaryTopPanel : public engine::Component {
 public:
  void Describe(engine::Fields& fields) override;

  // A new attempt: shows its goals and moves, and an empty score bar with the stars at their scores.
  void SceneReloadedSetups(Level& level);

  void ShowMovesLeft(int movesLeft);
  // The number of bought moves flies to the counter while the offer leaves and the level waits to go on. Then
  // the counter counts up.
  void SendMoves(const engine::Label& offered);
  void CountUpMoves(int movesLeft);
  // Moves the bar towards that score and lights the stars that it passes. ScoreManager calls it.
  void UpdateScoreBar(int score);

  // Shows what a goal still needs. At 0 it gets its check mark, once nothing flies there any more, unless
  // that is left out.
  void UpdateGoalCount(int id, int count, bool skipCheckAnimation = false);
  // The slot of the first goal of that kind; 0 when there is none.
  int FindGoalIndex(ItemType itemType) const;
  // The picture in a slot, to which collected pieces fly.
  engine::Node& GoalImage(int id) const;
  // The scale in the world at which a picture of one cell lies exactly over it.
  float WorldScaleOfGoalImage(int id) const;
  // One more piece flies to the slot; one has arrived.
  void IncreaseActiveCollectAnimationtCount(int id);
  void PlayGoalCollectHit(int id);

  // Lifts the goals over the dark of a tutorial or a dialog, and puts them back.
  void ChangeGoalLabelSorting(bool lifted);

  engine::Link<engine::Label> MovesLeftText, BoughtMoves;
  engine::Link<engine::Node> StarFillLayer;
  // Where a tutorial shows that these are the goals.
  engine::Link<engine::Node> GoalPanelReference, GoalLabelContainer;
  // The figure that looks over the panel; tutorials lift it, too.
  engine::Link<engine::Node> CharacterAnimationBottom, CharacterAnimationTop;
  std::vector<engine::Link<TopPanelGoalUI>> GoalUIList;
  std::vector<engine::Link<ScoreBarStar>> Stars;
  // What lifted goals lie on.
  const engine::Template* GoalHighlight = nullptr;

 private:
  void WriteMoves(int moves);
  void PlaceGoals();
  void InitStars(const std::array<int, 3>& starScores);
  void OnScoreBarUpdate(float score);
  bool LightNextStar();
  float Fraction(float score) const;

  engine::Ref<Level> _currentLevel;
  int _shownMoves = 0;
  engine::Tween _movesCount;
  std::array<int, 3> _starScores{};
  int _currentStarIndex = 0;    // the next star to be lit
  float _currentStarScore = 0;  // what the bar shows now
  engine::Tween _starFillSequence;
  engine::Ref<engine::Node> _goalHighlight;  // while they are lifted
};

}  // namespace game
