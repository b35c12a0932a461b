#include "map/inbox_tab.h"

#include "data/inbox_dao.h"
#include "data/life_status_helper.h"
#include "engine/fields.h"
#include "engine/label.h"
#include "shell/object_pool.h"

namespace game {
namespace {
const engine::Register<InboxTab> registered{"InboxTab"};
}

void InboxTab::Describe(engine::Fields& fields) {
  fields("InboxButton", InboxButton);
  fields("InboxCountText", InboxCountText);
  fields("LifeCollectParticle", LifeCollectParticle);
}

void InboxTab::OnCreated() {
  ObjectPool::Current().CreatePool(*LifeCollectParticle, 5);
  UpdateToCurrentCount();
}

void InboxTab::UpdateToCurrentCount() {
  const bool canTake = !LifeStatusHelper::Instance()->IsManagedByRewardServer();
  UpdateCount(canTake ? InboxDAO::Instance()->GetCount() : 0);
}

void InboxTab::UpdateCount(int count) {
  InboxCountText->SetText(std::to_string(count));
  Host().SetActive(count > 0);
}

void InboxTab::PlayHitAnimation() { _hitEffect.Play(*InboxButton, nullptr, *LifeCollectParticle); }

}  // namespace game
