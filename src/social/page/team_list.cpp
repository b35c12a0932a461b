#include "social/page/team_list.h"

#include <utility>

#include "engine/fields.h"

namespace game {
namespace {

const engine::Register<TeamList> registered{"TeamList"};

constexpr int RowsInPool = 15, VisibleRows = 14;
constexpr float RowScale = 1, FirstRow = 1, ScrollOffset = 3;

}  // namespace

void TeamList::Describe(engine::Fields& fields) {
  fields("Row", Row);
  fields("RowHeight", RowHeight);
}

void TeamList::Show(std::vector<SuggestedTeam> teams, JoinReason::JoinReferral referral) {
  if (!_rows) CreateRows();
  std::vector<TeamEntryData> rows;
  for (SuggestedTeam& team : teams) rows.push_back({std::move(team), referral});
  List().SetContentSize(RowHeight * float(rows.size()), true);
  _rows->UpdateDataProvider(std::move(rows));
}

void TeamList::CreateRows() {
  _rows = std::make_unique<TeamRows>(List(), *Row, RowsInPool, RowScale);
  _rows->SetScrollParameters(VisibleRows, RowHeight, FirstRow, ScrollOffset);
}

void TeamList::UpdateButtons() {
  if (_rows) _rows->UpdateAllEntries();
}

void TeamList::ScrollToTop() { List().ScrollToTop(); }

}  // namespace game
