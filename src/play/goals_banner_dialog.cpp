#include "play/goals_banner_dialog.h"

#include "board/goal.h"
#include "data/level_helper.h"
#include "engine/fields.h"
#include "engine/label.h"
#include "engine/sprite.h"
#include "play/goal_row.h"
#include "play/top_panel_goal_ui.h"
#include "shell/camera_helper.h"
#include "ui/audio_manager.h"
#include "ui/loading_screen_displayer.h"

namespace game {
namespace {

using engine::Ease;

const engine::Register<GoalsBannerDialog> registered{"GoalsBannerDialog"};

constexpr float GoalDistance = 0.9f;
constexpr float BannerX = -4.53f, CarX = 3.05f;  // where the banner and the car stop
constexpr float BannerOverhang = 1.4f;           // how far the banner extends beyond the screen in total
constexpr float CarOffset = CarX - BannerX;      // distance from the left edge of the banner
constexpr float SlideDuration = 0.5f;            // seconds

float OffscreenLeftX() { return CameraHelper->Left.x - CameraHelper->Width; }
float OffscreenRightX() { return CameraHelper->Right.x + CameraHelper->Width; }

engine::Sequence Pop(engine::Node& goal) {
  engine::Sequence pop(goal);
  pop.Append(engine::ScaleTo(goal, 1.2f, 0.1f));
  pop.Append(engine::ScaleTo(goal, 1, 0.2f).SetEase(Ease::InOutSine));
  return pop;
}

}  // namespace

void GoalsBannerDialog::Describe(engine::Fields& fields) {
  SimpleDialog::Describe(fields);
  fields("Background", Background);
  fields("Tessary", Tessary);
  fields("Panel", Panel);
  fields("Goals", Goals);
  fields("GoalIcons", GoalIcons);
  fields("TextGoals", TextGoals);
  fields.Action("SkipAnimation", [this] { SkipAnimation(); });
}

void GoalsBannerDialog::DialogCreated() { DisableColliders(); }

void GoalsBannerDialog::PrepareGoals(const std::vector<Goal>& goals) {
  GoalRow{Goals, GoalIcons, GoalDistance}.Show(goals);
  for (size_t i = 0; i < std::min(goals.size(), TextGoals.size()); ++i)
    TextGoals[i]->SetText(TopPanelGoalUI::GoalCountText(goals[i].Count));
}

// Plays the animation of the banner. When the banner reappears after another dialog has covered it, the
// animation restarts from the beginning.
void GoalsBannerDialog::PlayDialogInAnimation() {
  _skipRequested = false;
  Background->SetPosition(engine::Vec2(OffscreenLeftX(), Background->Position().y));
  Tessary->SetPosition(engine::Vec2(OffscreenLeftX() + CarOffset, Tessary->Position().y));
  _bannerRoutine = StartRoutine(PlayBanner());
}

void GoalsBannerDialog::OnFrame() { Panel->Size.x = CameraHelper->Width / Host().Scale().x + BannerOverhang; }

// Slides the banner in and out, together with the car in front of it (`Tessary`). First waits until the
// loading screen has disappeared, because the player may still be reading its hint.
engine::Routine GoalsBannerDialog::PlayBanner() {
  co_await engine::Until([] { return !LoadingScreenDisplayer::IsLoadingBeingDiplayed(); });
  const auto play = [](AudioTag tag) { return [tag] { AudioManager::Play(tag, PlayMode::Frame); }; };
  engine::Sequence banner(*this);
  banner.AppendInterval(0.7f).AppendCallback(play(AudioTag::GoalBannerIn));
  banner.Append(engine::MoveToX(*Background, BannerX, SlideDuration).SetEase(Ease::OutSine));
  banner.Join(engine::MoveToX(*Tessary, CarX, SlideDuration).SetEase(Ease::OutSine));
  const float arrival = banner.Duration();
  banner.AppendInterval(1).AppendCallback(play(AudioTag::GoalBannerOut));
  // Separate animations, so that the goals return to their size even if the banner is interrupted.
  banner.InsertCallback(arrival - 0.1f, [this] {
    for (size_t i = 0; i < Goals.size(); ++i) Pop(*Goals[i]).SetDelay(0.1f * float(i));
  });
  banner.Append(DriveOut(Ease::InSine));
  banner.InsertCallback(0.8f, [this] { EnableColliders(); });
  banner.OnComplete([this] { Close(); });
  _bannerAnimation = banner;
}

engine::Sequence GoalsBannerDialog::DriveOut(engine::Ease ease) {
  engine::Sequence leave(*this);
  leave.Append(engine::MoveToX(*Background, OffscreenRightX(), SlideDuration).SetEase(ease));
  leave.Join(engine::MoveToX(*Tessary, OffscreenRightX() + CarOffset, SlideDuration).SetEase(ease));
  return leave;
}

void GoalsBannerDialog::SkipAnimation() {
  if (_skipRequested) return;
  _skipRequested = true;
  DisableColliders();
  const bool isNewPlayer = LevelHelper::Instance()->GetHighestLevelUserWon() == 0;
  if (isNewPlayer) return;  // new players always see the whole banner
  _bannerAnimation.Kill();
  DriveOut(Ease::OutSine).OnComplete([this] { Close(); });
}

// Hides the banner immediately. The returned sequence is empty, but doesn't end until a later frame. This
// keeps a closing banner from being destroyed while one of its own callbacks is running.
engine::Tween GoalsBannerDialog::PlayDialogOutAnimation() {
  _bannerRoutine.Stop();
  engine::KillTweens(*this);
  PlayDialogOutFast();
  return engine::Sequence();
}

void GoalsBannerDialog::OnDialogClosed() {
  SimpleDialog::OnDialogClosed();
  if (_actionToExecute) _actionToExecute();
}

}  // namespace game
