// A row of two friends who can be invited.
#pragma once

#include <vector>

#include "engine/component.h"
#include "engine/object.h"
#include "social/friends/facebook_friend.h"

namespace game {

class InviteFriendsDialog;
class SelectFriendDisplay;

struct SelectFriendRowData {
  std::vector<FacebookFriend> Friends;  // one or two
  engine::Ref<InviteFriendsDialog> Dialog;
};

class SelectFriendRow : public engine::Component {
 public:
  void Describe(engine::Fields& fields) override;
  void SetContent(const SelectFriendRowData& data);

  std::vector<engine::Link<SelectFriendDisplay>> FriendDisplays;
};

}  // namespace game
