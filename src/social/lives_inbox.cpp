#include "social/lives_inbox.h"

#include "analytics/event_sender.h"
#include "data/database_manager.h"
#include "data/fast_properties_helper.h"
#include "data/inbox_dao.h"
#include "data/life_status_helper.h"
#include "data/transaction.h"
#include "data/user_id_helper.h"
#include "engine/fields.h"
#include "engine/guard.h"
#include "map/lives_page_controller.h"
#include "shell/log_manager.h"
#include "social/user_module.h"
#include "ui/toast_manager.h"

namespace game {
namespace {

const engine::Register<LivesInbox> registered{"LivesInbox"};

constexpr float RowHeight = 2.08f, FirstRow = 1.29f, BottomPadding = 0.2f, ScrollOffset = 3;
constexpr int RowsInPool = 15, VisibleRows = 14;
constexpr engine::Vec3 ToastPosition{0, -1.48f, 0};

// Moves a life from the inbox to the player. If no life can be added, returns false and leaves it in the
// inbox.
bool ClaimLife(int64_t id) {
  LifeStatusHelper& lives = *LifeStatusHelper::Instance();
  const int before = lives.GetNumberOfLives();
  Transaction changes(*DatabaseManager::Instance());
  lives.IncreaseLife(true);
  if (lives.GetNumberOfLives() <= before) return false;
  InboxDAO::Instance()->RemoveEntry(id);
  changes.Commit();
  return true;
}

void ReportLifeUse(const InboxEntity& life, int livesBefore) {
  constexpr const char* event = "LifeUse";
  const UserIdHelper& player = *UserIdHelper::Instance();
  const bool isInTeam = FastPropertiesHelper::Instance()->IsInSocialTeam();
  const std::string teamId = isInTeam ? std::to_string(player.TeamId()) : std::string();
  LogManager::Debug(LogTags::FillInboxAction, "Event Triggered {0} > TeamId:{1} ", event, teamId);
  EventSender::SendEventThreaded(event, UserModule::SocialLevel(), livesBefore, std::to_string(player.UserId),
                                 teamId, life.MessageId);
}

}  // namespace

void LivesInbox::Describe(engine::Fields& fields) {
  fields("CurrentPageController", CurrentPageController);
  fields("LifeEntryReference", LifeEntryReference);
  fields("LivesScrollController", LivesScrollController);
  fields("NoLivesContainer", NoLivesContainer);
}

void LivesInbox::OnStart() {
  _rows = std::make_unique<PooledVerticalScrollController<LivesScrollItemData, LifeEntry>>(
      *LivesScrollController, *LifeEntryReference, RowsInPool, 1);
  _rows->SetScrollParameters(VisibleRows, RowHeight, FirstRow, ScrollOffset);
  UpdateScrollContent();
}

// Called when the player takes a life out of the inbox.
void LivesInbox::GetLife(int64_t id) {
  const auto life = InboxDAO::Instance()->FindByPrimaryKey(id);
  if (!life) return;
  LifeStatusHelper& lives = *LifeStatusHelper::Instance();
  const int livesBefore = lives.CurrentLifeData().LivesCount;
  if (livesBefore >= lives.MaximumLifes()) return ToastManager::ShowTerm("LifesFull", ToastPosition);
  bool isClaimed = false;
  engine::RunGuarded("LivesInbox", [&] { isClaimed = ClaimLife(id); });  // fails if the disk is full
  if (!isClaimed) return ToastManager::ShowTerm("Error_TryAgain", ToastPosition);
  ReportLifeUse(*life, livesBefore);
  CurrentPageController->Refresh();
}

void LivesInbox::UpdateScrollContent() {
  if (!_rows) return;
  std::vector<LivesScrollItemData> rows;
  for (const InboxEntity& entry : InboxDAO::Instance()->GetAllEntries())
    rows.push_back({.Name = entry.From, .Id = *entry.Id, .Inbox = *this, .Type = entry.Type});
  NoLivesContainer->SetActive(rows.empty());
  LivesScrollController->SetContentSize(RowHeight * float(rows.size()) + BottomPadding, true);
  _rows->UpdateDataProvider(std::move(rows));
}

}  // namespace game
