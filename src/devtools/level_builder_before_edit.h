// The board of the level editor.
#pragma once

#include <filesystem>
#include <optional>
#include <string>
#include <vector>

#include "board/cell.h"
#include "board/level_builder.h"
#include "engine/object.h"

namespace game {

// Shows a level in its initial state. A tap selects a cell. Each change is made in the level's record, from
// which the whole board is then rebuilt. Only SaveLevelMetaData saves the changes.
class LevelBuilderBeforeEdit : public LevelBuilder {
 public:
  void OnStart() override;
  void OnCellTapped(Cell& cell) override { CurrentClickedCell = cell; }

  // The selected cell. Reset when the board is rebuilt.
  engine::Ref<Cell> CurrentClickedCell;

  // Replaces the contents of the selected cell. Does nothing if no cell is selected. Replacing one cube with
  // another keeps the cell's bubble, ivy, cage or wall.
  void ChangeCellMetaDataOnNumber(CellMetaData data);
  // Creates a new group of these objects. The selected cell gets a random object from it.
  void ChangeCellMetaDataAndAddNewGroup(std::vector<TiledObjectMetaData> objects);
  // Puts a random object from this group into the selected cell.
  void SetCurrentCellGroupContent(const GroupMetaData& group);
  const std::vector<GroupMetaData>& GetCurrentLevelGroupList() const {
    return _currentLevelMetaData->GroupList;
  }

  // Rebuilds the board. Random objects are chosen again.
  void RefreshCurrentLevelShow();
  // Saves the level as a drawing in the DrawingsFolder, and in two other formats in the OutputFolder. Shows
  // whether this has succeeded. Saves nothing if somebody else has changed the drawing in the meantime.
  void SaveLevelMetaData();
  static std::filesystem::path OutputFolder();

 private:
  bool HasChosenCell() const;

  std::filesystem::path _drawingPath;
  std::optional<std::string> _drawingText;  // as last read or saved by the editor
};

// Returns a cell that contains only this object, without a bubble or any other cover.
CellMetaData CellWith(TiledEditorId id);

}  // namespace game
