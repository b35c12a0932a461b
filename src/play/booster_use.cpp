#include "play/booster_use.h"

#include <map>
#include <utility>

#include "board/cell.h"
#include "board/fall_manager.h"
#include "board/level.h"
#include "board/tessary_grid.h"
#include "data/inventory_helper.h"
#include "data/inventory_item_type.h"
#include "engine/guard.h"
#include "engine/template.h"
#include "items/item.h"
#include "play/booster_manager.h"

namespace game {
namespace {

std::map<InventoryItemType, BoosterUse::Factory>& Factories() {
  static std::map<InventoryItemType, BoosterUse::Factory> factories;
  return factories;
}

bool CanBeHit(const Cell& cell) {
  return cell.HasCellItem() || (cell.HasItem() && cell.CurrentItem()->CanBeExplodedByBooster());
}

}  // namespace

void BoosterUse::Register(InventoryItemType booster, Factory factory) {
  Factories()[booster] = std::move(factory);
}

BoosterUse* BoosterUse::Of(InventoryItemType booster, Level& level) {
  const auto factory = Factories().find(booster);
  if (factory == Factories().end()) return nullptr;
  BoosterUse& use = factory->second(level.Host());
  use._booster = booster;
  return &use;
}

bool BoosterUse::CanBeUsed(const Cell& cell) const {
  if (cell.HasCellItem() && HitsItems()) return true;
  return cell.HasItem() && Accepts(*cell.CurrentItem());
}

void BoosterUse::Start(BoosterManager& manager, Cell& cell) {
  _manager = manager;
  StartRoutine(Use(cell));
}

engine::Node& BoosterUse::ToolNode(std::string_view name) const {
  engine::Node& tools = *_manager->Boosters;
  if (engine::Node* known = tools.Find(name)) return *known;
  engine::Node& tool = engine::Template::Find("Boosters/" + std::string(name))->Instantiate(&tools);
  tool.Name = name;
  return tool;
}

bool BoosterUse::SpendOrCancel() {
  Level& level = *Host().Get<Level>();
  bool isSpent = false;  // stays false if the disk is full
  engine::RunGuarded("BoosterUse",
                     [&] { isSpent = InventoryHelper::Instance()->SpendItemIfPossible(_booster, 1, false); });
  if (!isSpent) {
    _manager->SwitchToGamePlay();
    return false;
  }
  _manager->OnBoosterSpent();
  level.IncreaseTurnNo();
  FallManager::StartRunning();
  Level::BoosterSpent(level, _booster);
  return true;
}

void BoosterUse::HitCell(Cell& cell, Direction from, ExplodeReason reason) {
  if (!CanBeHit(cell)) return;
  Level& level = *Host().Get<Level>();
  const engine::Ref<Item> item = cell.GetHitTarget();
  item->InformToBeExplodedBySpecialItem(nullptr, from);
  item->ToBeExplodedBy = reason;  // pieces read it while they explode
  level.CurrentGrid->ExplodeCell(&cell);
  const bool hasSurvived = bool(item);  // as pieces with several layers do
  if (hasSurvived) item->ToBeExplodedBy = ExplodeReason::None;
}

}  // namespace game
