#include "map/tavo_chest_display.h"

#include "board/level_builder.h"
#include "data/chest_helper.h"
#include "data/level_helper.h"
#include "dialogs/chest_info_dialog.h"
#include "dialogs/level_title.h"
#include "dialogs/tavo_chest_dialog.h"
#include "engine/effect.h"
#include "engine/fields.h"
#include "engine/label.h"
#include "ui/audio_manager.h"
#include "ui/dialog_manager.h"

namespace game {
namespace {
const engine::Register<TavoChestDisplay> registered{"TavoChestDisplay"};
}

void TavoChestDisplay::Describe(engine::Fields& fields) {
  MapChestDisplay::Describe(fields);
  fields("Level", Level);
}

void TavoChestDisplay::UpdateDisplayWithGlowAnimation(bool canAnimate) {
  ChestHelper& chests = *ChestHelper::Instance();
  const int chestLevel = chests.GetNextTavoChestLevel();
  Level->SetText(LevelTitle(chestLevel));
  if (!chests.UserHasTavoChest()) return SetState(MapChestState::Collect);
  const bool wasJustFilled = LevelBuilder::LastLevel->MovedToNextLevel &&
                             LevelHelper::Instance()->GetHighestLevelUserWon() + 1 == chestLevel;
  if (!wasJustFilled) return SetState(MapChestState::Open);
  if (!canAnimate) return;  // opens later, during the map's opening sequence
  SetState(MapChestState::Open);
  OpenParticle->Play();
  AudioManager::Play(AudioTag::UiEpisodeUnlockLand, PlayMode::Frame);
}

void TavoChestDisplay::OnClick() {
  DialogManager& dialogs = *DialogManager::Instance();
  if (!IsOpen()) {
    if (auto* info = dialogs.ShowDialog<ChestInfoDialog>("ChestInfoDialog"))
      info->SetTavoChestLevel(ChestHelper::Instance()->GetNextTavoChestLevel());
    return;
  }
  if (auto* chest = dialogs.ShowDialog<TavoChestDialog>("TavoChestDialog"))
    chest->OnChestClaimed = [icon = engine::Ref(this)] {
      if (icon) icon->UpdateDisplay();
    };
}

}  // namespace game
