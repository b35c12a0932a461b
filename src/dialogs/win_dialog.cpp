#include "dialogs/win_dialog.h"

#include <algorithm>
#include <utility>

#include "adverts/advertising_manager.h"
#include "board/level.h"
#include "board/level_builder.h"
#include "board/level_outcome.h"
#include "cash/cash_comfig_help.h"
#include "data/level_helper.h"
#include "data/user_id_helper.h"
#include "dialogs/level_title.h"
#include "dialogs/star_slider.h"
#include "engine/animator.h"
#include "engine/effect.h"
#include "engine/fields.h"
#include "engine/format.h"
#include "engine/label.h"
#include "engine/sprite.h"
#include "engine/texts.h"
#include "play/goal_row.h"
#include "shell/constants.h"
#include "shell/task.h"
#include "social/friends/high_scores_panel.h"
#include "ui/audio_manager.h"
#include "ui/dialog_manager.h"
#include "ui/tessary_scene_manager.h"

namespace game {
namespace {

const engine::Register<WinDialog> registered{"WinDialog"};
const auto subscription = Level::AttemptWon.Subscribe(WinDialog::Show);

constexpr float GoalDistance = 1.2f;

// Flight of a star: the positions where it starts, hits the dialog and comes to rest. They are relative to
// the star's place on the dialog.
struct StarFlight {
  engine::Vec2 Start, Landing, Rest;
  AudioTag Sound;
};
constexpr StarFlight flights[] = {
    {{-1.76f, 8.55f}, {0.014f, -0.154f}, {0, -0.015f}, AudioTag::UiPopupStar1},
    {{0, 8.69f}, {0, -0.089f}, {0, 0}, AudioTag::UiPopupStar2},
    {{2.37f, 8.4f}, {-0.056f, -0.121f}, {0.009f, -0.023f}, AudioTag::UiPopupStar3},
};

}  // namespace

void WinDialog::Show(const LevelOutcome& outcome, bool starsWereSeen) {
  auto* dialogs = DialogManager::Instance();
  const bool paysCash = CashComfigHelp::PaysCash() && !outcome.IsTest;
  const char* name = paysCash ? "WinForCashDialog" : outcome.IsLeague() ? "CLWinDialog" : "WinDialog";
  if (WinDialog* dialog = dialogs ? dialogs->ShowDialog<WinDialog>(name) : nullptr)
    dialog->Win(outcome, starsWereSeen);
}

void WinDialog::Describe(engine::Fields& fields) {
  SimpleDialog::Describe(fields);
  fields("TitleLabel", TitleLabel);
  fields("Score", Score);
  fields("Goals", Goals);
  fields("GoalIcons", GoalIcons);
  fields("Stars", Stars);
  fields("StarParticles", StarParticles);
  fields("Buttons", Buttons);
  fields("Loading", Loading);
  fields.Action("ContinueButton", [this] { ContinueButton(); });
}

void WinDialog::DialogCreated() {
  SimpleDialog::DialogCreated();
  for (auto& star : Stars) star->SetActive(false);
}

// Called when another dialog covers this one. The card must not unfold again when this dialog returns.
void WinDialog::PlayDialogOutFast() {
  SimpleDialog::PlayDialogOutFast();
  Host().Get<engine::Animator>()->Play("Unfold", 1);  // skips to its end
}

// --- Showing the result ---

void WinDialog::Win(const LevelOutcome& outcome, bool starsWereSeen) {
  _levelNo = outcome.LevelNo;
  _isTest = outcome.IsTest;
  TitleLabel->SetText(LevelTitle(outcome));
  ShowResult(outcome);
  ShowStars(outcome.Stars, starsWereSeen);
  HighScoresPanel::Show(Host(), _levelNo, HighScoresPanel::Type::Win);
}

void WinDialog::ShowResult(const LevelOutcome& outcome) {
  Score->SetText(engine::Format(engine::Term("Dialog_WinDialog_ScoreLabel"), outcome.Score));
  GoalRow{Goals, GoalIcons, GoalDistance}.Show(outcome.Goals);
}

// Shows the stars immediately, or flying in one after the other.
void WinDialog::ShowStars(int count, bool immediately) {
  engine::Sequence all(*this);
  all.AppendInterval(0.2f);
  for (int i = 0; i < std::min(count, int(Stars.size())); ++i)
    if (immediately)
      Stars[i]->SetActive(true);
    else
      all.Insert(0.6f + 0.3f * float(i), LandStar(i));
  all.AppendInterval(0.2f).AppendCallback([this] { StartShines(); });
  _winSequence = all;
}

// Animates a star: it flies in from above, hits the dialog and springs back.
engine::Tween WinDialog::LandStar(int index) {
  const StarFlight& flight = flights[index];
  engine::Node& star = *Stars[index];
  star.SetScale(5);
  star.SetPosition(flight.Start);
  const auto move = [&](engine::Vec2 to, float scale, float seconds, engine::Ease ease) {
    engine::Sequence step;
    step.Append(engine::ScaleTo(star, scale, seconds).SetEase(ease));
    step.Join(engine::MoveTo(star, engine::Vec3(to, 0), seconds).SetEase(ease));
    return step;
  };
  engine::Sequence landing;
  landing.AppendCallback([this, index] { Stars[index]->SetActive(true); });
  landing.Append(move(flight.Landing, 0.9f, 0.3f, engine::Ease::InCubic));
  landing.AppendCallback([this, index] {
    AudioManager::Play(flights[index].Sound, PlayMode::Frame);
    StarParticles[index]->Play();
  });
  landing.Append(move(flight.Rest, 1.05f, 0.08f, engine::Ease::Linear));
  landing.Append(engine::ScaleTo(star, 1, 0.06f).SetEase(engine::Ease::Linear));
  return landing;
}

void WinDialog::StartShines() {
  for (int i = 0; i < int(Stars.size()); ++i)
    if (auto* shine = Stars[i]->GetInChildren<StarSlider>()) shine->Play(i);
}

// --- Continuing to the next level ---

void WinDialog::ContinueButton() {
  if (_isLeaving) return;
  _isLeaving = true;
  _winSequence.SetSpeed(50);  // shows the remaining stars almost at once
  if (!CashComfigHelp::IsCash || _isTest) return Leave();
  ShowLoadingIconLater();
  ClaimReward(*this, 1);
}

void WinDialog::OnVideoStarted() {
  if (_isLeaving) return;
  _isLeaving = true;
  _hasWatchedVideo = true;
  ShowLoadingIconLater();
}

// Requests the reward from the reward server. A failed request is retried, so the dialog may have been
// destroyed before the response arrives.
void WinDialog::ClaimReward(engine::Ref<WinDialog> dialog, int multiple) {
  CashComfigHelp::OnReward(multiple, [dialog] {
    if (dialog) dialog->OnRewardClaimed();
  });
}

void WinDialog::ShowLoadingIconLater() {
  engine::CallLater(*this, 0.3f, [this] { ShowLoadingIcon(); });
}

void WinDialog::ShowLoadingIcon() {
  Buttons->SetActive(false);
  Loading->SetActive(true);
}

// May show an advert before the next scene. Called after the reward has been claimed, because an advert can
// send the game to the background, which would interrupt the claim.
void WinDialog::Leave() {
  if (!_hasWatchedVideo && AdvertisingManager::CanShowInterstitialWhenCompleteLevel(_levelNo))
    AdvertisingManager::ShowInterstitialButtonClicked("inter_level_complete");
  LoadNextScene();
  if (!_isTest)
    UserIdHelper::Instance()->PushTagChanged(Constants::PushLevelTag, std::to_string(_levelNo + 1));
}

void WinDialog::LoadNextScene() {
  const bool isFirstWin = _levelNo == 1 && LevelHelper::Instance()->GetHighestLevelUserWon() == 1;
  if (_isTest)
    TessarySceneManager::Load(Scenes::LevelLoader);
  else if (isFirstWin)
    LevelBuilder::Open({.LevelNo = 2, .StartType = Attempt::Automatic});
  else
    TessarySceneManager::Load(Scenes::Map);
}

}  // namespace game
