#include "social/life_entry.h"

#include "data/inbox_dao.h"
#include "engine/fields.h"
#include "engine/label.h"
#include "social/lives_inbox.h"

namespace game {
namespace {
const engine::Register<LifeEntry> registered{"LifeEntry"};
}

void LifeEntry::Describe(engine::Fields& fields) {
  fields("Name", Name);
  fields("Description", Description);
  fields.Action("OnGetClick", [this] { OnGetClick(); });
}

void LifeEntry::SetContent(const LivesScrollItemData& data) {
  _id = data.Id;
  _currentInbox = data.Inbox;
  const bool daily = data.Type == InboxDAO::DAILY_BONUS_LIVES_TYPE;
  if (daily)
    Name->SetTerm("DailyBonusTitle");
  else
    Name->SetPlain(data.Name);
  Description->SetTerm(daily ? "DailyBonusFreeLife" : "SentYouALife");
}

void LifeEntry::OnGetClick() { _currentInbox->GetLife(_id); }

}  // namespace game
