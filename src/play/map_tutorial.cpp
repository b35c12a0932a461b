#include "play/map_tutorial.h"

#include <algorithm>
#include <utility>

#include "data/chest_helper.h"
#include "data/daily_bonus_helper.h"
#include "data/inventory_helper.h"
#include "data/inventory_item_type.h"
#include "data/keys.h"
#include "data/level_helper.h"
#include "data/once_data_helper.h"
#include "data/simple_db_property_dao.h"
#include "engine/fields.h"
#include "engine/guard.h"
#include "engine/label.h"
#include "engine/mesh.h"
#include "engine/visual_tweens.h"
#include "shell/camera_helper.h"
#include "shell/constants.h"
#include "shell/log_manager.h"
#include "shell/sorting_tools.h"
#include "shell/stay_beside.h"
#include "ui/camera_sizer.h"
#include "ui/event_based_button.h"

namespace game {
namespace {

const engine::Register<MapTutorial> registered{"MapTutorial"};

constexpr float DesignWidth = 10.24f, OverlayAlpha = 0.8f, FadeSeconds = 0.3f;
constexpr int FrontOrderOffset = 4500;
constexpr float FrontDepthOffset = 11;
constexpr int LastLevelOfFirstStarChest = 18;  // players with more wins have already seen a star chest

bool IsCompleted(StoredKey key) { return SimpleDbPropertyDao::Instance()->KeyExists(key); }
void Complete(StoredKey key) { SimpleDbPropertyDao::Instance()->UpdateOrCreateValueByKey(key, "1"); }

// Marks a tutorial as completed because the player no longer needs it. If the disk is full, the game
// continues anyway. Always returns false, so that the ShouldDisplay functions can return the result of this
// call.
bool SkipTutorial(void (*complete)()) {
  engine::RunGuarded("MapTutorial", complete);
  return false;
}

int HighestLevel() { return LevelHelper::Instance()->GetHighestLevelUserWon(); }
int Stars() { return InventoryHelper::Instance()->GetItemAmount(InventoryItemType::Stars); }

}  // namespace

// --- Whether a tutorial is due ---

bool MapTutorial::ShouldDisplayStarChestStarTutorial() {
  if (IsCompleted(KeyTutorialStarChestStart)) return false;
  if (Stars() - ChestHelper::Instance()->StarCollectCount <= 0) return HighestLevel() == 2;
  return SkipTutorial(CompleteStarChestStartTutorial);
}

bool MapTutorial::ShouldDisplayStarChestOpenTutorial() {
  if (IsCompleted(KeyTutorialStarChestOpen)) return false;
  if (HighestLevel() > LastLevelOfFirstStarChest) return SkipTutorial(CompleteStarChestOpenTutorial);
  return ChestHelper::Instance()->StarChestAvailable() && Stars() >= ChestHelper::StarChestCollectCount;
}

bool MapTutorial::ShouldDisplayTavoChestOpenTutorial() {
  return HighestLevel() == Constants::TavoChestInterval - 1 && ChestHelper::Instance()->UserHasTavoChest();
}

bool MapTutorial::ShouldDisplayDailyBonusTutorial() {
  if (IsCompleted(KeyTutorialDailyBonus)) return false;
  if (HighestLevel() > DailyBonusHelper::MinLevel) return SkipTutorial(CompleteDailyBonusTutorial);
  return HighestLevel() == DailyBonusHelper::MinLevel &&
         DailyBonusHelper::Instance()->IsDailyBonusAvailable();
}

bool MapTutorial::ShouldDisplaySocialTutorial() { return SkipTutorial(CompleteSocialTutorial); }

bool MapTutorial::ShouldDisplayTeamChestTutorial() { return SkipTutorial(CompleteTeamChestTutorial); }

bool MapTutorial::ShouldDisplayTeamTournamentTutorial() {
  return SkipTutorial(CompleteTeamTournamentTutorial);
}

void MapTutorial::CompleteStarChestStartTutorial() { Complete(KeyTutorialStarChestStart); }
void MapTutorial::CompleteStarChestOpenTutorial() { Complete(KeyTutorialStarChestOpen); }
void MapTutorial::CompleteDailyBonusTutorial() { Complete(KeyTutorialDailyBonus); }
void MapTutorial::CompleteTeamChestTutorial() { Complete(KeyTutorialTeamChest); }
void MapTutorial::CompleteTeamTournamentTutorial() { Complete(KeyTutorialTeamTournament); }

void MapTutorial::CompleteSocialTutorial() {
  OnceDataHelper::Instance()->CompleteKey(KeySocialTutorialCompleted);
  Complete(KeySocialTutorialCompleted);
}

// --- Display ---

void MapTutorial::Describe(engine::Fields& fields) {
  fields("BlackBackground", BlackBackground);
  fields("BackgroundButton", BackgroundButton);
  fields("Content", Content);
  fields("MessagePanel", MessagePanel);
  fields("ContinueButton", ContinueButton);
  fields("MessageText", MessageText);
  fields("ArrowContainer", ArrowContainer);
  fields("UpArrow", UpArrow);
  fields.Action("OnClick", [this] { Remove(false); });
  fields.Action("BackgroundClicked", [this] {
    HideTutorial();
    Remove(false);
  });
}

void MapTutorial::BringToFront(engine::Node& node, bool front) {
  const float direction = front ? 1 : -1;
  SortingTools::ChangeContainerSorting(node, node.Layer, int(direction * FrontOrderOffset),
                                       node.Position().z - direction * FrontDepthOffset);
}

void MapTutorial::Init(const std::string& message, std::function<void()> onClose,
                       std::function<void()> onHide) {
  LogManager::Debug(LogTags::MapTutorial, "Showing Map Tutorial with message: {0}", message);
  _onClose = std::move(onClose);
  _onHide = std::move(onHide);
  BlackBackground->Color = {0, 0, 0, 0};
  MessageText->SetText(message);
  MessagePanel->SetActive(false);
  UpArrow->SetActive(false);
  EnableBackgroundButton(false);
  FitToScreen();
}

void MapTutorial::FitToScreen() {
  if (_destroyed) return;
  Content->SetScale(std::min(CameraHelper->Width / DesignWidth, CameraSizer::MaxPanelScale));
}

void MapTutorial::FadeInBackground() {
  if (!_destroyed) engine::FadeTo(*BlackBackground, OverlayAlpha, FadeSeconds);
}

void MapTutorial::ShowDialog(bool showContinueButton) {
  MessagePanel->SetActive(true);
  MessagePanel->SetScale(0);
  engine::ScaleTo(*MessagePanel, 1, 0.3f).SetEase(engine::Ease::OutBack);
  ContinueButton->SetActive(showContinueButton);
}

void MapTutorial::ShowArrow(const engine::Node& target, engine::Vec3 offset, float rotation, float swingY) {
  if (_destroyed) return;
  ArrowContainer->SetAngle(rotation);
  StayBeside::Put(*ArrowContainer, target, offset);
  UpArrow->SetActive(true);
  UpArrow->SetPosition({0, 0, 0});
  engine::MoveToY(*UpArrow, swingY, 0.5f)
      .SetRelative()
      .SetEase(engine::Ease::InOutSine)
      .SetRepeats(-1, engine::Repeat::BackAndForth);
}

void MapTutorial::EnableBackgroundButton(bool value) { BackgroundButton->CanBeClicked = value; }

void MapTutorial::HideTutorial() {
  if (_destroyed) return;
  Host().SetActive(false);
  if (_onHide) _onHide();
}

void MapTutorial::Remove(bool instant, float animationTime) {
  if (_destroyed) return;
  _destroyed = true;
  if (instant) return Host().Destroy();  // the caller continues by itself, without _onClose
  engine::FadeTo(*BlackBackground, 0, animationTime).OnComplete([this] { Host().Destroy(); });
  engine::ScaleTo(*Content, 0, animationTime).SetEase(engine::Ease::InBack);
  for (engine::Sprite* sprite : Content->GetAllInChildren<engine::Sprite>(true))
    engine::FadeTo(*sprite, 0, animationTime);
  for (engine::Label* label : Content->GetAllInChildren<engine::Label>(true))
    engine::FadeTo(*label, 0, animationTime);
  if (_onClose) _onClose();
}

}  // namespace game
