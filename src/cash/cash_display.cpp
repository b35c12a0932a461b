#include "cash/cash_display.h"

#include <utility>

#include "cash/cash_comfig_help.h"
#include "dialogs/dialog_manager.h"
#include "engine/fields.h"
#include "engine/format.h"
#include "engine/label.h"
#include "engine/routine.h"
#include "engine/sprite.h"
#include "engine/texts.h"
#include "shell/object_pool.h"

namespace game {
namespace {

const engine::Register<CashDisplay> registered{"CashDisplay"};
const engine::Register<NextRewardHintDisplay> registeredHint{"NextRewardHintDisplay"};
const engine::Register<CheakLiftForSever> registeredLives{"CheakLiftForSever"};

engine::Routine AskForLives() {
  while (CashComfigHelp::IsCash) {
    CashComfigHelp::OnQueryStrength();
    co_await engine::Seconds(10);
  }
}

}  // namespace

void CashDisplay::Describe(engine::Fields& fields) {
  fields("CoinText", CoinText);
  fields("Glow", Glow);
  fields("CoinTransform", CoinTransform);
  fields("CoinCollectParticle", CoinCollectParticle);
  fields.Action("OnCashButtonClick", [] { DialogManager::Instance()->ShowDialog("WalletDialog"); });
}

void CashDisplay::OnStart() { ObjectPool::Current().CreatePool(*CoinCollectParticle, 5); }

void CashDisplay::OnFrame() {
  const int cents = CashComfigHelp::Cash - CashComfigHelp::DelayedCash;
  if (std::exchange(_current, cents) != cents) CoinText->SetText(CashComfigHelp::Dollars(cents));
}

void CashDisplay::PlayHitAnimation(int increaseAmount) {
  *CashComfigHelp::DelayedCash -= increaseAmount;
  _hit.Play(*CoinTransform, Glow.Get(), *CoinCollectParticle);
}

void NextRewardHintDisplay::Describe(engine::Fields& fields) { fields("hintText", hintText); }

void NextRewardHintDisplay::OnStart() {
  const int level = CashComfigHelp::LevelReward->Next;
  Host().SetActive(CashComfigHelp::IsCash && level > 0);
  hintText->SetText(engine::Format(engine::Term("NextRewardHintText"), level));
}

void CheakLiftForSever::OnStart() { StartRoutine(AskForLives()); }

}  // namespace game
