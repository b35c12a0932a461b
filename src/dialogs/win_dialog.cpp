#include "dialogs/win_dialog.h"

#include <algorithm>
#include <utility>

#include "analytics/advertising_manager.h"
#include "analytics/attribution_event_helper.h"
#include "analytics/event_sender.h"
#include "app/tessary_scene_manager.h"
#include "backend/command_manager.h"
#include "board/level.h"
#include "board/level_builder.h"
#include "cash/cash_comfig_help.h"
#include "data/chest_helper.h"
#include "data/database_manager.h"
#include "data/inventory_helper.h"
#include "data/level_helper.h"
#include "data/players_leaderboard_dao.h"
#include "data/transaction.h"
#include "data/user_id_helper.h"
#include "devtools/level_loader_controller.h"
#include "dialogs/level_report.h"
#include "dialogs/star_slider.h"
#include "engine/effect.h"
#include "engine/fields.h"
#include "engine/format.h"
#include "engine/label.h"
#include "engine/sprite.h"
#include "engine/texts.h"
#include "events/champions_league_helper.h"
#include "events/crown_rush_event_manager.h"
#include "events/team_chest_event_manager.h"
#include "play/score_manager.h"
#include "play/tutorial_manager.h"
#include "shell/audio_manager.h"
#include "shell/constants.h"
#include "shell/log_manager.h"
#include "shell/shared_image_library.h"

namespace game {
namespace {

const engine::Register<WinDialog> registered{"WinDialog"};

constexpr float GoalDistance = 1.2f;

// Where each star comes from, strikes and comes to rest, seen from its place.
struct StarFlight {
  engine::Vec2 Start, Landing, Rest;
  AudioTag Sound;
};
constexpr StarFlight flights[] = {
    {{-1.76f, 8.55f}, {0.014f, -0.154f}, {0, -0.015f}, AudioTag::UiPopupStar1},
    {{0, 8.69f}, {0, -0.089f}, {0, 0}, AudioTag::UiPopupStar2},
    {{2.37f, 8.4f}, {-0.056f, -0.121f}, {0.009f, -0.023f}, AudioTag::UiPopupStar3},
};

// What a level gives besides, each time that it is won; and the tutorial that explains it.
struct Gift {
  int Level;
  InventoryItemType Booster;
  int Count;
  engine::PerRun<bool>* Tutorial;
};
constexpr Gift gifts[] = {
    {6, InventoryItemType::Rocket, 3, &TutorialManager::ShouldDisplayPrelevelTutorial},
    {6, InventoryItemType::Bomb, 3, &TutorialManager::ShouldDisplayPrelevelTutorial},
    {6, InventoryItemType::DiscoBall, 3, &TutorialManager::ShouldDisplayPrelevelTutorial},
    {9, InventoryItemType::Hammer, 4, &TutorialManager::ShouldDisplayBoosterTutorial},
    {12, InventoryItemType::BoxingGlove, 4, &TutorialManager::ShouldDisplayBoosterTutorial},
    {16, InventoryItemType::Anvil, 4, &TutorialManager::ShouldDisplayBoosterTutorial},
    {19, InventoryItemType::Dice, 4, &TutorialManager::ShouldDisplayBoosterTutorial},
};

void GiveBoosters(int levelNo) {
  for (const Gift& gift : gifts) {
    if (gift.Level != levelNo) continue;
    InventoryHelper::Instance()->AddItemAmount(gift.Booster, gift.Count, false);
    *gift.Tutorial = true;
  }
}

}  // namespace

void WinDialog::Describe(engine::Fields& fields) {
  SimpleDialog::Describe(fields);
  fields("TitleLabel", TitleLabel);
  fields("Score", Score);
  fields("Goals", Goals);
  fields("GoalIcons", GoalIcons);
  fields("Stars", Stars);
  fields("StarParticles", StarParticles);
  fields.Action("ContinueButton", [this] { ContinueButton(); });
}

void WinDialog::DialogCreated() {
  SimpleDialog::DialogCreated();
  for (auto& star : Stars) star->SetActive(false);
}

// --- The result ---

void WinDialog::Win(Level& level) {
  _levelNo = level.LevelNo;
  const int score = ScoreManager::Score();
  const int stars = int(std::ranges::count_if(level.Stars, [&](int limit) { return score >= limit; }));
  LogManager::Debug(LogTags::WinDialog, "Won Level:{0} Score:{1} Stars:{2} Name:{3}", _levelNo, score, stars,
                    level.Name);
  Transaction result(*DatabaseManager::Instance());
  Record(level, score, stars);
  result.Commit();
  CommandManager::SendLevelWinCommands();

  TitleLabel->SetText(PlayedLevelTitle(level));
  Score->SetText(engine::Format(engine::Term("Score") + ": <color=#CA2A39>{0:n0}</color>", score));
  PrepareGoals(level.Goals);
  ShowStars(stars);
}

void WinDialog::Record(const Level& level, int score, int stars) {
  LevelBuilder::ResetLevelTryCount();
  const int highest = LevelHelper::Instance()->GetHighestLevelUserWon();
  const LevelEntity before = LevelHelper::Instance()->GetLevelEntity(_levelNo);
  if (!LevelLoaderController::IsTestLevel()) StoreStars(before, highest, score, stars);
  CrownRushEventManager::LevelWin();
  TeamChestEventManager::LevelWin(stars);
  _levelEndData = ReportLevelEnd(level);
  _levelEndData.level_max = before.Score > 0 ? highest + 1 : _levelNo;
  _levelEndData.result = stars;
  _levelEndData.moves_made = level.MaximumMovesAllowed - level.MovesLeftBeforeWin;
  if (!LevelBuilder::LastLevel->IsClLevel) GiveBoosters(_levelNo);
  PlayersLeaderboardDAO::Instance()->UpdateCurrentUser();
}

// A level that was won before keeps its row, but new stars still count for the star chest.
void WinDialog::StoreStars(const LevelEntity& before, int highest, int score, int stars) {
  if (before.Score == 0) {
    if (_levelNo >= highest) LevelBuilder::LastLevel->Won(stars);
    AttributionEventHelper::SendLevelEndEvent(_levelNo);
  }
  if (ChampionsLeagueHelper::IsInChampionsLeague()) {
    LevelBuilder::LastLevel->Won(stars);
    ChampionsLeagueHelper::IncreaseLevelIndex(stars);
    return FillStarChest(stars);
  }
  if (highest < _levelNo) LevelHelper::Instance()->SaveOrUpdateLevel(_levelNo, score, stars);
  if (before.Stars < stars) FillStarChest(stars - before.Stars);
}

void WinDialog::FillStarChest(int stars) {
  ChestHelper& chests = *ChestHelper::Instance();
  InventoryHelper& inventory = *InventoryHelper::Instance();
  if (!chests.StarChestAvailable() ||
      inventory.GetItemAmount(InventoryItemType::Stars) >= ChestHelper::StarChestCollectCount)
    return;
  chests.StarCollectCount = stars;
  inventory.AddItemAmount(InventoryItemType::Stars, stars, false);
}

// --- What is shown ---

void WinDialog::PrepareGoals(const std::vector<Goal>& goals) {
  const int count = int(std::min(goals.size(), Goals.size()));
  for (int i = 0; i < int(Goals.size()); ++i) {
    Goals[i]->SetActive(i < count);
    if (i >= count) continue;
    engine::Sprite& icon = *GoalIcons[i];
    icon.Picture = SharedImageLibrary::GetGoalSpriteByItemType(goals[i].Type);
    icon.Host().SetScale(icon.Host().Scale() * SharedImageLibrary::GoalImageScale(goals[i].Type));
    Goals[i]->SetPosition(
        engine::Vec2((float(i) - float(count - 1) / 2) * GoalDistance, Goals[i]->Position().y));
  }
}

// The stars fly in one after the other.
void WinDialog::ShowStars(int count) {
  engine::Sequence all(*this);
  all.AppendInterval(0.2f);
  for (int i = 0; i < std::min(count, int(Stars.size())); ++i)
    all.Insert(0.6f + 0.3f * float(i), LandStar(i));
  all.AppendInterval(0.2f).AppendCallback([this] { StartShines(); });
  _winSequence = all;
}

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
    if (auto* shine = Stars[i]->GetBelow<StarSlider>()) shine->Play(i);
}

