// Panel of the level editor for groups of objects. A cell with a group gets a random object from it.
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
#include "ui/scroll_controller.h"

namespace engine {
class Template;
}

namespace game {

// Assigns a group to the selected cell: an existing group of the level, or a new one that is put together
// here.
class RandomGroupManager : public engine::Component, public engine::SingleInstance<RandomGroupManager> {
 public:
  void Describe(engine::Fields& fields) override;

  // Opens or closes the panel with the groups of the level. Discards the objects that were chosen for a new
  // group.
  void SetRandomScrollActive(bool active);
  void OnHavedClick();
  void OnAddClick();
  // Creates the new group.
  void OnEnterClick();
  // Adds an object to the new group, or removes it.
  void ToggleObject(TiledEditorId id);
  bool IsInNewGroup(TiledEditorId id) const { return _newGroup.contains(id); }

  engine::Link<engine::Node> chooseGroupList, addGroupContent;
  engine::Link<ScrollController> currentScroll;

 private:
  void ChooseCurrentOperation(const engine::Node& operation);

  std::set<TiledEditorId> _newGroup;
  engine::Hold _tapBlocker;  // blocks taps on the board, which the panel covers
};

// Button that adds an object to the group that is being created, or removes it. The node's name is the
// object's editor id.
class RandomGroupChooseClick : public engine::Component {
 public:
  void Describe(engine::Fields& fields) override;
  void OnFrame() override;

  engine::Link<engine::Node> choosed;

 private:
  TiledEditorId Id() const;
};

// An entry in the list of groups. Shows the objects of a group, and the button that selects the group.
class GroupShow : public engine::Component {
 public:
  void Describe(engine::Fields& fields) override;
  // Shows the group. Returns the number of slots in its row: one for each object, and one for the button that
  // selects the group.
  int Show(const GroupMetaData& group);

  engine::Link<engine::Node> Choose;
  const engine::Template* item = nullptr;

 private:
  void OnChooseClick();

  GroupMetaData _group;
  std::vector<engine::Ref<engine::Node>> _items;
};

}  // namespace game
