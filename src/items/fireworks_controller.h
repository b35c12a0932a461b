// Chooses what fireworks rockets fly to, and flies them.
#pragma once

#include <array>
#include <cstdint>
#include <vector>

#include "board/per_level.h"
#include "engine/object.h"
#include "items/item.h"

namespace game {

class FireworksRocket;

class FireworksController : public PerLevel<FireworksController> {
 public:
  void OnFrame() override;

  // Pieces that want to come down: rockets prefer the cubes below them. They join when they are created.
  void RegisterToy(Item& item);
  bool IsUnderToy(const Cell& cell) const;
  // Gives a rocket its target and flies it there. Without any target it is taken back.
  void RegisterRocket(FireworksRocket& rocket);

 private:
  Item* GetRandomTargetItem();
  void PreparePriorityLists();

  std::vector<engine::Ref<Item>> _toyList;
  std::vector<engine::Ref<FireworksRocket>> _rocketList;
  std::array<std::vector<Item*>, 6> _priorityList;  // by FireworksPriority; of this frame
  uint64_t _latestUpdate = 0;
};

}  // namespace game
