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

constexpr float RowHeight = 1.1f, RowScale = 1;
constexpr int RowsInPool = 7;
constexpr size_t FriendsPerRow = 2, MaxInvitesAtOnce = 50;

size_t RowCount(size_t friends) { return (friends + FriendsPerRow - 1) / FriendsPerRow; }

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
      *ScrollController, *SelectFriendRowReference, RowsInPool, RowScale);
  _rows->SetScrollParameters(RowsInPool + 1, RowHeight, RowHeight / 2, RowHeight);
  EnableSending(false);
  if (UserIdHelper::Instance()->IsConnectedToFb()) return LoadFriends();
  // Waits for the next frame, in which this dialog is in front.
  engine::CallLater(*this, 0, [this] { ConnectToFacebook(); });
}

// Starts the Facebook login, and closes the dialog if it fails. After a successful login, the map is
// reloaded.
void InviteFriendsDialog::ConnectToFacebook() {
  LoginUtils::StartLogin(LoginUtils::FbConnectFromPopup, FacebookDialogRequest::LoginInOk,
                         [dialog = engine::Ref(*this)](bool success) {
                           if (dialog && !success) dialog->CloseWhenInFront();
                         });
}

void InviteFriendsDialog::OnDestroyed() { FBImagesManager::AbortDownloads(); }

void InviteFriendsDialog::LoadFriends() {
  FBFriendsManager::GetOrRequestInvitableFriendList([self = engine::Ref(*this)](const auto& friends) {
    if (!self) return;
    self->_friends = friends;
    self->LoadingIndicator->SetActive(false);
    self->EmptyMessage->SetActive(friends.empty());
    self->EnableSending(true);
    self->ScrollController->SetContentSize(RowHeight * float(RowCount(friends.size())), true);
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
  std::vector<SelectFriendRowData> rows(RowCount(_friends.size()));
  for (size_t i = 0; i < _friends.size(); ++i) rows[i / FriendsPerRow].Friends.push_back(_friends[i]);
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

// Invites the next group of friends, and calls itself again until all selected friends are invited.
void InviteFriendsDialog::SendRequest() {
  std::vector<std::string> group;
  while (group.size() < MaxInvitesAtOnce && !_selectedFriends.empty())
    group.push_back(std::move(_selectedFriends.extract(_selectedFriends.begin()).value()));
  if (group.empty()) return CloseWhenInFront();
  EnableSending(false);  // prevents a second tap until Facebook's window opens
  FBFriendsManager::Invite(std::move(group), [self = engine::Ref(*this)](bool sent) {
    if (!self) return;
    if (sent)
      self->SendRequest();
    else
      self->CloseWhenInFront();
  });
}

}  // namespace game
