#include "social/page/friend_entry.h"

#include <algorithm>
#include <functional>
#include <tuple>

#include "engine/fields.h"
#include "engine/label.h"
#include "social/dialogs/kick_user_dialog.h"
#include "ui/kick_button.h"
#include "ui/player_row.h"

namespace game {
namespace {

const engine::Register<FriendEntry> registered{"FriendEntry"};

constexpr engine::Color userColor{131 / 255.0f, 26 / 255.0f, 28 / 255.0f, 1};
constexpr engine::Color friendColor{138 / 255.0f, 90 / 255.0f, 58 / 255.0f, 1};

}  // namespace

void FriendEntryData::Rank(std::vector<FriendEntryData>& members) {
  std::ranges::stable_sort(members, std::greater(), [](const FriendEntryData& member) {
    return std::tuple(member.Score(), member.MaxLevelReached, member.CLScore, member.HelpWeek,
                      member.HelpCount);
  });
  for (size_t i = 0; i < members.size(); ++i) members[i].OrderNo = int(i) + 1;
}

void FriendEntry::Describe(engine::Fields& fields) {
  fields("Row", Row);
  fields("LevelText", LevelText);
  fields("MaxLevelText", MaxLevelText);
  fields("CLScore", CLScore);
  fields("CLContainer", CLContainer);
  fields("HelpsText", HelpsText);
  fields("HelpsCountText", HelpsCountText);
  fields("KickButton", KickButton);
  fields.Action("ShowKick", [this] { ShowKick(); });
  fields.Action("Kick", [this] { Kick(); });
}

void FriendEntry::SetContent(const FriendEntryData& data) {
  _friendEntryData = data;
  Row->ShowName(data.Nick, data.IsCurrentUser, data.IsManagerOfTeam);
  Row->ShowRank(data.OrderNo);
  const engine::Color& caption = data.IsCurrentUser ? userColor : friendColor;
  LevelText->Color = caption;
  MaxLevelText->SetText(std::to_string(data.MaxLevelReached));
  CLContainer->SetActive(data.CLScore > 0);
  CLScore->SetText(std::to_string(data.CLScore));
  if (HelpsText) HelpsText->Color = caption;
  if (HelpsCountText) HelpsCountText->SetText(std::to_string(data.HelpCount));
  if (KickButton) KickButton->Hide();
}

void FriendEntry::ShowKick() {
  if (_friendEntryData.CanBeKicked) KickButton->Toggle();
}

void FriendEntry::Kick() {
  KickButton->Hide();
  if (_friendEntryData.CanBeKicked) KickUserDialog::Show(_friendEntryData.UserId, _friendEntryData.Nick);
}

}  // namespace game
