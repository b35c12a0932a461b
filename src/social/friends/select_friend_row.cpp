#include "social/friends/select_friend_row.h"

#include "engine/fields.h"
#include "engine/node.h"
#include "social/friends/invite_friends_dialog.h"
#include "social/friends/select_friend_display.h"

namespace game {
namespace {
const engine::Register<SelectFriendRow> registered{"SelectFriendRow"};
}

void SelectFriendRow::Describe(engine::Fields& fields) { fields("FriendDisplays", FriendDisplays); }

void SelectFriendRow::SetContent(const SelectFriendRowData& data) {
  for (size_t i = 0; i < FriendDisplays.size(); ++i) {
    FriendDisplays[i]->Host().SetActive(i < data.Friends.size());
    if (i < data.Friends.size()) FriendDisplays[i]->SetContent(data.Friends[i], *data.Dialog);
  }
}

}  // namespace game
