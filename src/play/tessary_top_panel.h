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

// The panel above the board, with slots for up to four goals. A goal's slot has the same index as the goal in
// Level::Goals.
class TessaryTopPanel : public engine::Component {
 public:
  void Describe(engine::Fields& fields) override;

  // Called when a new attempt starts. Shows the goals and the number of moves, empties the score bar, and
  // places the stars on it.
  void SceneReloadedSetups(Level& level);

  void ShowMovesLeft(int movesLeft);
  // Lets the number of bought moves fly from the offer to the moves counter. Called before CountUpMoves.
  void AnimateBoughtMoves(const engine::Label& offerLabel);
  // Makes the moves counter count up to the new number.
  void CountUpMoves(int movesLeft);
  // Moves the bar to the given score and lights the stars that it passes. Called by ScoreManager.
  void UpdateScoreBar(int score);

  // Shows how many pieces a goal still needs. At 0, a check mark appears as soon as no more pieces are flying
  // to the goal. `skipCheckAnimation`: shows no check mark.
  void UpdateGoalCount(int id, int count, bool skipCheckAnimation = false);
  // Returns the slot of the first goal for pieces of this type; 0 if there is none.
  int FindGoalIndex(ItemType itemType) const;
  // Returns the picture of the goal in this slot. Collected pieces fly to it.
  engine::Node& GoalImage(int id) const;
  // Returns the world scale at which a cell-sized picture exactly covers the goal's picture.
  float WorldScaleOfGoalImage(int id) const;
  // Called when another piece starts to fly to the goal in this slot, or when a piece is counted without
  // flying there.
  void IncreaseActiveCollectAnimationtCount(int id);
  // Called when a piece has been counted towards the goal in this slot.
  void PlayGoalCollectHit(int id);

  // Draws the goals above the dark overlay of a tutorial or a dialog, or restores their drawing order.
  void ChangeGoalLabelSorting(bool inFront);

  engine::Link<engine::Label> MovesLeftText, BoughtMoves;
  // The fill of the score bar, and the picture that rounds its right end.
  engine::Link<engine::Node> StarFillLayer, StarFillEnd;
  // The plate behind the goals, and the parent node of the goals.
  engine::Link<engine::Node> GoalPanelReference, GoalLabelContainer;
  // The character that peeks over the score bar, and its paws in front of the bar. Tutorials draw both above
  // the dark overlay.
  engine::Link<engine::Node> CharacterAnimationBottom, CharacterAnimationTop;
  std::vector<engine::Link<TopPanelGoalUI>> GoalUIList;
  std::vector<engine::Link<ScoreBarStar>> Stars;
  // Background that appears behind the goals while they are drawn above the dark overlay.
  const engine::Template* GoalHighlight = nullptr;

 private:
  void SetMovesText(int moves);
  void PopCounter(float strength, float seconds, int swingsPerSecond);
  void PlaceGoals();
  void InitStars(const std::array<int, 3>& starScores);
  void OnScoreBarUpdate(float score);
  void SetFill(float fraction);
  void LightNextStar();
  float FillFraction(float score) const;

  engine::Ref<Level> _currentLevel;
  int _shownMoves = 0;
  engine::Tween _movesTween, _counterPop;
  std::array<int, 3> _starScores{};
  int _currentStarIndex = 0;    // next star to light
  float _currentStarScore = 0;  // score that the bar shows now
  engine::Tween _starFillSequence;
  engine::Ref<engine::Node> _goalHighlight;  // exists while the goals are above the dark overlay
};

}  // namespace game
