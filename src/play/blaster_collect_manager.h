// Determines the order in which cubes fly to a blaster or a wall if they start in the same frame.
#pragma once

#include <vector>

#include "engine/component.h"
#include "engine/per_run.h"

namespace game {

class BlasterCollectAnimation;

// Starts the flights of cubes to their collectors, and determines their order. Runs at the end of each frame.
// One instance per gameplay scene.
class BlasterCollectManager : public engine::Component, public engine::SingleInstance<BlasterCollectManager> {
 public:
  void OnLateFrame() override;
  void Register(BlasterCollectAnimation& animation, int collectorId);

 private:
  using Flights = std::vector<engine::Ref<BlasterCollectAnimation>>;
  static void StartFlights(const Flights& flights);

  std::vector<Flights> _newFlights;  // by collector id
  bool _hasNewFlights = false;
};

}  // namespace game
