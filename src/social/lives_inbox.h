// The list of received lives that the player hasn't taken yet, on the lives page of the map.
#pragma once

#include <cstdint>
#include <memory>
#include <string>

#include "engine/component.h"
#include "engine/node.h"
#include "engine/object.h"
#include "social/life_entry.h"
#include "ui/pooled_vertical_scroll_controller.h"

namespace game {

class LivesPageController;

class LivesInbox : public engine::Component {
 public:
  void Describe(engine::Fields& fields) override;
  void OnStart() override;

  // Takes a life out of the inbox, unless the player already has the maximum number.
  void GetLife(int64_t id);
  // Shows the current entries, scrolled to the top.
  void UpdateScrollContent();

  engine::Link<LivesPageController> CurrentPageController;
  const engine::Template* LifeEntryReference = nullptr;
  engine::Link<VerticalScrollController> LivesScrollController;
  engine::Link<engine::Node> NoLivesContainer;

 private:
  std::unique_ptr<PooledVerticalScrollController<LivesScrollItemData, LifeEntry>> _rows;
};

}  // namespace game
