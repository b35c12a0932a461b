#include "social/inbox_message.h"

#include "analytics/event_sender.h"
#include "data/once_data_helper.h"
#include "map/map_ui_animation_controller.h"
#include "shell/log_manager.h"
#include "social/join_team_action.h"
#include "social/page/not_joined_container.h"
#include "social/received_messages.h"
#include "social/social_helper.h"
#include "store/sales_data.h"

namespace game {

void InboxMessage::PerformAction(SocialHelper& hub) const {
  LogManager::Debug(LogTags::SocialInboxMessage, "Performing: {0}", Type);
  if (Type == LifeFromTeamMate) hub.RequestInboxEnded(FromNick, MessageId, FromId);
  if (Type == JoinRejected) HandleRejection(hub);
  if (Type == TeamReward && CampaignType == CoinCampaign) GrantReward();
}

void InboxMessage::HandleRejection(SocialHelper& hub) const {
  OnceDataHelper::Instance()->Remove(JoinTeamAction::GenerateIsPendingKey(RejectedToTeam));
  hub.CurrentNotJoinedContainer->UpdateTeamButtons();
  EventSender::SendJoinRequestResponseEvent(false, RejectedToTeam, {});
}

void InboxMessage::GrantReward() const {
  HeldCoins coins =
      ReceivedMessages::ClaimCoins(ReceivedMessages::Prize, MessageId, SalesData::TeamPrize->CostInCoins);
  if (coins.Amount()) MapUIAnimationController::StartCoinCollectAnimation(std::move(coins), 10, {});
}

}  // namespace game