// --- On to the next level ---

void WinDialog::ContinueButton() {
  if (std::exchange(_continued, true)) return;
  _winSequence.SetSpeed(50);
  if (CashComfigHelp::IsCash)
    StartRoutine(WaitForReward());
  else
    Close();
}

// The reward server has to have answered for this level before the reward can be claimed. It isn't waited for
// for ever.
engine::Routine WinDialog::WaitForReward() {
  const double limit = engine::Loop::Instance()->Now() + 10;
  co_await engine::Until([limit] {
    const ServiceGonextStatus status = CashComfigHelp::GonextStatus;
    return status == ServiceGonextStatus::GonextFaild || status == ServiceGonextStatus::GonextSuccess ||
           engine::Loop::Instance()->Now() > limit;
  });
  CashComfigHelp::OnReward(1);
  Close();
}

void WinDialog::Close() {
  if (std::exchange(_closed, true)) return;
  if (AdvertisingManager::CanShowInterstitialWhenCompleteLevel(_levelNo))
    AdvertisingManager::ShowInterstitialButtonClicked("inter_level_complete");
  if (LevelLoaderController::IsTestLevel()) return TessarySceneManager::Load(Scenes::LevelLoader);
  if (_levelNo == 1 && LevelHelper::Instance()->GetHighestLevelUserWon() == 1) {
    LevelBuilder::CurrentLevelNo = 2;
    LevelBuilder::LevelStartType = LevelBuilder::LevelStart_Auto;
    TessarySceneManager::Load(Scenes::GamePlay);
  } else {
    TessarySceneManager::Load(CashComfigHelp::IsCash ? Scenes::MapForCash : Scenes::Map);
  }
  EventSender::SendLevelEndEvent(_levelEndData);
  UserIdHelper::Instance()->PushTagChanged(Constants::PushLevelTag, std::to_string(_levelNo + 1));
}

}  // namespace game
