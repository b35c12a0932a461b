// Dialog in which the player selects friends and invites them to the game.
#pragma once

#include <memory>
#include <set>
#include <string>
#include <vector>

#include "engine/object.h"
#include "social/friends/facebook_friend.h"
#include "social/friends/select_friend_row.h"
#include "ui/pooled_vertical_scroll_controller.h"
#include "ui/simple_dialog.h"

namespace engine {
class Node;
class Sprite;
class Template;
}  // namespace engine

namespace game {

class EventBasedSpriteButton;

class InviteFriendsDialog : public SimpleDialog {
 public:
  void Describe(engine::Fields& fields) override;
  void DialogCreated() override;
  void OnDestroyed() override;

  // Selects all friends, or none if all are already selected.
  void SelectAllClick();
  // Invites the selected friends, 50 at a time, and closes the dialog.
  void SendRequest();

  bool IsSelected(const std::string& facebookId) const { return _selectedFriends.contains(facebookId); }
  void UpdateSelectedList(const std::string& facebookId, bool isSelected);

  engine::Link<engine::Node> SelectAllCheckImage, LoadingIndicator, EmptyMessage;
  engine::Link<VerticalScrollController> ScrollController;
  const engine::Template* SelectFriendRowReference = nullptr;
  engine::Link<EventBasedSpriteButton> SendButton;

 private:
  void ConnectToFacebook();
  void LoadFriends();
  void SelectAll(bool selected);
  void EnableSending(bool enabled);

  std::vector<FacebookFriend> _friends;
  std::set<std::string> _selectedFriends;
  std::unique_ptr<PooledVerticalScrollController<SelectFriendRowData, SelectFriendRow>> _rows;
};

}  // namespace game
