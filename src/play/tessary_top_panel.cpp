#include "play/tessary_top_panel.h"

#include <algorithm>

#include "board/level.h"
#include "engine/fields.h"
#include "engine/format.h"
#include "engine/label.h"
#include "engine/node.h"
#include "engine/sprite.h"
#include "engine/template.h"
#include "play/score_bar_star.h"
#include "play/top_panel_goal_ui.h"
#include "shell/sorting_tools.h"
#include "ui/audio_manager.h"

namespace game {
namespace {

const engine::Register<TessaryTopPanel> registered{"TessaryTopPanel"};

// Horizontal positions of the score bar's ends, in the local coordinates of its stars.
constexpr float FillStartX = -5.83f, FillEndX = 3.591f;
// Horizontal scale of the score bar's fill when the bar is empty and when it is full.
constexpr float FillStartScale = 1, FillEndScale = 467;
// Horizontal scale at which the fill's rounded end is as wide as the fill.
constexpr float MaxFillEndScale = 0.095f;
constexpr float FillSeconds = 0.4f;

constexpr float FlightSeconds = 0.8f, CountUpSeconds = 0.4f;  // for bought moves

// Width available for all goals, and width of each goal, in the local coordinates of their slots.
constexpr float GoalRowWidth = 3.6f, GoalWidth = 0.8f, SmallGoalWidth = 0.7f;

// Added to the drawing order of goals that are brought to the front.
constexpr int FrontOrderOffset = 1000;

}  // namespace

void TessaryTopPanel::Describe(engine::Fields& fields) {
  fields("MovesLeftText", MovesLeftText);
  fields("BoughtMoves", BoughtMoves);
  fields("StarFillLayer", StarFillLayer);
  fields("StarFillEnd", StarFillEnd);
  fields("GoalPanelReference", GoalPanelReference);
  fields("GoalLabelContainer", GoalLabelContainer);
  fields("CharacterAnimationBottom", CharacterAnimationBottom);
  fields("CharacterAnimationTop", CharacterAnimationTop);
  fields("GoalUIList", GoalUIList);
  fields("Stars", Stars);
  fields("GoalHighlight", GoalHighlight);
}

void TessaryTopPanel::SceneReloadedSetups(Level& level) {
  _currentLevel = level;
  PlaceGoals();
  ShowMovesLeft(level.MovesLeft());
  InitStars(level.Stars);
}

// --- Moves ---

void TessaryTopPanel::ShowMovesLeft(int movesLeft) {
  _movesTween.Kill();
  if (movesLeft < _shownMoves) PopCounter(0.1f, 0.2f, 10);
  SetMovesText(movesLeft);
}

void TessaryTopPanel::PopCounter(float strength, float seconds, int swingsPerSecond) {
  _counterPop.Kill(true);  // restores the size of the counter
  _counterPop =
      engine::PunchScale(*MovesLeftText->Host().Parent(), {strength, strength, 0}, seconds, swingsPerSecond);
}

void TessaryTopPanel::SetMovesText(int moves) {
  _shownMoves = moves;
  MovesLeftText->SetText(engine::Format("{0:n0}", moves));
}

void TessaryTopPanel::AnimateBoughtMoves(const engine::Label& offerLabel) {
  engine::Node& number = BoughtMoves->Host();
  BoughtMoves->SetText(offerLabel.Text());
  number.SetActive(true);
  number.SetWorldPosition(offerLabel.Host().WorldPosition());
  engine::Sequence flight(*this);
  flight.Append(engine::MoveToWorld(number, MovesLeftText->Host().WorldPosition(), FlightSeconds)
                    .SetEase(engine::Ease::InOutSine));
  flight.OnComplete([this] { BoughtMoves->Host().SetActive(false); });
}

// Counts up to the new number of moves. If the player makes a move during the animation, ShowMovesLeft shows
// the correct number immediately.
void TessaryTopPanel::CountUpMoves(int movesLeft) {
  AudioManager::Play(AudioTag::UiLifeFill, PlayMode::Frame);
  PopCounter(0.2f, CountUpSeconds, 2);
  const auto write = [this](float moves) { SetMovesText(int(std::lround(moves))); };
  _movesTween =
      engine::Animate(this, [this] { return float(_shownMoves); }, write, float(movesLeft), CountUpSeconds);
  _movesTween.SetEase(engine::Ease::Linear);
}

// --- Goals ---

// Leaves equal gaps between the goals and at both ends.
void TessaryTopPanel::PlaceGoals() {
  const std::vector<Goal>& goals = _currentLevel->Goals;
  const size_t count = std::min(goals.size(), GoalUIList.size());
  const bool areSmall = count == 4;
  const float width = areSmall ? SmallGoalWidth : GoalWidth;
  const float gap = (GoalRowWidth - width * float(count)) / float(count + 1);
  for (size_t i = 0; i < GoalUIList.size(); ++i) {
    engine::Node& slot = GoalUIList[i]->Host();
    slot.SetActive(i < count);
    if (i >= count) continue;
    slot.SetPosition(
        {-GoalRowWidth / 2 + width / 2 + width * float(i) + gap * float(i + 1), slot.Position().y});
    slot.SetScale(width);
    GoalUIList[i]->Init(goals[i], areSmall);
  }
}

void TessaryTopPanel::UpdateGoalCount(int id, int count, bool skipCheckAnimation) {
  GoalUIList[size_t(id)]->UpdateGoalCount(count, skipCheckAnimation);
}

int TessaryTopPanel::FindGoalIndex(ItemType itemType) const {
  const std::vector<Goal>& goals = _currentLevel->Goals;
  const auto found = std::ranges::find(goals, itemType, &Goal::Type);
  return found == goals.end() ? 0 : int(found - goals.begin());
}

engine::Node& TessaryTopPanel::GoalImage(int id) const { return GoalUIList[size_t(id)]->GoalImage->Host(); }

float TessaryTopPanel::WorldScaleOfGoalImage(int id) const {
  return GoalUIList[size_t(id)]->WorldScaleOfImage();
}

void TessaryTopPanel::IncreaseActiveCollectAnimationtCount(int id) {
  GoalUIList[size_t(id)]->IncreaseActiveCollectAnimationtCount();
}

void TessaryTopPanel::PlayGoalCollectHit(int id) { GoalUIList[size_t(id)]->PlayGoalCollectHit(); }

// Draws the goals in front of a dark overlay, or restores their drawing order. While they are in front, there
// is a highlight behind them.
void TessaryTopPanel::ChangeGoalLabelSorting(bool inFront) {
  const bool areInFront = bool(_goalHighlight);
  if (areInFront == inFront) return;
  constexpr float frontDepth = -1, usualDepth = 0;
  if (inFront) {
    _goalHighlight = GoalHighlight->Instantiate(&*GoalPanelReference, {0, 0, 0});
    SortingTools::ChangeContainerSorting(*GoalLabelContainer, engine::Layer::Dialogs, FrontOrderOffset,
                                         frontDepth);
  } else {
    _goalHighlight->Destroy();
    SortingTools::ChangeContainerSorting(*GoalLabelContainer, engine::Layer::UI, -FrontOrderOffset,
                                         usualDepth);
  }
}

// --- Score ---

void TessaryTopPanel::InitStars(const std::array<int, 3>& starScores) {
  _starFillSequence.Kill();
  _starScores = starScores;
  _currentStarIndex = 0;
  _currentStarScore = 0;
  SetFill(0);
  for (size_t i = 0; i < Stars.size(); ++i) {
    engine::Node& star = Stars[i]->Host();
    star.SetPosition(
        {FillStartX + FillFraction(float(starScores[i])) * (FillEndX - FillStartX), star.Position().y});
    Stars[i]->ResetStar();
  }
}

// Returns how much of the bar is filled. The third star is at the end of the bar.
float TessaryTopPanel::FillFraction(float score) const {
  return std::min(score / float(std::max(_starScores[2], 1)), 1.0f);
}

void TessaryTopPanel::UpdateScoreBar(int score) {
  if (_starScores[2] <= 0) return;  // no level yet
  _starFillSequence.Kill();
  _starFillSequence =
      engine::Animate(
          this, [this] { return _currentStarScore; }, [this](float value) { OnScoreBarUpdate(value); },
          float(std::min(score, _starScores[2])), FillSeconds)
          .SetEase(engine::Ease::Linear)
          .OnComplete([this] {
            // The bar may have passed several stars in its last step.
            for (size_t i = 0; i < Stars.size(); ++i) LightNextStar();
          });
}

void TessaryTopPanel::OnScoreBarUpdate(float score) {
  _currentStarScore = score;
  SetFill(FillFraction(score));
  LightNextStar();
}

void TessaryTopPanel::SetFill(float fraction) {
  const float scale = FillStartScale + fraction * (FillEndScale - FillStartScale);
  StarFillLayer->SetScale({scale, 1, 1});
  // This child of the fill keeps its own width, unless the fill is narrower.
  StarFillEnd->SetScale({std::min(1 / scale, MaxFillEndScale), 1, 1});
}

// Lights the next star if the bar has reached it.
void TessaryTopPanel::LightNextStar() {
  const auto next = size_t(_currentStarIndex);
  if (next >= Stars.size() || _currentStarScore < float(_starScores[next])) return;
  Stars[next]->PlayWinAnimation(_currentStarIndex);
  ++_currentStarIndex;
}

}  // namespace game
