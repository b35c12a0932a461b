// The board of the level editor.
#pragma once

#include <filesystem>
#include <string>
#include <vector>

#include "board/level_builder.h"
#include "engine/object.h"

namespace game {

// Shows a level as it begins: as it was saved here, or else that of the pack. A tap chooses a cell; what is
// changed is changed in the record, and the whole board is built anew from it. Only SaveLevelMetaData keeps
// it.
class LevelBuilderBeforeEdit : public LevelBuilder {
 public:
  void OnStart() override;
  void OnQuit() override {}
  void OnCellTapped(Cell& cell) override { CurrentClickedCell = cell; }

  // Forgotten with the board that it belongs to.
  engine::Ref<Cell> CurrentClickedCell;

  // Puts that into the chosen cell, if there is one.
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
  // Writes the level as a drawing for assets/levels, as a file of the pack, and as JSON; says how it went.
  void SaveLevelMetaData() const;
  // Where it writes to. With assets/levels as "LevelFolder" in keys.json, the next build packs what was
  // saved.
  static std::filesystem::path OutputFolder();

 private:
  bool HasChosenCell() const;
  void OpenDrawing();
  std::filesystem::path Drawing() const;
};

// What lies on a cell without a bubble and without anything over it. A marker wants ten cubes.
CellMetaData CellWith(TiledEditorId id);

}  // namespace game
