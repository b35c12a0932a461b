#include "league/cl_prelevel_dialog.h"

#include <utility>

#include "engine/fields.h"
#include "engine/label.h"
#include "league/champions_league_helper.h"

namespace game {
namespace {
const engine::Register<CLPrelevelDialog> registered{"CLPrelevelDialog"};
}

void CLPrelevelDialog::SetContent(int levelNo, std::function<void()> onComplete) {
  PrelevelDialog::SetContent(levelNo, std::move(onComplete));
  TitleLabel->SetText(ChampionsLeagueHelper::StageString());
}

}  // namespace game
