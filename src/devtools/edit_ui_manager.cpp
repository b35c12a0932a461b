#include "devtools/edit_ui_manager.h"

#include "board/cell.h"
#include "devtools/random_group_manager.h"
#include "engine/fields.h"
#include "engine/format.h"
#include "engine/label.h"
#include "engine/make_enum_names.h"
#include "ui/event_based_sprite_button.h"
#include "ui/tessary_scene_manager.h"
#include "ui/vertical_scroll_controller.h"

namespace game {
namespace {

const engine::Register<EditUIManager> registered{"EditUIManager"};
const engine::Register<ScrollBase> registeredPanel{"ScrollBase"};
const engine::Register<SoliderClick> registeredCubes{"SoliderClick"};
const engine::Register<BasicPropClick> registeredObjects{"BasicPropClick"};
const engine::Register<SetNullClick> registeredNone{"SetNullClick"};
const engine::Register<ShowChoosedCell> registeredChosen{"ShowChoosedCell"};

constexpr float ObjectListHeight = 9.75f;

void PlaceObject(TiledEditorId id) {
  EditUIManager::Instance()->Board().ChangeCellMetaDataOnNumber(CellWith(id));
}

}  // namespace

engine::ValueNames EnumNames(ScrollType) { return engine::Names<ScrollType, 3>(); }

void ScrollBase::Describe(engine::Fields& fields) { fields("type", type); }

void EditUIManager::Describe(engine::Fields& fields) {
  fields("levelbuild", levelbuild);
  for (const ScrollType type :
       {ScrollType::OperationChoose, ScrollType::SolidColorChoose, ScrollType::BasicPropChoose})
    fields.Action(engine::Format("OnHaveScrollButtonClick({0})", EnumNames(type)[size_t(type)]),
                  [this, type] { OnHaveScrollButtonClick(type); });
  fields.Action("OnExitClick", [this] { OnExitClick(); });
  fields.Action("OnRefreshClick", [this] { Board().RefreshCurrentLevelShow(); });
  fields.Action("OnSaveClick", [this] { Board().SaveLevelMetaData(); });
}

// Shows this panel instead of the others.
void EditUIManager::OnHaveScrollButtonClick(ScrollType type) {
  for (ScrollBase* panel : Host().GetAllInChildren<ScrollBase>(true))
    panel->Host().SetActive(panel->type == type);
}

void EditUIManager::OnExitClick() { TessarySceneManager::Load(Scenes::LevelLoader); }

void SoliderClick::Describe(engine::Fields& fields) {
  for (int color = 1; color <= 6; ++color)
    fields.Action(engine::Format("OnSoliderClicked({0})", color),
                  [color] { PlaceObject(TiledEditorId(color)); });
  fields.Action("OnRandomSoliderClicked",
                [] { RandomGroupManager::Instance()->SetRandomScrollActive(true); });
}

void BasicPropClick::OnStart() {
  for (auto* button : Host().GetAllInChildren<EventBasedSpriteButton>(true)) {
    TiledEditorId id;
    const bool isObject = engine::ReadField(engine::Value(button->Host().Name), id);
    if (isObject) button->OnClick = engine::Action([id] { PlaceObject(id); });
  }
  Host().Get<VerticalScrollController>()->SetContentSize(ObjectListHeight, true);
}

void SetNullClick::Describe(engine::Fields& fields) {
  fields.Action("OnSetCurrentCellNullClick", [] { PlaceObject(TiledEditorId::None); });
}

void ShowChoosedCell::Describe(engine::Fields& fields) {
  fields("levelBulid", levelBulid);
  fields("text", text);
}

void ShowChoosedCell::OnFrame() {
  const Cell* cell = levelBulid->CurrentClickedCell.Get();
  text->SetText(cell ? engine::Format("Cell:X{0},Y{1}", cell->X, cell->Y) : "Tap a cell");
}

}  // namespace game
