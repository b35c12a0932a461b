// The panels around the board of the level editor.
#pragma once

#include "devtools/level_builder_before_edit.h"
#include "engine/component.h"
#include "engine/enum_names.h"
#include "engine/object.h"
#include "engine/per_run.h"

namespace engine {
class Label;
}

namespace game {

enum class ScrollType { OperationChoose, SolidColorChoose, BasicPropChoose };
engine::ValueNames EnumNames(ScrollType);

// A panel of the level editor. All panels are in the same place, so only one of them is visible at a time.
struct ScrollBase : engine::Component {
  void Describe(engine::Fields& fields) override;
  ScrollType type = ScrollType::OperationChoose;
};

// Switches between the panels, and handles the buttons that rebuild the board, save the level and close the
// editor.
class EditUIManager : public engine::Component, public engine::SingleInstance<EditUIManager> {
 public:
  void Describe(engine::Fields& fields) override;
  void OnHaveScrollButtonClick(ScrollType type);
  void OnExitClick();
  LevelBuilderBeforeEdit& Board() const { return *levelbuild; }

  engine::Link<LevelBuilderBeforeEdit> levelbuild;
};

// Handles the buttons of the cube panel. Each colour has a button that puts a cube of that colour into the
// selected cell. Another button opens the panel for random objects (RandomGroupManager).
struct SoliderClick : engine::Component {
  void Describe(engine::Fields& fields) override;
};

// Puts an object other than a cube into the selected cell. The name of each button in the panel is the editor
// id of its object.
struct BasicPropClick : engine::Component {
  void OnStart() override;
};

// Turns the selected cell into a hole.
struct SetNullClick : engine::Component {
  void Describe(engine::Fields& fields) override;
};

// Label with the column and row of the selected cell.
class ShowChoosedCell : public engine::Component {
 public:
  void Describe(engine::Fields& fields) override;
  void OnFrame() override;

  engine::Link<LevelBuilderBeforeEdit> levelBulid;
  engine::Link<engine::Label> text;
};

}  // namespace game
