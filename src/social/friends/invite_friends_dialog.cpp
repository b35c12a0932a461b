#include "social/friends/invite_friends_dialog.h"

#include <iterator>

#include "data/user_id_helper.h"
#include "engine/fields.h"
#include "engine/sprite.h"
#include "social/friends/fb_friends_manager.h"
#include "social/friends/fb_images_manager.h"
#include "social/friends/login_utils.h"
#include "ui/dialog_manager.h"
#include "ui/event_based_sprite_button.h"

namespace game {
namespace {

const engine::Register<InviteFriendsDialog> registered{"InviteFriendsDialog"};

constexpr float RowHeight = 1.1f;
constexpr int RowsInPool = 7;
constexpr size_t MaxInvitesAtOnce = 50;

}  // namespace

void InviteFriendsDialog::Describe(engine::Fields& fields) {
  SimpleDialog::Describe(fields);
  fields("SelectAllCheckImage", SelectAllCheckImage);
  fields("LoadingIndicator", LoadingIndicator);
  fields("EmptyMessage", EmptyMessage);
  fields("ScrollController", ScrollController);
  fields("SelectFriendRowReference", SelectFriendRowReference);
  fields("SendButton", SendButton);
  fields.Action("SelectAllClick", [this] { SelectAllClick(); });
  fields.Action("SendRequest", [this] { SendRequest(); });
}

void InviteFriendsDialog::DialogCreated() {
  SimpleDialog::DialogCreated();
  _rows = std::make_unique<PooledVerticalScrollController<SelectFriendRowData, SelectFriendRow>>(
      *ScrollController, *SelectFriendRowReference, RowsInPool, 1.0f);
  _rows->SetScrollParameters(RowsInPool + 1, RowHeight, RowHeight / 2, RowHeight);
  EnableSending(false);
  if (UserIdHelper::Instance()->IsConnectedToFb()) return LoadFriends();
  const auto begin = [self = engine::Ref(*this)] {
    LoginUtils::StartLogin(LoginUtils::FbConnectFromPopup, FacebookDialogRequest::LoginInOk,
                           [self](bool success) {
                             if (self && !success) self->CloseWhenInFront();
                           });
  };
  engine::CallLater(0, begin);  // in the next frame, when this dialog is in front
}

void InviteFriendsDialog::OnDestroyed() { FBImagesManager::AbortDownloads(); }

void InviteFriendsDialog::LoadFriends() {
  FBFriendsManager::GetOrRequestInvitableFriendList([self = engine::Ref(*this)](const auto& friends) {
    if (!self) return;
    self->_friends = friends;
    self->LoadingIndicator->SetActive(false);
    self->EmptyMessage->SetActive(friends.empty());
    self->EnableSending(true);
    self->ScrollController->SetContentSize(RowHeight * float((friends.size() + 1) / 2), true);
    self->SelectAll(!friends.empty());
  });
}

void InviteFriendsDialog::EnableSending(bool enabled) {
  SendButton->CanBeClicked = enabled;
  SendButton->Host().Get<engine::Sprite>()->Picture =
      engine::Picture(enabled ? "ui/button_green" : "ui/button_grey");
}

// --- Choosing friends ---

void InviteFriendsDialog::SelectAllClick() { SelectAll(_selectedFriends.size() != _friends.size()); }

void InviteFriendsDialog::SelectAll(bool selected) {
  _selectedFriends.clear();
  if (selected)
    for (const FacebookFriend& person : _friends) _selectedFriends.insert(person.Id);
  SelectAllCheckImage->SetActive(selected);
  std::vector<SelectFriendRowData> rows((_friends.size() + 1) / 2);
  for (size_t i = 0; i < _friends.size(); ++i) rows[i / 2].Friends.push_back(_friends[i]);
  for (SelectFriendRowData& row : rows) row.Dialog = *this;
  _rows->UpdateDataProvider(std::move(rows));
}

void InviteFriendsDialog::UpdateSelectedList(const std::string& facebookId, bool isSelected) {
  if (isSelected)
    _selectedFriends.insert(facebookId);
  else
    _selectedFriends.erase(facebookId);
  SelectAllCheckImage->SetActive(_selectedFriends.size() == _friends.size());
}

// --- Sending the invitations ---

void InviteFriendsDialog::SendRequest() {
  std::vector<std::string> ids;
  while (ids.size() < MaxInvitesAtOnce && !_selectedFriends.empty())
    ids.push_back(std::move(_selectedFriends.extract(_selectedFriends.begin()).value()));
  if (ids.empty()) return CloseWhenInFront();
  EnableSending(false);  // prevents a second tap until Facebook's window opens
  FBFriendsManager::Invite(std::move(ids), [self = engine::Ref(*this)](bool sent) {
    if (!self) return;
    if (sent)
      self->SendRequest();
    else
      self->CloseWhenInFront();
  });
}

}  // namespace game
