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

// Selects the default tab, unless the form for a new team is open. This way, the form keeps its content if
// the connection is lost for a while.
void NotJoinedContainer::OnEnabled() {
  if (!CurrentCreateTeamTab->Host().ActiveSelf()) TabContainer::OnEnabled();
}

void NotJoinedContainer::UpdateTeamButtons() {
  CurrentTeamsTab->Teams->UpdateButtons();
  CurrentSearchTab->Results->UpdateButtons();
}

}  // namespace game
