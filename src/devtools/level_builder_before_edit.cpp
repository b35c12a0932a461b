#include "devtools/level_builder_before_edit.h"

#include <algorithm>
#include <utility>

#include "board/cell.h"
#include "board/level.h"
#include "board/tap_listener.h"
#include "board/tessary_grid.h"
#include "devtools/level_json.h"
#include "engine/collider.h"
#include "engine/files.h"
#include "engine/format.h"
#include "items/item.h"
#include "levels/item_catalogue.h"
#include "levels/level_drawing.h"
#include "levels/level_pack.h"
#include "levels/level_record.h"
#include "play/tessary_top_panel.h"
#include "ui/tessary_scene_manager.h"
#include "ui/toast_manager.h"
#include "wire/codec.h"

namespace game {
namespace {

const engine::Register<LevelBuilderBeforeEdit> registered{"LevelBuilderBeforeEdit"};

constexpr size_t MaxGroups = 10;
constexpr int MarkerCapacity = 10;

void ShowMessage(const char* text) { ToastManager::ShowErrorMessage(text); }

// Returns the lowest number that isn't used in the name of a group. Two groups with the same name would be
// treated as one.
int FindUnusedGroupNumber(const std::vector<GroupMetaData>& groups) {
  const auto isTaken = [&](GroupId id) {
    return std::any_of(groups.begin(), groups.end(), [&](const GroupMetaData& group) {
      return AsGroupId(std::string_view(group.Name.value_or(""))) == id;
    });
  };
  int number = 1;
  while (isTaken(AsGroupId("group" + std::to_string(number)))) ++number;
  return number;
}

TiledEditorId EditorIdOfGroup(int number) { return TiledEditorId(Index(TiledEditorId::Group1) + number - 1); }

// Whether the cell contains a cube or a random object. These can replace each other without removing the
// cell's bubble, ivy, cage or wall.
bool ContainsCube(const CellMetaData& cell) {
  const auto id = TiledEditorId(cell.TiledObject->Id);
  return AsGroupId(id) != GroupId::None || IsCube(AsItemType(id));
}

// Returns the comment lines at the beginning of a level's text file.
std::string LeadingComments(const std::string& drawing) {
  size_t end = 0;
  while (end < drawing.size() && drawing[end] == '#')
    end = std::min(drawing.find('\n', end), drawing.size() - 1) + 1;
  return drawing.substr(0, end);
}

}  // namespace

CellMetaData CellWith(TiledEditorId id) {
  const int variant = VariantOf(ItemType::Blaster, id);
  return {.TiledObject =
              variant < 0 ? TiledObjectMetaData{.Id = Index(id)} : MakeMarker(variant, MarkerCapacity, 0)};
}

void LevelBuilderBeforeEdit::OnStart() {
  const int levelNo = OpenedAttempt->LevelNo;
  _currentLevelMetaData = LoadLevelRecord(levelNo);
  if (!_currentLevelMetaData) {
    ReleaseLoadingScreen();
    return TessarySceneManager::Load(Scenes::Map);
  }
  _drawingPath = FindDrawing(levelNo);
  if (_drawingPath.empty())
    _drawingPath = *DrawingsFolder / (_currentLevelMetaData->Name.value_or("") + ".txt");
  _drawingText = engine::Files::Current().Read(_drawingPath);
  RefreshCurrentLevelShow();
  ReleaseLoadingScreen();
}

// Builds the board again from the level's record.
void LevelBuilderBeforeEdit::RefreshCurrentLevelShow() {
  CurrentClickedCell = nullptr;
  ReplaceContainers();
  CreateAndSetCurrentLevel(*OpenedAttempt);
  Level& level = *CurrentLevel();
  // Enables taps on all cells, so that holes can be selected, too.
  for (Cell* cell : level.CurrentGrid->WalkOnAll()) cell->Collider->SetEnabled(true);
  // In the editor, pieces such as ducks must not move by themselves.
  for (Item* item : CellContainer().GetAllInChildren<Item>(true)) item->SetEnabled(false);
  CurrentTopPanel->SceneReloadedSetups(level);
  TapListener::Instance()->ResetCount(level);
}

// --- Changes ---

// Replaces the contents of the selected cell. If a cube replaces a cube, the cell keeps its bubble, ivy, cage
// and wall.
void LevelBuilderBeforeEdit::ChangeCellMetaDataOnNumber(CellMetaData data) {
  if (!CurrentClickedCell) return;
  LevelMetaData& record = *_currentLevelMetaData;
  CellMetaData& changed = record.CellList[record.CellIndex(CurrentClickedCell->X, CurrentClickedCell->Y)];
  if (ContainsCube(changed) && ContainsCube(data))
    changed.TiledObject->Id = data.TiledObject->Id;
  else
    changed = std::move(data);
  RefreshCurrentLevelShow();
}

bool LevelBuilderBeforeEdit::HasChosenCell() const {
  if (!CurrentClickedCell) ShowMessage("Not Choose Chell");
  return bool(CurrentClickedCell);
}

// Creates a new group of these objects, and puts a random one of them into the selected cell.
void LevelBuilderBeforeEdit::ChangeCellMetaDataAndAddNewGroup(std::vector<TiledObjectMetaData> objects) {
  if (!HasChosenCell()) return;
  std::vector<GroupMetaData>& groups = _currentLevelMetaData->GroupList;
  const int number = FindUnusedGroupNumber(groups);
  if (groups.size() >= MaxGroups || number > int(MaxGroups)) return ShowMessage("Max GroupList,Can Not Add");
  groups.push_back(
      {.Name = "group" + std::to_string(number), .Ratio = 1, .Items = std::move(objects), .UseForDrop = 1});
  ChangeCellMetaDataOnNumber(CellWith(EditorIdOfGroup(number)));
}

void LevelBuilderBeforeEdit::SetCurrentCellGroupContent(const GroupMetaData& group) {
  const GroupId id = AsGroupId(std::string_view(group.Name.value_or("")));
  if (id == GroupId::None || !HasChosenCell()) return;
  ChangeCellMetaDataOnNumber(CellWith(EditorIdOfGroup(Index(id) - Index(GroupId::Group1) + 1)));
}

// --- Files ---

std::filesystem::path LevelBuilderBeforeEdit::OutputFolder() {
  return engine::Files::Current().DataFolder() / "LevelBuilderData";
}

void LevelBuilderBeforeEdit::SaveLevelMetaData() {
  engine::Files& files = engine::Files::Current();
  const LevelMetaData& record = *_currentLevelMetaData;
  if (files.Read(_drawingPath) != _drawingText) return ShowMessage("The drawing has changed. Open it again!");
  const std::string drawing = LeadingComments(_drawingText.value_or("")) + WriteLevelDrawing(record);
  if (!files.Write(_drawingPath, drawing)) return ShowMessage("Failed");
  _drawingText = drawing;

  const std::filesystem::path binaryPath = OutputFolder() / LevelFileName(OpenedAttempt->LevelNo);
  const std::filesystem::path jsonPath = std::filesystem::path(binaryPath).replace_extension(".json");
  const bool isSaved =
      files.Write(binaryPath, wire::WriteWithLength(record)) && files.Write(jsonPath, LevelJson(record));
  ShowMessage(isSaved ? "Success" : "Failed");
}

}  // namespace game
