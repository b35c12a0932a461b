// The end of a level: the celebration after a win, the offers of more moves, and the loss.
#include "board/fall_manager.h"
#include "board/hint_manager.h"
#include "board/jelly_manager.h"
#include "board/level.h"
#include "board/level_builder.h"
#include "board/level_outcome.h"
#include "data/user_id_helper.h"
#include "engine/application.h"
#include "engine/clock.h"
#include "engine/collider.h"
#include "engine/label.h"
#include "engine/visual_tweens.h"
#include "items/collector_items_controller.h"
#include "levels/item_types.h"
#include "play/booster_manager.h"
#include "play/score_manager.h"
#include "play/settings_panel.h"
#include "play/tessary_top_panel.h"
#include "play/win_animation.h"
#include "play/win_chars_animation.h"
#include "play/win_logo_animation.h"
#include "ui/audio_manager.h"
#include "ui/dialog_manager.h"

namespace game {
namespace {

constexpr int LastLevelWithoutSkipping = 2;
constexpr float ContinueDelay = 0.2f;
constexpr float SettledDelay = 0.5f;  // from the last movement on the board to the celebration

}  // namespace

using engine::NextFrame;
using engine::Seconds;

LevelOutcome Level::Outcome() const {
  const engine::Clock& clock = engine::Clock::Current();
  LevelOutcome outcome(Attempt);
  outcome.GameId = GameId;
  // The player's account may have been created since the level started.
  if (outcome.UserId == 0) outcome.UserId = UserIdHelper::Instance()->UserId;
  outcome.StarScores = Stars;
  outcome.MovesAtStart = MovesAtStart;
  outcome.MovesMade = LevelWon() ? MaximumMovesAllowed - MovesLeftBeforeWin : _moves;
  outcome.MovesLeft = MovesLeftBeforeWin;
  outcome.MovesBought = LevelIncreasedMoveCount;
  outcome.OffersShown = EgoDialogIndex;
  outcome.EndTime = clock.LocalSeconds();
  if (_startTime > 0) outcome.Duration = int(clock.SecondsSinceStart() - _startTime);
  outcome.Goals = Goals;
  outcome.SetScore(ScoreManager::Score());
  return outcome;
}

// --- Winning ---

// Called when the last goal has been met.
void Level::Win() {
  _phase = LevelPhase::Won;
  _jellyBlocker = JellyItemManager->Disable();
  MovesLeftBeforeWin = MovesLeft();
  LevelOutcome outcome = Outcome();
  SavePendingWin(outcome);  // from now on, the level counts as won, even if the game is killed
  Attempt.HasTakenLife = outcome.HasTakenLife;  // false once the life has been given back
  _inputBlocker = BlockInput();
  if (auto* boosters = BoosterManager::Instance()) boosters->CancelSelection();
  if (auto* panel = SettingsPanel::Instance()) panel->DisableBottomPanel();
  if (auto* hints = HintManager::Instance()) {
    _hintBlocker = hints->DisableHints();
    hints->StopSpecialItemMarks();
  }
  _celebration = StartRoutine(CelebrateWin());
}

// Plays the celebration, then shows the win dialog. If the player skips the rest of the celebration,
// SkipWinAnimations stops this routine and shows the dialog.
engine::Routine Level::CelebrateWin() {
  engine::Application::Preload(engine::Picture("characters/win_sign"));
  co_await WaitForFallingItems();
  const auto wasMade = [&](ItemType type) { return ItemCounts[size_t(Index(type))] > 0; };
  const bool hasSpecialItems =
      wasMade(ItemType::Bomb) || wasMade(ItemType::DiscoBall) || wasMade(ItemType::Rocket);
  if (MovesLeft() > 0 || hasSpecialItems) co_await CelebrateMovesLeft();
  auto* characters = CurrentLevelBuilder->WinCharsAnimation.Get();
  if (characters) {
    StartRoutine(FadeTapToSkipText());
    co_await characters->StartWinChars(Outcome().Stars);
  }
  ShowWinDialog(characters != nullptr);
}

// Shows the logo, then turns the remaining moves into rockets, and lets all special items explode.
engine::Routine Level::CelebrateMovesLeft() {
  if (auto* dialogs = DialogManager::Instance()) dialogs->ClearAll(false);
  if (auto* panel = SettingsPanel::Instance()) panel->Hide();
  if (auto* logo = CurrentLevelBuilder->WinLogoAnimation.Get()) {
    AllowToSkip();
    co_await logo->StartWinLogo();
  }
  if (!CurrentTopPanel) co_return;
  CurrentWinAnimation = Host().Add<WinAnimation>();
  CurrentWinAnimation->Prepare(*CurrentTopPanel, *this);
  co_await CurrentWinAnimation->StartMovesLeft();
}

// Ends the celebration. The remaining moves earn their points at once.
void Level::SkipWinAnimations() {
  if (_phase != LevelPhase::Skippable) return;
  _celebration.Stop();
  if (CurrentWinAnimation)
    CurrentWinAnimation->SkipAnimations();
  else
    ScoreManager::RaiseSudden(MovesLeftBeforeWin * SkipRocketScore);
  if (auto* logo = CurrentLevelBuilder->WinLogoAnimation.Get()) logo->SkipAnimation();
  if (auto* characters = CurrentLevelBuilder->WinCharsAnimation.Get()) characters->SkipAnimation();
  ShowWinDialog(false);
}

// Waits until the board has settled.
engine::Routine Level::WaitForFallingItems() {
  do co_await NextFrame();
  while (WinBlockers.IsHeld() || FallManager::AreThereActiveAnimations());
  co_await Seconds(SettledDelay);
  while (CollectorItemsController::HasPendingLaunches()) co_await NextFrame();
}

void Level::ShowWinDialog(bool afterCelebration) {
  _phase = LevelPhase::WinDialogShown;  // from now on, the score doesn't change any more
  LevelOutcome outcome = Outcome();
  FinishWin(outcome);
  Attempt.HasTakenLife = outcome.HasTakenLife;
  AttemptWon(outcome, afterCelebration);
  AudioManager::ForceStopAll();
  AudioManager::PlayStinger(Stingers::StingerLevelComplete, false);
  HideTapToSkip();
}

// --- The "tap to skip" text ---

void Level::AllowToSkip() {
  if (_phase != LevelPhase::Won || Attempt.LevelNo <= LastLevelWithoutSkipping) return;
  _phase = LevelPhase::Skippable;
  engine::CallLater(*this, TapToSkipDelay, [this] { ShowTapToSkip(); });
}

void Level::ShowTapToSkip() {
  LevelBuilder& builder = *CurrentLevelBuilder;
  if (_phase == LevelPhase::WinDialogShown) return;
  builder.TapToSkipCollider->SetEnabled(true);
  if (!builder.ShouldDisplayTapToSkipContent()) return;
  engine::Label& text = *builder.TapToSkipText;
  text.SetEnabled(true);
  text.Color = engine::White.WithAlpha(0);
  engine::FadeTo(text, 1, 0.5f);
  engine::ScaleTo(text.Host(), 1.1f, 0.8f)
      .SetEase(engine::Ease::OutSine)
      .SetRepeats(-1, engine::Repeat::BackAndForth);
  builder.IncreaseTapToSkipCount();
}

void Level::HideTapToSkip() {
  LevelBuilder& builder = *CurrentLevelBuilder;
  if (engine::Label* text = builder.TapToSkipText.Get()) {
    engine::KillTweens(*text);
    engine::KillTweens(text->Host());
    text->SetEnabled(false);
  }
  if (builder.TapToSkipCollider) builder.TapToSkipCollider->SetEnabled(false);
}

engine::Routine Level::FadeTapToSkipText() {
  co_await Seconds(1);
  engine::Label* text = CurrentLevelBuilder->TapToSkipText.Get();
  if (!text || !text->Enabled()) co_return;
  co_await engine::FadeTo(*text, 0, 0.5f);
  engine::KillTweens(text->Host());
  text->SetEnabled(false);
}

// --- Losing ---

void Level::LostLevel() {
  _inputBlocker = BlockInput();
  if (auto* hints = HintManager::Instance()) _hintBlocker = hints->DisableHints();
  ++EgoDialogIndex;
  StartRoutine(ShowEgo());
}

engine::Routine Level::ShowEgo() {
  co_await Seconds(1);
  AudioManager::PlayStinger(Stingers::StingerEndGameOfferIntro, false);
  MovesSpent(*this);
}

void Level::LostLevelWithoutExtraMoves() {
  if (auto* hints = HintManager::Instance()) _hintBlocker = hints->DisableHints();
  Lose(false);
}

// Ends the attempt as lost. Does nothing if the level has already ended, for example because the board became
// stuck while a dialog was asking the player whether to leave.
void Level::Lose(bool gaveUp) {
  if (_phase != LevelPhase::Playing) return;
  _phase = gaveUp ? LevelPhase::GivenUp : LevelPhase::Lost;
  LevelOutcome outcome = Outcome();
  outcome.GaveUp = gaveUp;
  OnLevelLost(outcome);          // stores and reports the loss
  Attempt.HasTakenLife = false;  // the life is gone for good, so there is none to give back
  AttemptLost(*this);            // shows the dialog
}

void Level::ContinueLevelAfterDelay(int moves, std::vector<ItemType> specialItems) {
  StartRoutine(ContinueLevelDelayed(moves, std::move(specialItems)));
}

engine::Routine Level::ContinueLevelDelayed(int moves, std::vector<ItemType> specialItems) {
  co_await Seconds(ContinueDelay);
  _lastMoveBlocker.Release();
  _hintBlocker.Release();
  _inputBlocker = {};
  MaximumMovesAllowed += moves;
  if (auto* panel = SettingsPanel::Instance()) panel->EnableBottomPanel();
  if (CurrentTopPanel) CurrentTopPanel->CountUpMoves(MovesLeft());
  if (!specialItems.empty()) CurrentLevelBuilder->CreateSelectedSpecialItems({.Free = specialItems});
}

}  // namespace game
