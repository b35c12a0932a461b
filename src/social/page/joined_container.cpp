#include "social/page/joined_container.h"

#include "engine/fields.h"
#include "engine/format.h"
#include "engine/label.h"
#include "engine/sprite.h"
#include "engine/texts.h"
#include "social/badges.h"
#include "social/page/teams_page.h"
#include "social/social_helper.h"
#include "social/social_session.h"

namespace game {
namespace {

const engine::Register<JoinedContainer> registered{"JoinedContainer"};

void SetTexts(const std::vector<engine::Link<engine::Label>>& labels, const std::string& text) {
  for (const auto& label : labels) label->SetText(text);
}

}  // namespace

void JoinedContainer::Describe(engine::Fields& fields) {
  TabContainer::Describe(fields);
  fields("ChatTab", ChatTab);
  fields("MyTeamTab", MyTeamTab);
  fields("TeamNames", TeamNames);
  fields("TeamBadge", TeamBadge);
  fields("OnlineCounts", OnlineCounts);
  fields("OfflineCounts", OfflineCounts);
}

void JoinedContainer::OnDisabled() {
  if (TeamsPage* page = TeamsPage::Instance()) page->HideBadges();
}

const Team* JoinedContainer::OwnTeam() {
  const SocialHelper* hub = SocialHelper::Instance();
  return hub && hub->CurrentSession && hub->CurrentSession->JoinedTeam ? &*hub->CurrentSession->JoinedTeam
                                                                       : nullptr;
}

std::string JoinedContainer::NickOf(int64_t userId) {
  const Team* team = OwnTeam();
  if (!team) return {};
  const auto member = team->Members.find(userId);
  return member == team->Members.end() ? "" : member->second.Nick;
}

void JoinedContainer::UpdateTeamNames() {
  const Team* team = OwnTeam();
  if (!team) return;
  for (const auto& label : TeamNames) label->SetPlain(team->Name);
  TeamBadge->Picture = Badges::PictureOf(team->Badge);
}

void JoinedContainer::UpdateOnlineUserCounts() {
  if (const Team* team = OwnTeam())
    SetTexts(OnlineCounts,
             engine::Format(engine::Term("Page_Team_OnlineLabel"),
                            SocialHelper::Instance()->CurrentSession->OnlineUsers.size(), team->Count));
}

void JoinedContainer::UpdateOfflineUserCounts() {
  if (const Team* team = OwnTeam())
    SetTexts(OfflineCounts, engine::Format("{0}/{1}", team->Count, Team::MaxMembers));
}

}  // namespace game
