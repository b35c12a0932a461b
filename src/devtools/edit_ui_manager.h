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

// A panel that can be shown in the one place that all of them share.
struct ScrollBase : engine::Component {
  void Describe(engine::Fields& fields) override;
  ScrollType type = ScrollType::OperationChoose;
};

// Switches between the panels, and hands what they choose to the board.
class EditUIManager : public engine::Component, public engine::SingleInstance<EditUIManager> {
 public:
  void Describe(engine::Fields& fields) override;
  void OnHaveScrollButtonClick(ScrollType type);
  void OnExitClick();
  LevelBuilderBeforeEdit& Board() const { return *levelbuild; }

  engine::Link<LevelBuilderBeforeEdit> levelbuild;
};

// Cubes for the chosen cell: one of a colour, or one that is drawn from a group.
struct SoliderClick : engine::Component {
  void Describe(engine::Fields& fields) override;
};

// Any other object for it. Each button below has the name of the editor id that it stands for.
struct BasicPropClick : engine::Component {
  void OnStart() override;
};

// Takes the cell away.
struct SetNullClick : engine::Component {
  void Describe(engine::Fields& fields) override;
};

// Says which cell is chosen.
class ShowChoosedCell : public engine::Component {
 public:
  void Describe(engine::Fields& fields) override;
  void OnFrame() override;

  engine::Link<LevelBuilderBeforeEdit> levelBulid;
  engine::Link<engine::Label> text;
};

}  // namespace game
