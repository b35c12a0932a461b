#include "events/team_view.h"

#include "dialogs/kick_button.h"
#include "engine/fields.h"
#include "engine/sprite.h"

namespace game {
namespace {
const engine::Register<TeamView> registered{"TeamView"};
}

void TeamView::Describe(engine::Fields& fields) {
  fields("TeamBadge", TeamBadge);
  fields("ViewButton", ViewButton);
  fields.Action("OnEntryClick", [this] { OnEntryClick(); });
  fields.Action("OnViewClick", [this] { OnViewClick(); });
}

void TeamView::SetTeam(int64_t teamId, const std::string& badge) {
  _teamId = teamId;
  if (!badge.empty()) TeamBadge->Picture = engine::Picture(badge);
}

void TeamView::OnEntryClick() {
  if (_teamId > 0) ViewButton->Toggle();
}

void TeamView::OnViewClick() { ViewButton->Hide(); }

}  // namespace game
