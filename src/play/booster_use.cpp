#include "play/booster_use.h"

#include "analytics/event_sender.h"
#include "analytics/statistics_manager.h"
#include "board/cell.h"
#include "board/fall_manager.h"
#include "board/jelly_manager.h"
#include "board/level.h"
#include "board/shuffle_manager.h"
#include "board/tessary_grid.h"
#include "data/inventory_helper.h"
#include "data/inventory_item_type.h"
#include "dialogs/paint_brush_dialog.h"
#include "engine/guard.h"
#include "items/item.h"
#include "items/item_abilities.h"
#include "play/anvil_booster.h"
#include "play/booster_manager.h"
#include "play/boxing_glove_booster.h"
#include "play/hammer_booster_2d.h"
#include "shell/audio_manager.h"
#include "shell/camera_helper.h"
#include "ui/dialog_manager.h"

namespace game {
using engine::Hold;
using engine::NextFrame;
using engine::Ref;
using engine::Seconds;
using engine::Vec3;

namespace {

// Seconds for each cell on the way.
constexpr float AnvilPace = 0.1f, GlovePace = 0.04f;
// The anvil's foot is below its node, the glove's knuckles are ahead of it.
constexpr float AnvilFoot = 0.6f, GloveReach = 1.2f;
constexpr float AnvilStartY = 7, GloveStartX = -7;

bool CanBeStruck(const Cell& cell) {
  return cell.HasCellItem() || (cell.HasItem() && cell.CurrentItem()->CanBeExplodedByBooster());
}

}  // namespace

struct BoosterUse::Use {
  InventoryItemType Type;
  // Strikes what it reaches: also what lies over a cell, which can't be shuffled or painted.
  bool Strikes;
  bool (*Accepts)(const Item& item);
  engine::Routine (BoosterUse::*Run)(Target cell);
};
const BoosterUse::Use BoosterUse::uses[] = {
    {InventoryItemType::Hammer, true,
     [](const Item& item) { return !item.IsSpecialItem() && item.BoosterHammerCanBeUsed(); },
     &BoosterUse::UseHammer},
    {InventoryItemType::Anvil, true,
     [](const Item& item) { return !item.IsSpecialItem() && item.BoosterAnvilCanBeUsed(); },
     &BoosterUse::UseAnvil},
    {InventoryItemType::BoxingGlove, true,
     [](const Item& item) { return !item.IsSpecialItem() && item.BoosterBoxingGloveCanBeUsed(); },
     &BoosterUse::UseBoxingGlove},
    {InventoryItemType::Dice, false, [](const Item& item) { return item.CanShuffle(); },
     &BoosterUse::UseShuffle},
    {InventoryItemType::PaintBrush, false,
     [](const Item& item) { return item.CanBeExplodedByBooster() && item.CanBePaint(); },
     &BoosterUse::UsePaintBrush},
};

const BoosterUse::Use& BoosterUse::UseOf(InventoryItemType booster) {
  return *std::ranges::find(uses, booster, &Use::Type);
}

bool BoosterUse::CanBeUsed(InventoryItemType booster, const Cell& cell) {
  const Use& use = UseOf(booster);
  if (cell.HasCellItem()) return use.Strikes;
  return cell.HasItem() && use.Accepts(*cell.CurrentItem());
}

void BoosterUse::Start(BoosterManager& manager, InventoryItemType booster, Cell& cell) {
  _manager = manager;
  StartRoutine((this->*UseOf(booster).Run)(cell));
}

engine::Node& BoosterUse::Tool(std::string_view name) const { return *_manager->Boosters->Find(name); }

bool BoosterUse::Spend(InventoryItemType booster) {
  Level& level = *Host().Get<Level>();
  bool isSpent = false;  // nor can it be on a full disk
  engine::Guarded("BoosterUse",
                  [&] { isSpent = InventoryHelper::Instance()->SpendItemIfPossible(booster, 1, false); });
  if (!isSpent) {
    _manager->SwitchToGamePlay();
    return false;
  }
  _manager->BeginUse();
  level.IncreaseTurnNo();
  FallManager::StartRunning();
  const std::string name(Name(booster));
  EventSender::SendBoosterUse(name);
  StatisticsManager::Tell(&IEventStatistics::OnUseTool, "UseTool", std::to_string(level.Attempt.LevelNo),
                          name, "1");
  return true;
}

void BoosterUse::Strike(Cell& cell, Direction from, ExplodeReason reason) {
  if (!CanBeStruck(cell)) return;
  Level& level = *Host().Get<Level>();
  const Ref<Item> item = cell.HasItem() ? cell.CurrentItem() : nullptr;
  if (item) {
    item->InformToBeExplodedBySpecialItem(nullptr, from);
    item->ToBeExplodedBy = reason;
  }
  level.CurrentGrid->ExplodeCell(&cell);
  if (item) item->ToBeExplodedBy = ExplodeReason::None;
  level.JellyItemManager->ResetExplodeCounter();
}

// --- Hammer ---

engine::Routine BoosterUse::UseHammer(Target cell) {
  if (!Spend(InventoryItemType::Hammer)) co_return;
  const Hold falls = FallManager::IncreaseWaitingFallBlocker();
  co_await NextFrame();
  HammerBooster2D& hammer = *Tool("Hammer").Get<HammerBooster2D>();
  co_await hammer.PlayIn(Tool("Start").WorldPosition(), cell->GetFrozenPosition(),
                         [self = Ref<BoosterUse>(*this), cell] {
                           if (self) self->Strike(*cell, Direction::None, ExplodeReason::Hammer);
                         });
  co_await Seconds(0.4f);
  hammer.PlayOut(Tool("Start").WorldPosition());
  _manager->SwitchToGamePlay();
  co_await NextFrame();
}

// --- Anvil ---

engine::Tween BoosterUse::StrikeColumn(const Cell& cell, engine::Node& anvil) {
  const TessaryGrid& grid = *cell.CurrentGrid;
  const auto fallTo = [&](float y, float seconds) {
    const Vec3 place = anvil.WorldPosition();
    return engine::MoveToWorld(anvil, {place.x, y, place.z}, seconds).SetEase(engine::Ease::Linear);
  };
  engine::Sequence fall(*this);
  const float top = grid.At(cell.X, grid.Height - 1)->GetFrozenPosition().y + 1 + AnvilFoot;
  fall.Append(fallTo(top, (AnvilStartY - top) * AnvilPace));
  for (int y = grid.Height - 1; y >= 0; --y) {
    Cell& passed = *grid.At(cell.X, y);
    fall.Append(fallTo(passed.GetFrozenPosition().y + AnvilFoot, AnvilPace));
    fall.AppendCallback([this, &passed] { Strike(passed, Direction::Up, ExplodeReason::Anvil); });
  }
  const float bottom = CameraHelper->Bottom.y;
  fall.Append(fallTo(bottom, (grid.At(cell.X, 0)->GetFrozenPosition().y - bottom) * AnvilPace));
  fall.SetEase(engine::Ease::InCubic);
  return fall;
}

engine::Routine BoosterUse::UseAnvil(Target cell) {
  if (!Spend(InventoryItemType::Anvil)) co_return;
  Hold falls = FallManager::IncreaseWaitingFallBlocker();
  co_await NextFrame();
  AnvilBooster& anvil = *Tool("Anvil").Get<AnvilBooster>();
  anvil.PlayIn({cell->GetFrozenPosition().x, AnvilStartY, cell->GetFrozenPosition().z});
  engine::Tween fall = StrikeColumn(*cell, anvil.Host());
  fall.GoTo(0.5f);
  co_await fall;
  anvil.PlayHit();
  co_await anvil.GetWaiter();
  co_await Seconds(0.1f);
  falls.Release();
  co_await NextFrame();
  co_await engine::Until([] { return !FallManager::AreThereFallingItems(); });
  _manager->SwitchToGamePlay();
}

// --- Boxing glove ---

engine::Tween BoosterUse::StrikeRow(const Cell& cell, engine::Node& glove) {
  const TessaryGrid& grid = *cell.CurrentGrid;
  const auto punchTo = [&](float x, float seconds) {
    const Vec3 place = glove.WorldPosition();
    return engine::MoveToWorld(glove, {x, place.y, place.z}, seconds).SetEase(engine::Ease::Linear);
  };
  engine::Sequence punch(*this);
  const float first = grid.At(0, cell.Y)->GetFrozenPosition().x - 1 - GloveReach;
  punch.Append(punchTo(first, (first - GloveStartX) * GlovePace));
  for (int x = 0; x < grid.Width; ++x) {
    Cell& passed = *grid.At(x, cell.Y);
    punch.Append(punchTo(passed.GetFrozenPosition().x - GloveReach, GlovePace));
    punch.AppendCallback([this, &passed] { Strike(passed, Direction::Left, ExplodeReason::BoxingGlove); });
  }
  punch.Append(punchTo(CameraHelper->Right.x - 1, 0.4f).SetEase(engine::Ease::OutElastic, 1));
  punch.InsertCallback(punch.Duration() - 0.35f,
                       [&glove] { glove.Get<BoxingGloveBooster>()->ShakeScreen(); });
  punch.AppendInterval(0.1f);
  return punch;
}

engine::Routine BoosterUse::UseBoxingGlove(Target cell) {
  if (!Spend(InventoryItemType::BoxingGlove)) co_return;
  const Hold falls = FallManager::IncreaseWaitingFallBlocker();
  co_await NextFrame();
  BoxingGloveBooster& glove = *Tool("BoxingGlove").Get<BoxingGloveBooster>();
  glove.PlayAnimationIn({GloveStartX, cell->GetFrozenPosition().y, cell->GetFrozenPosition().z},
                        float(cell->CurrentGrid->Width) * GlovePace + 0.2f);
  co_await StrikeRow(*cell, glove.Host());
  glove.PlayAnimationOut();
  _manager->SwitchToGamePlay();
}

// --- Dice ---

// A shuffle that finds nothing costs nothing.
engine::Routine BoosterUse::UseShuffle(Target cell) {
  const bool owned = InventoryHelper::Instance()->GetItemAmount(InventoryItemType::Dice) > 0;
  if (!owned || !ShuffleManager::TryShuffle(*cell->CurrentGrid)) {
    _manager->SwitchToGamePlay();
    co_return;
  }
  if (!Spend(InventoryItemType::Dice)) co_return;
  const Hold falls = FallManager::IncreaseWaitingFallBlocker();
  const Ref<engine::Node> dice = Tool("Dice");
  dice->SetActive(true);
  engine::CallLater(1.2f, [dice] { dice->SetActive(false); }).SetTarget(*dice);
  co_await Seconds(0.9f);
  _manager->SwitchToGamePlay();
}

// --- Paint brush ---

engine::Routine BoosterUse::UsePaintBrush(Target cell) {
  auto* dialogs = DialogManager::Instance();
  const Ref<PaintBrushDialog> colors =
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
  if (!Spend(InventoryItemType::PaintBrush)) co_return;
  const Hold falls = FallManager::IncreaseWaitingFallBlocker();
  co_await NextFrame();
  engine::Node& brush = Tool("PaintBrush");
  brush.SetWorldPosition(Tool("Start").WorldPosition());
  brush.SetActive(true);
  co_await engine::MoveToWorld(brush, cell->GetFrozenPosition(), 0.2f).SetEase(engine::Ease::OutSine);
  brush.SetActive(false);
  Item* item = cell->HasItem() ? cell->CurrentItem() : nullptr;
  if (auto* painted = item && item->CanBePaint() ? dynamic_cast<ICanBePaint*>(item) : nullptr)
    painted->Paint(*color);
  co_await NextFrame();
  _manager->SwitchToGamePlay();
}

}  // namespace game
