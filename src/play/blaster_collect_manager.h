// Puts the cubes in order that set off for a blaster or a wall in one frame.
#pragma once

#include <vector>

#include "engine/component.h"
#include "engine/per_run.h"

namespace game {

class BlasterCollectAnimation;

// One for each gameplay scene. Groups the flights of a frame by collector, after everything else has run, and
// lets them go.
class BlasterCollectManager : public engine::Component, public engine::SingleInstance<BlasterCollectManager> {
 public:
  void OnLateFrame() override;
  void Register(BlasterCollectAnimation& animation, int collectorId);

 private:
  using Flights = std::vector<engine::Ref<BlasterCollectAnimation>>;
  static void InsertDelays(const Flights& flights);

  std::vector<Flights> _collects;  // by the collectors' ids
  bool _dirty = false;
};

}  // namespace game
