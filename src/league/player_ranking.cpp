#include "league/player_ranking.h"

#include <algorithm>
#include <utility>

#include "engine/fields.h"

namespace game {
namespace {

const engine::Register<PlayerRanking> registered{"PlayerRanking"};

constexpr float FirstRowOffset = 0.7f, BottomPadding = 0.2f, RowScale = 0.86f;
constexpr int PooledRowCount = 15;    // number of rows that exist at a time
constexpr float RemovalDistance = 3;  // how far a row scrolls out of view before it is removed

}  // namespace

void PlayerRanking::Describe(engine::Fields& fields) {
  fields("ScrollController", ScrollController);
  fields("EntryTemplate", EntryTemplate);
  fields("RowHeight", RowHeight);
  fields("BottomScrollMask", BottomScrollMask);
  fields("MyEntryMask", MyEntryMask);
}

void PlayerRanking::Show(std::vector<RankedPlayer> players) {
  if (!_rows) CreateRows();
  const auto own = std::ranges::find(players, true, &RankedPlayer::IsCurrentUser);
  _ownIndex.reset();
  if (own != players.end()) _ownIndex = int(own - players.begin());
  const float height = float(players.size()) * RowHeight + BottomPadding;
  _rows->UpdateDataProvider(std::move(players));
  if (_ownIndex && MyEntryMask && !_myEntry) PinOwnRow();
  ScrollController->SetContentSize(height, false);
}

void PlayerRanking::CreateRows() {
  _rows = std::make_unique<decltype(_rows)::element_type>(*ScrollController, *EntryTemplate, PooledRowCount,
                                                          RowScale);
  _rows->SetScrollParameters(PooledRowCount, RowHeight, FirstRowOffset, RemovalDistance);
}

void PlayerRanking::PinOwnRow() {
  _myEntry.emplace(*_rows, *EntryTemplate, *_ownIndex, *BottomScrollMask, *MyEntryMask);
  _rows->OnScrollChanged = [this](float y) { _myEntry->Check(y); };
}

const RankedPlayer* PlayerRanking::OwnRow() const {
  return _ownIndex ? &_rows->GetData(*_ownIndex) : nullptr;
}

void PlayerRanking::ScrollToOwnRow() {
  if (_ownIndex) ScrollController->SetLocalPos(float(*_ownIndex + 1) * RowHeight);
}

}  // namespace game
