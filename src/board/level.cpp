// The part of Level that counts moves, ends turns, and provides the colours of cubes and potions.
#include "board/level.h"

#include "board/fall_manager.h"
#include "board/item_group.h"
#include "board/jelly_manager.h"
#include "board/level_builder.h"
#include "board/per_level.h"
#include "board/tap_listener.h"
#include "board/tessary_grid.h"
#include "engine/clock.h"
#include "engine/random.h"
#include "items/bubble_controller.h"
#include "items/item.h"
#include "items/item_abilities.h"
#include "levels/item_catalogue.h"
#include "levels/level_meta_data.h"
#include "play/settings_panel.h"
#include "play/tessary_top_panel.h"
#include "shell/guid.h"
#include "shell/log_manager.h"

namespace game {
namespace {

// The A/B test of extra moves (level_builder_ab.cpp) counts an attempt only if the player makes at least this
// many moves.
constexpr int MinMovesPerTry = 5;

// Returns the colours of all cubes in the groups, in the order in which they occur.
std::vector<MatchType> CubeColorsOf(const ItemGroups& groups) {
  std::vector<MatchType> colors;
  for (const ItemGroup& group : groups)
    for (const TiledEditorId id : group.ItemIds()) {
      const MatchType color = AsMatchType(AsItemType(id));
      const bool isKnown = std::ranges::find(colors, color) != colors.end();
      if (color != MatchType::None && !isKnown) colors.push_back(color);
    }
  return colors;
}

// Runs `call` for all pieces that are still on the board, including pieces that a call adds.
template <class Ability, class Call>
void NotifyItems(const std::vector<engine::Ref<Item>>& items, Call call) {
  for (size_t i = 0; i < items.size(); ++i) {
    Item* item = items[i].Get();
    if (!item || item->ReCycled || !item->Host().Active()) continue;
    if (auto* aware = dynamic_cast<Ability*>(item)) call(*aware);
  }
}

}  // namespace

engine::Node* CurrentLevelNode() {
  Level* level = LevelBuilder::ActiveLevel();
  return level ? &level->Host() : nullptr;
}

Level::Level()
    : GameId(NewGuid()),
      JellyItemManager(std::make_unique<JellyManager>(*this)),
      ItemCounts(ItemTypeCount),
      ToGoalToItemCounts(ItemTypeCount) {}

Level::~Level() = default;

void Level::DropHolds() {
  JellyItemManager->SpecialItemsInAction.Reset();
  WinBlockers.Reset();
}

void Level::IncreaseMoveCount() {
  if (_startTime == 0) _startTime = engine::Clock::Current().SecondsSinceStart();
  FallManager::StartRunning();
  ++_moves;
  ++_turnNo;
  if (CurrentTopPanel) CurrentTopPanel->ShowMovesLeft(MovesLeft());
  if (_moves == MinMovesPerTry) LevelBuilder::IncreaseLevelTryCount(Attempt.LevelNo);
  if (MovesLeft() != 0) return;
  if (auto* panel = SettingsPanel::Instance()) panel->DisableBottomPanel();
  if (auto* taps = TapListener::Instance()) _lastMoveBlocker = taps->IncreaseBlockRequests();
}

int Level::LeftBubbleCount() const {
  const Goal* goal = GetGoalFromItemType(ItemType::Bubble);
  const auto* bubbles = BubbleController::Instance();
  return goal && bubbles ? goal->TotalCount - bubbles->BubbleCount : 0;
}

MatchType Level::GetRandomCubeColor() const {
  if (MatchTypes.empty()) return MatchType::None;
  return *std::next(MatchTypes.begin(), engine::Random::Gameplay().Range(0, int(MatchTypes.size())));
}

void Level::ParsePotionData(const std::vector<int>& potionColorData, const ItemGroups& itemGroups) {
  constexpr int unusedEntry = -1;
  _potionColorList.clear();
  for (const int color : potionColorData)
    if (color != unusedEntry)
      _potionColorList.push_back(IsColor(MatchType(color)) ? MatchType(color) : MatchType::None);
  if (potionColorData.empty()) _potionColorList = CubeColorsOf(itemGroups);
}

int Level::GetPotionMatchTypeIndex(MatchType type) const {
  const auto found = std::find(_potionColorList.begin(), _potionColorList.end(), type);
  return found == _potionColorList.end() ? -1 : int(found - _potionColorList.begin());
}

MatchType Level::GetNextMatchType(int& index) const {
  if (_potionColorList.empty()) return MatchType::None;
  index = (index + 1) % int(_potionColorList.size());
  return _potionColorList[size_t(index)];
}

MatchType Level::GetRandomMatchType(int& index) const {
  if (_potionColorList.empty()) return MatchType::None;
  index = engine::Random::Gameplay().Range(0, int(_potionColorList.size()));
  return _potionColorList[size_t(index)];
}

void Level::ExplodeEnded() {
  if (JellyItemManager->AreThereSpecialItemsInAction() || _lastEndedMove == _moves) return;
  _lastEndedMove = _moves;
  JellyItemManager->Spread();
  LogManager::Debug(LogTags::Level, "Turn ended {0}", MovesLeft());
  NotifyItems<IExplodeAware>(ExplodeAwareItem,
                             [&](IExplodeAware& item) { item.ExplosionOccured(MovesLeft()); });
}

void Level::TouchOccured() {
  NotifyItems<ITouchAware>(TouchAwareItem, [](ITouchAware& item) { item.TouchOccured(); });
}

}  // namespace game
