// Loads the resources of each type of piece when they are needed.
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
struct ItemInfo;

// Loads the resources of a type of piece when they are first requested, and fills the type's pools, so that
// less has to be created during play. Each gameplay scene has one manager.
class ItemResourcesManager : public engine::Component, public engine::SingleInstance<ItemResourcesManager> {
 public:
  // Returns the resources of a type of piece. If there are none or they can't be loaded, logs an error and
  // returns null. All cubes share the same resources.
  ItemResources* GetResources(ItemType type);
  // Returns the same as GetResources, or null if there is no manager.
  static ItemResources* Find(ItemType type) { return Instance() ? Instance()->GetResources(type) : nullptr; }
  void InitItem(ItemType type);
  // Stops the animations of the previous attempt and returns them to their pools.
  void RecycleAll();

 private:
  void FillPools(const ItemInfo& info, const ItemResources& resources);

  std::array<engine::Link<ItemResources>, ItemTypeCount> _itemResources;
  std::vector<const engine::Template*> _recycleList;
};

}  // namespace game
