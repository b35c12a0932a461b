// The lives that the player was given and hasn't taken yet, as the list on their page of the map.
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

  // The player takes a life out, unless all are full.
  void GetLife(int64_t id);
  // Shows what is in the inbox now, from its beginning.
  void UpdateScrollContent();

  engine::Link<LivesPageController> CurrentPageController;
  const engine::Template* LifeEntryReference = nullptr;
  engine::Link<VerticalScrollController> LivesScrollController;
  engine::Link<engine::Node> NoLivesContainer;

 private:
  std::unique_ptr<PooledVerticalScrollController<LivesScrollItemData, LifeEntry>> _rows;
};

}  // namespace game
