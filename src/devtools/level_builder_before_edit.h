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

// Shows a level as it begins. A tap chooses a cell; what is changed is changed in the record, and the whole
// board is built anew from it. Only SaveLevelMetaData keeps it.
class LevelBuilderBeforeEdit : public LevelBuilder {
 public:
  void OnStart() override;
  void OnQuit() override {}
  void OnCellTapped(Cell& cell) override { CurrentClickedCell = cell; }

  // Forgotten with the board that it belongs to.
  engine::Ref<Cell> CurrentClickedCell;

  // Puts that into the chosen cell, if there is one. Where a cube only gets another color, what is around it
  // stays: its bubble, ivy, cage or wall.
  void ChangeCellMetaDataOnNumber(CellMetaData data);
  // Makes a new group of these objects, from which the chosen cell draws.
  void ChangeCellMetaDataAndAddNewGroup(std::vector<TiledObjectMetaData> objects);
  // The chosen cell draws from that group.
  void SetCurrentCellGroupContent(const GroupMetaData& group);
  const std::vector<GroupMetaData>& GetCurrentLevelGroupList() const {
    return _currentLevelMetaData->GroupList;
  }

  // Builds the board anew; members of groups are drawn again.
  void RefreshCurrentLevelShow();
  // Writes the level as a drawing into the DrawingsFolder, where the game finds it at once and the next build
  // packs it, and as a file of the pack and as JSON into the OutputFolder; says how it went. A drawing that
  // was changed elsewhere since the editor read it stays as it is.
  void SaveLevelMetaData();
  static std::filesystem::path OutputFolder();

 private:
  bool HasChosenCell() const;

  std::filesystem::path _drawing;
  std::optional<std::string> _drawingText;  // as it was read or saved here
};

// What lies on a cell without a bubble and without anything over it. A marker wants ten cubes.
CellMetaData CellWith(TiledEditorId id);

}  // namespace game
