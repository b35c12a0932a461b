// The brush that paints one piece in another colour.
#include "board/cell.h"
#include "board/fall_manager.h"
#include "data/inventory_item_type.h"
#include "engine/tween.h"
#include "items/item.h"
#include "items/item_abilities.h"
#include "play/booster_manager.h"
#include "play/booster_use.h"
#include "play/paint_brush_dialog.h"
#include "ui/dialog_manager.h"

namespace game {
namespace {

class PaintBrushUse : public BoosterUse {
  bool Accepts(const Item& item) const override { return item.CanBeExplodedByBooster() && item.CanBePaint(); }
  bool HitsItems() const override { return false; }
  engine::Routine Use(Target cell) override;
};

const RegisterBoosterUse<PaintBrushUse> registered{InventoryItemType::PaintBrush};

engine::Routine PaintBrushUse::Use(Target cell) {
  auto* dialogs = DialogManager::Instance();
  const engine::Ref<PaintBrushDialog> colors =
      dialogs ? dialogs->ShowDialog<PaintBrushDialog>("PaintBrushDialog") : nullptr;
  const auto color = std::make_shared<MatchType>(MatchType::None);
  co_await engine::Until([colors, color] {
    if (colors) *color = colors->GetSelectedMatchType();
    return !colors || colors->IsCloseHappened();
  });
  if (*color == MatchType::None || !cell->HasItem()) {
    _manager->SwitchToGamePlay();
    co_return;
  }
  if (!Spend()) co_return;
  const engine::Hold falls = FallManager::IncreaseWaitingFallBlocker();
  co_await engine::NextFrame();
  engine::Node& brush = ToolNode("PaintBrush");
  brush.SetWorldPosition(ToolNode("Start").WorldPosition());
  brush.SetActive(true);
  co_await engine::MoveToWorld(brush, cell->GetFrozenPosition(), 0.2f).SetEase(engine::Ease::OutSine);
  brush.SetActive(false);
  Item* item = cell->HasItem() ? cell->CurrentItem() : nullptr;
  if (auto* painted = item && item->CanBePaint() ? dynamic_cast<ICanBePaint*>(item) : nullptr)
    painted->Paint(*color);
  co_await engine::NextFrame();
  _manager->SwitchToGamePlay();
}

}  // namespace
}  // namespace game
