#include "dialogs/goals_banner_dialog.h"

#include "board/goal.h"
#include "data/level_helper.h"
#include "dialogs/goal_row.h"
#include "engine/clip_area.h"
#include "engine/fields.h"
#include "engine/label.h"
#include "engine/sprite.h"
#include "play/top_panel_goal_ui.h"
#include "shell/audio_manager.h"
#include "shell/camera_helper.h"
#include "ui/loading_screen_displayer.h"

namespace game {
namespace {

using engine::Ease;

const engine::Register<GoalsBannerDialog> registered{"GoalsBannerDialog"};

constexpr float GoalDistance = 0.9f;
constexpr float BannerRest = -4.53f, CarRest = 0.33f, CarOutside = 10;
constexpr float MaskWidth = 9.25f;
constexpr float Overhang = 1.4f;  // of the banner over the edges of the screen, together
constexpr float CarLength = 5;    // it goes before the banner
constexpr float Slide = 0.5f;     // seconds

float OutsideLeft() { return CameraHelper->Left.x - CameraHelper->Width; }
float OutsideRight() { return CameraHelper->Right.x + CameraHelper->Width; }

}  // namespace

void GoalsBannerDialog::Describe(engine::Fields& fields) {
  SimpleDialog::Describe(fields);
  fields("Background", Background);
  fields("Tessary", Tessary);
  fields("Panel", Panel);
  fields("Mask", Mask);
  fields("Goals", Goals);
  fields("GoalIcons", GoalIcons);
  fields("TextGoals", TextGoals);
  fields.Action("SkipAnimation", [this] { SkipAnimation(); });
}

void GoalsBannerDialog::DialogCreated() { DisableColliders(); }

void GoalsBannerDialog::PrepareGoals(const std::vector<Goal>& goals) {
  GoalRow{Goals, GoalIcons, GoalDistance}.Show(goals);
  for (size_t i = 0; i < std::min(goals.size(), TextGoals.size()); ++i)
    TextGoals[i]->SetText(TopPanelGoalUI::CountOfOpen(goals[i].Count));
}

// It begins anew when another dialog has covered it.
void GoalsBannerDialog::PlayDialogInAnimation() {
  _skipRequested = false;
  Mask->Size.x = 0;
  Background->SetPosition(engine::Vec2(OutsideLeft(), Background->Position().y));
  Tessary->SetPosition(engine::Vec2(OutsideLeft() + CarLength, Tessary->Position().y));
  _drive = StartRoutine(DriveIn());
}

void GoalsBannerDialog::OnFrame() { Panel->Size.x = CameraHelper->Width / Host().Scale().x + Overhang; }

// Nobody sees it while a hint is still being read.
engine::Routine GoalsBannerDialog::DriveIn() {
  co_await engine::Until([] { return !LoadingScreenDisplayer::IsLoadingBeingDiplayed(); });
  const auto play = [](AudioTag tag) { return [tag] { AudioManager::Play(tag, PlayMode::Frame); }; };
  engine::Sequence banner(*this);
  banner.AppendInterval(0.7f).AppendCallback(play(AudioTag::GoalBannerIn));
  banner.Append(engine::MoveToX(*Background, BannerRest, Slide).SetEase(Ease::OutSine));
  banner.Join(engine::MoveToX(*Tessary, CarRest, Slide).SetEase(Ease::OutSine));
  banner.AppendInterval(1).AppendCallback(play(AudioTag::GoalBannerOut));
  banner.Append(engine::MoveToX(*Tessary, CarOutside, Slide).SetEase(Ease::InSine)).Join(OpenMask());
  banner.AppendInterval(0.7f);
  banner.Append(engine::MoveToX(*Background, OutsideRight(), Slide).SetEase(Ease::InSine));
  banner.InsertCallback(0.8f, [this] { EnableColliders(); });
  banner.OnComplete([this] { Close(); });
  _bannerAnimation = banner;
}

engine::Tween GoalsBannerDialog::OpenMask() {
  engine::ClipArea* const mask = Mask.Get();
  const auto open = [mask](float width) {
    mask->Size.x = width;
    mask->Offset.x = width / 2;
  };
  return engine::Animate(mask, [mask] { return mask->Size.x; }, open, MaskWidth, 0.35f).SetEase(Ease::InSine);
}

void GoalsBannerDialog::SkipAnimation() {
  if (std::exchange(_skipRequested, true)) return;
  DisableColliders();
  if (LevelHelper::Instance()->GetHighestLevelUserWon() == 0) return;
  _bannerAnimation.Kill();
  engine::Sequence leave(*this);
  leave.Append(engine::MoveToX(*Background, OutsideRight(), Slide).SetEase(Ease::OutSine));
  leave.Join(engine::MoveToX(*Tessary, OutsideRight() + CarLength, Slide).SetEase(Ease::OutSine));
  leave.OnComplete([this] { Close(); });
}

// The banner goes one step later, after the tween that closes it.
engine::Tween GoalsBannerDialog::PlayDialogOutAnimation() {
  _drive.Stop();
  engine::KillTweens(*this);
  PlayDialogOutFast();
  return engine::Sequence();
}

void GoalsBannerDialog::OnDialogClosed() {
  SimpleDialog::OnDialogClosed();
  if (_actionToExecute) _actionToExecute();
}

}  // namespace game
