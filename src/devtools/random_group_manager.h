// Groups of the level, from which cells draw what lies on them.
#pragma once

#include <set>
#include <vector>

#include "engine/component.h"
#include "engine/hold.h"
#include "engine/node.h"
#include "engine/object.h"
#include "engine/per_run.h"
#include "levels/level_meta_data.h"
#include "levels/tiled_editor_id.h"
#include "social/friends/scroll_controller.h"

namespace engine {
class Template;
}

namespace game {

// Puts the chosen cell into a group: one that the level has, or a new one that is put together here.
class RandomGroupManager : public engine::Component, public engine::SingleInstance<RandomGroupManager> {
 public:
  void Describe(engine::Fields& fields) override;

  // Opens with the groups that the level has. Closed, it forgets what was chosen for a new one.
  void SetRandomScrollActive(bool active);
  void OnHavedClick();
  void OnAddClick();
  // Makes the new group.
  void OnEnterClick();
  // One more object for it, or one less.
  void Toggle(TiledEditorId id);
  bool IsChosen(TiledEditorId id) const { return _chosen.contains(id); }

  engine::Link<engine::Node> chooseGroupList, addGroupContent;
  engine::Link<ScrollController> currentScroll;

 private:
  void ChooseCurrentOperation(const engine::Node& operation);

  std::set<TiledEditorId> _chosen;
  engine::Hold _taps;  // on the board, which it covers
};

// An object that the new group may hold. The node's name is its editor id.
class RandomGroupChooseClick : public engine::Component {
 public:
  void Describe(engine::Fields& fields) override;
  void OnFrame() override;

  engine::Link<engine::Node> choosed;

 private:
  TiledEditorId Id() const;
};

// A group of the level with all that it holds, and the button that chooses it.
class GroupShow : public engine::Component {
 public:
  void Describe(engine::Fields& fields) override;
  // How many places it takes in the row.
  int Show(const GroupMetaData& group);

  engine::Link<engine::Node> Choose;
  const engine::Template* item = nullptr;

 private:
  void OnChooseClick();

  GroupMetaData _group;
  std::vector<engine::Ref<engine::Node>> _items;
};

}  // namespace game
