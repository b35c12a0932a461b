#include "social/page/not_joined_container.h"

#include "engine/fields.h"
#include "social/page/team_list.h"

namespace game {
namespace {
const engine::Register<NotJoinedContainer> registered{"NotJoinedContainer"};
}

void NotJoinedContainer::Describe(engine::Fields& fields) {
  TabContainer::Describe(fields);
  fields("CurrentTeamsTab", CurrentTeamsTab);
  fields("CurrentCreateTeamTab", CurrentCreateTeamTab);
  fields("CurrentSearchTab", CurrentSearchTab);
}

// If the form for a new team was open before a connection loss, it stays open and keeps its content.
void NotJoinedContainer::OnEnabled() {
  if (!CurrentCreateTeamTab->Host().ActiveSelf()) TabContainer::OnEnabled();
}

void NotJoinedContainer::UpdateTeamButtons() {
  CurrentTeamsTab->Teams->UpdateButtons();
  CurrentSearchTab->Results->UpdateButtons();
}

}  // namespace game
