#include "league/player_ranking.h"

#include <algorithm>
#include <utility>

#include "engine/fields.h"

namespace game {
namespace {

const engine::Register<PlayerRanking> registered{"PlayerRanking"};

constexpr float FirstRow = 0.7f, LastRoom = 0.2f, RowScale = 0.86f;
constexpr int Rows = 15;  // number of rows that exist at a time

}  // namespace

void PlayerRanking::Describe(engine::Fields& fields) {
  fields("ScrollController", ScrollController);
  fields("EntryTemplate", EntryTemplate);
  fields("RowHeight", RowHeight);
  fields("BottomScrollMask", BottomScrollMask);
  fields("MyEntryMask", MyEntryMask);
}

void PlayerRanking::Show(std::vector<RankedPlayer> players) {
  if (!_rows) {
    _rows =
        std::make_unique<decltype(_rows)::element_type>(*ScrollController, *EntryTemplate, Rows, RowScale);
    _rows->SetScrollParameters(Rows, RowHeight, FirstRow, 3);
  }
  const auto own = std::ranges::find(players, true, &RankedPlayer::IsCurrentUser);
  _own.reset();
  if (own != players.end()) _own = int(own - players.begin());
  const float height = float(players.size()) * RowHeight + LastRoom;
  _rows->UpdateDataProvider(std::move(players));
  if (_own && MyEntryMask && !_myEntry) PinOwn();
  ScrollController->SetContentSize(height, false);
  ScrollController->Unlock();
}

void PlayerRanking::PinOwn() {
  _myEntry.emplace(*_rows, *EntryTemplate, *_own, *BottomScrollMask, *MyEntryMask);
  _rows->OnScrollChanged = [this](float y) { _myEntry->Check(y); };
}

const RankedPlayer* PlayerRanking::Own() const { return _own ? &_rows->GetData(*_own) : nullptr; }

void PlayerRanking::ScrollToOwn() {
  if (_own) ScrollController->SetLocalPos(float(*_own + 1) * RowHeight);
}

}  // namespace game
