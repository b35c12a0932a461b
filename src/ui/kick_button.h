// The small bubble with one button that a tapped row opens.
#pragma once

#include <cstdint>

#include "engine/component.h"
#include "engine/node.h"
#include "engine/object.h"

namespace game {

// Opens below its row, or above one that stands low, and closes at a touch beside it: so there is one at a
// time.
class KickButton : public engine::Component {
 public:
  void Describe(engine::Fields& fields) override;
  void OnFrame() override;
  void OnDisabled() override { Hide(); }  // with its row

  // The row was tapped: opens it, or closes it when it is open. Above the row when that lies lower in its
  // list than `lowest`, in the list's own units.
  void Toggle(float lowest = 1.3f);
  void Show(bool isUp);
  void Hide() { Host().SetActive(false); }
  bool IsActive() const { return Host().ActiveSelf(); }

  engine::Link<engine::Node> Up, Down;

 private:
  uint32_t _closedBy = ~0u;  // the touch that has closed it
};

}  // namespace game
