// The part of LevelLoaderController that changes balances, lives and settings.
#include <algorithm>

#include "analytics/lumo_analytics.h"
#include "data/booster_catalogue.h"
#include "data/cloud_service.h"
#include "data/database_manager.h"
#include "data/fast_properties_helper.h"
#include "data/inbox_dao.h"
#include "data/inventory_helper.h"
#include "data/keys.h"
#include "data/level_helper.h"
#include "data/life_status_helper.h"
#include "data/simple_db_property_dao.h"
#include "data/transaction.h"
#include "data/user_id_helper.h"
#include "data/user_settings.h"
#include "devtools/level_loader_controller.h"
#include "engine/fields.h"
#include "engine/format.h"
#include "engine/label.h"
#include "engine/texts.h"
#include "play/tutorial_manager.h"
#include "shell/string_extensions.h"
#include "shell/string_format_utils.h"
#include "shell/tessary_native_tools.h"
#include "ui/input_field.h"
#include "ui/tessary_scene_manager.h"

namespace game {
namespace {

// Score and stars for levels that are marked as won without having been played.
constexpr int DefaultScore = 714, DefaultStars = 2;
constexpr int DefaultNextLevel = 50;

void Add(InventoryItemType type, int amount) {
  InventoryHelper::Instance()->AddItemAmount(type, amount, true);
}

}  // namespace

void LevelLoaderController::DescribeTools(engine::Fields& fields) {
  fields("ContentText", ContentText);
  fields("TutorialsText", TutorialsText);
  fields("LanguageText", LanguageText);
  fields("WonUntilText", WonUntilText);
  fields("InboxLifeCount", InboxLifeCount);
  fields("LifeAmountText", LifeAmountText);
  fields("LifeTimeText", LifeTimeText);
  fields("UnlimitedLifeSign", UnlimitedLifeSign);
  fields("Balance", Balance);
  fields.Action("AddCoins", [this] { AddCoins(); });
  fields.Action("AddResources", [this] { AddResources(); });
  fields.Action("RemoveAllResources", [this] { RemoveAllResources(); });
  fields.Action("AddStarsButtonClick", [this] { AddStarsButtonClick(); });
  for (const int count : {1, 5})
    fields.Action(engine::Format("UseLife({0})", count), [this, count] { UseLife(count); });
  fields.Action("IncreaseUnlimitedLife(15)", [this] { IncreaseUnlimitedLife(15); });
  fields.Action("FullLife", [this] { FullLife(); });
  fields.Action("AddInboxLife", [this] { AddInboxLife(); });
  fields.Action("SwitchTutorials", [this] { SwitchTutorials(); });
  fields.Action("ChangeLanguage", [this] { ChangeLanguage(); });
  fields.Action("ResetTapToSkipCount", [this] { ResetTapToSkipCount(); });
  fields.Action("HideTapToSkip", [this] { HideTapToSkip(); });
  fields.Action("WonUntil", [this] { WonUntil(); });
  fields.Action("ClearCloud", [this] { ClearCloud(); });
}

void LevelLoaderController::FillToolLabels() {
  StartRoutine(UpdateLives());
  UpdateResourceCounts();
  UpdateTutorialsText();
  UpdateLanguageText();
  _inboxLifeCount = InboxDAO::Instance()->GetCount();
  InboxLifeCount->SetText(engine::Format("Add Inbox Life {0}", _inboxLifeCount));
  UpdateContentText();
  ReadCloud();
}

// --- Balances ---

void LevelLoaderController::AddCoins() {
  Add(InventoryItemType::Coins, 100);
  UpdateResourceCounts();
}

void LevelLoaderController::AddResources() {
  for (const BoosterKind& booster : BoosterKinds()) Add(booster.Type, 10);
  UpdateResourceCounts();
}

void LevelLoaderController::RemoveAllResources() {
  auto& inventory = *InventoryHelper::Instance();
  inventory.SetItemAmount(InventoryItemType::Coins, 0, false, true);
  for (const BoosterKind& booster : BoosterKinds()) inventory.SetItemAmount(booster.Type, 0, false, true);
  UpdateResourceCounts();
}

void LevelLoaderController::AddStarsButtonClick() {
  Add(InventoryItemType::Stars, 1);
  UpdateResourceCounts();
}

void LevelLoaderController::UpdateResourceCounts() {
  const auto show = [this](InventoryItemType type) {
    const engine::Node* entry = Balance->Find(Name(type));
    if (!entry) return;
    const int amount = InventoryHelper::Instance()->GetItemAmount(type);
    entry->Find("Amount")->Get<engine::Label>()->SetText(std::to_string(amount));
  };
  show(InventoryItemType::Coins);
  show(InventoryItemType::Stars);
  for (const BoosterKind& booster : BoosterKinds()) show(booster.Type);
}

// --- Lives ---

void LevelLoaderController::UseLife(int count) {
  for (int i = 0; i < count; ++i) LifeStatusHelper::Instance()->UseLife();
  UpdateLifeDisplay();
}

void LevelLoaderController::IncreaseUnlimitedLife(int minutes) {
  auto& lives = *LifeStatusHelper::Instance();
  lives.UpdateUnlimitedLifeFromBackend(minutes * 60 + lives.GetUnlimitedLifeTime(), true);
  UpdateLifeDisplay();
}

void LevelLoaderController::FullLife() {
  LifeStatusHelper::Instance()->Refill();
  UpdateLifeDisplay();
}

void LevelLoaderController::AddInboxLife() {
  InboxDAO::Instance()->AddEntry("Gorvin Bear", "NoId", _inboxLifeCount, InboxDAO::DAILY_BONUS_LIVES_TYPE);
  InboxLifeCount->SetText(engine::Format("Add Inbox Life {0}", ++_inboxLifeCount));
}

engine::Routine LevelLoaderController::UpdateLives() {
  for (;;) {
    UpdateLifeDisplay();
    co_await engine::Seconds(1);
  }
}

void LevelLoaderController::UpdateLifeDisplay() {
  auto& lives = *LifeStatusHelper::Instance();
  const int unlimited = lives.GetUnlimitedLifeTime();
  const LifeData data = lives.CurrentLifeData();
  UnlimitedLifeSign->SetActive(unlimited > 0);
  LifeAmountText->Host().SetActive(unlimited <= 0);
  LifeAmountText->SetText(std::to_string(data.LivesCount));
  LifeTimeText->SetText(StringFormatUtils::FormatSeconds(unlimited > 0 ? unlimited : data.TimeLeft, true));
}

// --- Switches ---

void LevelLoaderController::SwitchTutorials() {
  TutorialManager::ForceShowTutorials = !TutorialManager::ForceShowTutorials;
  UpdateTutorialsText();
}

void LevelLoaderController::UpdateTutorialsText() {
  TutorialsText->SetText(TutorialManager::ForceShowTutorials ? "Tutorials:\nOn" : "Tutorials:\nOff");
}

// Switches to the next language, and from the last one to the first.
void LevelLoaderController::ChangeLanguage() {
  const std::vector<std::string>& all = engine::Languages();
  auto next = std::ranges::find(all, UserSettings::Instance()->GetLanguage());
  if (next != all.end()) ++next;
  if (next == all.end()) next = all.begin();
  UserSettings::Instance()->SetLanguage(*next);
  engine::SetLanguage(*next);
  UpdateLanguageText();
}

void LevelLoaderController::UpdateLanguageText() {
  LanguageText->SetText("Lang: " + UserSettings::Instance()->GetLanguage());
}

void LevelLoaderController::SetTapToSkipCount(std::string_view count) {
  SimpleDbPropertyDao::Instance()->UpdateOrCreateValueByKey(TapToSkipKey, std::string(count));
  UpdateContentText();
}

// Marks all levels below the entered number as won, and opens the map.
void LevelLoaderController::WonUntil() {
  if (std::exchange(_clicked, true)) return;
  const int enteredNo = engine::ToNumber<int>(WonUntilText->Text()).value_or(0);
  const int nextLevelNo = std::min(enteredNo > 0 ? enteredNo : DefaultNextLevel, _levelsInPack);
  Transaction transaction(*DatabaseManager::Instance());
  for (int levelNo = 1; levelNo < nextLevelNo; ++levelNo)
    LevelHelper::Instance()->SaveOrUpdateLevel(levelNo, DefaultScore, DefaultStars);
  transaction.Commit();
  TessarySceneManager::Load(Scenes::Map);
}

// --- Information about the tester ---

void LevelLoaderController::UpdateContentText() {
  const auto skipped = SimpleDbPropertyDao::Instance()->FindValueByKey(TapToSkipKey);
  ContentText->SetText(
      engine::Format("TapToSkip Count:{0}\nSync Id:{1}\nAuto Login Id:{2}\nFB Id: {3}\nCloud: {4}\n",
                     skipped.value_or(""), FastPropertiesHelper::Instance()->SyncId(),
                     LumoAnalytics::GetDeviceId(), UserIdHelper::Instance()->FacebookId, _cloudData));
}

void LevelLoaderController::ReadCloud() {
  TessaryNativeTools::Instance()->ReadDataFromCloud(CloudService::CloudUserKey,
                                                    [loader = engine::Ref(*this)](const std::string& data) {
                                                      if (loader) loader->OnCloudDataReceived(data);
                                                    });
}

// Shows only the ids from the player's cloud record, because the record also contains tokens.
void LevelLoaderController::OnCloudDataReceived(std::string_view data) {
  const std::vector<std::string_view> parts = StringExtensions::Split(data, ':');
  _cloudData.clear();
  if (parts.size() >= 4)
    _cloudData =
        engine::Format("G:{0} FB:{1} (Active:{2})", parts[1], parts[3], parts[0] == "fb" ? "fb" : "guest");
  UpdateContentText();
}

void LevelLoaderController::ClearCloud() {
  CloudService::Instance()->ClearCloudData();
  StartRoutine(WaitAndReadCloud());
}

engine::Routine LevelLoaderController::WaitAndReadCloud() {
  co_await engine::Seconds(1);
  ReadCloud();
}

}  // namespace game
