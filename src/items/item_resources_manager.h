// Gives out the resources of each kind of piece.
#pragma once

#include <array>
#include <vector>

#include "engine/component.h"
#include "engine/per_run.h"
#include "levels/item_types.h"

namespace engine {
class Template;
}

namespace game {

class ItemResources;
struct ItemKind;

// One for each gameplay scene. What a kind needs is loaded when the kind is first asked for, with the pools
// for its effects, so that nothing has to be made during play.
class ItemResourcesManager : public engine::Component, public engine::SingleInstance<ItemResourcesManager> {
 public:
  // None for kinds without resources, and for broken ones, which is logged. All cubes share theirs.
  ItemResources* GetResources(ItemType type);
  // The same from anywhere; none also without a manager.
  static ItemResources* Find(ItemType type) { return Instance() ? Instance()->GetResources(type) : nullptr; }
  void InitItem(ItemType type);
  // Takes back everything that comes and goes with pieces. For a new attempt.
  void RecycleAll();

 private:
  void FillPools(const ItemKind& kind, const ItemResources& resources);

  std::array<engine::Link<ItemResources>, ItemTypeCount> _itemResources;
  std::vector<const engine::Template*> _recycleList;
};

}  // namespace game
