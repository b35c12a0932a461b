// The part of SocialTeamModule about lives that members give each other.
#include <utility>

#include "analytics/event_sender.h"
#include "map/map_ui_animation_controller.h"
#include "shell/constants.h"
#include "shell/log_manager.h"
#include "social/chat_tab.h"
#include "social/inbox_message.h"
#include "social/life_request.h"
#include "social/received_messages.h"
#include "social/social_commands.h"
#include "social/social_session.h"
#include "social/social_team_module.h"
#include "store/sales_data.h"
#include "ui/toast_manager.h"

namespace game {
namespace {

void SetAskLifeTime(int64_t serverTime, int64_t endTime) {
  if (ChatTab* chat = ChatTab::Instance()) chat->SetAskLifeTime(serverTime, endTime);
}

}  // namespace

void SocialTeamModule::RegisterLifeHandlers(engine::SocketIo& socket) {
  OnReply(socket, SocialCommands::ResponseAskHelp, [this](auto& reply) { OnResponseAskHelp(reply); });
  OnReply(socket, SocialCommands::ResponseHelpUser, [this](auto& reply) { OnResponseHelpUser(reply); });
  OnReply(socket, SocialCommands::ResponseShowMyHelp, OnResponseShowMyHelp);
  OnReply(socket, SocialCommands::ResponseReadInbox, [this](auto& reply) { OnResponseReadInbox(reply); });
}

void SocialTeamModule::RequestLifeHelp() { _socialSession.Emit(SocialCommands::RequestAskHelp); }

void SocialTeamModule::RequestHelpUser(int64_t fromId) {
  _socialSession.Emit(SocialCommands::RequestHelpUser,
                      {double(fromId), std::string(Constants::ClientVersion)});
}

void SocialTeamModule::RequestMyLifeRequests() { _socialSession.Emit(SocialCommands::RequestShowMyHelp); }

void SocialTeamModule::RequestNextInboxItem() {
  _lastInboxItem.clear();  // repeats caused by a lost connection don't count
  _socialSession.Emit(SocialCommands::RequestReadInbox);
}

void SocialTeamModule::RequestConsumeInboxItem(const std::string& messageId, int64_t fromId) {
  _socialSession.Emit(
      SocialCommands::RequestConsumeInbox,
      {engine::Value::Object({{"messageId", messageId}, {"fromId", std::to_string(fromId)}})});
}

void SocialTeamModule::OnResponseAskHelp(const SocialReply& reply) {
  if (const auto& error = reply.Error()) {
    // Corrects the button, which is already counting down.
    if (error->ErrorNo != SocialError::RequestedTooEarly) return RequestMyLifeRequests();
    ToastManager::ShowTerm("Error_Wait");
    return SetAskLifeTime(error->ServerTime, error->Time);
  }
  const auto request = reply.Read<LifeRequest>();
  if (!request) return;
  SetAskLifeTime(request->ServerTime, request->NextTime);
  if (_socialSession.JoinedTeam) EventSender::SendLifeAskEvent(*_socialSession.JoinedTeam, request->MsgId);
}

// Gives the player the reward for helping a teammate.
void SocialTeamModule::OnResponseHelpUser(const SocialReply& reply) {
  if (const auto& error = reply.Error()) {
    const double secondsLeft = double(error->Time / 1000);
    if (error->ErrorNo == SocialError::LeftTooRecently)
      MapUIAnimationController::InformTeamLeaveAndRequestLimit(secondsLeft, error->UserId);
    return;
  }
  const auto request = reply.Read<LifeRequest>();
  if (!request) return;
  HeldCoins coins = ReceivedMessages::ClaimCoins(ReceivedMessages::HelpReward, request->MsgId,
                                                 SalesData::SocialHelp->CostInCoins);
  if (!coins.Amount()) return;
  MapUIAnimationController::StartCoinCollectAnimationWithKey(std::move(coins),
                                                             "LifeReq" + std::to_string(request->FromId));
  if (_socialSession.JoinedTeam) EventSender::SendLifeHelpEvent(*_socialSession.JoinedTeam, request->MsgId);
}

void SocialTeamModule::OnResponseShowMyHelp(const SocialReply& reply) {
  if (const auto& error = reply.Error()) return SetAskLifeTime(error->ServerTime, error->Time);
  if (const auto request = reply.Read<LifeRequest>()) SetAskLifeTime(request->ServerTime, request->NextTime);
}

// Handles a message and requests the next one, until the inbox is empty or the server keeps repeating the
// same message.
void SocialTeamModule::OnResponseReadInbox(const SocialReply& reply) {
  constexpr int maxRepeats = 3;
  const auto message = reply.Read<InboxMessage>();
  if (!message) return;
  message->PerformAction(_socialSession.CurrentSocialHelper);
  std::string text = reply.Content().Text();
  _inboxRepeats = text == _lastInboxItem ? _inboxRepeats + 1 : 0;
  _lastInboxItem = std::move(text);
  if (_inboxRepeats < maxRepeats) _socialSession.Emit(SocialCommands::RequestReadInbox);
}

}  // namespace game
