// In cash mode, coins get a different rim, so that players don't mistake them for money.
#include "cash/cash_comfig_help.h"
#include "engine/component.h"
#include "engine/fields.h"
#include "engine/sprite.h"

namespace game {
namespace {

class CoinForCash : public engine::Component {
 public:
  void OnCreated() override {
    if (CashComfigHelp::IsCash) Host().Get<engine::Sprite>()->Picture = engine::Picture("ui/coin_for_cash");
  }
};
const engine::Register<CoinForCash> registered{"CoinForCash"};

}  // namespace
}  // namespace game
