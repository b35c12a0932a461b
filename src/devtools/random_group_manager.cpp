#include "devtools/random_group_manager.h"

#include "board/cell.h"
#include "board/tap_listener.h"
#include "devtools/edit_ui_manager.h"
#include "engine/fields.h"
#include "engine/sprite.h"
#include "engine/template.h"
#include "ui/toast_manager.h"

namespace game {
namespace {

const engine::Register<RandomGroupManager> registered{"RandomGroupManager"};
const engine::Register<RandomGroupChooseClick> registeredObject{"RandomGroupChooseClick"};
const engine::Register<GroupShow> registeredGroup{"GroupShow"};

constexpr float SlotWidth = 0.7f;  // width of an object in the row of groups
constexpr float GroupGap = 0.5f;   // between two groups, in slots

LevelBuilderBeforeEdit& Board() { return EditUIManager::Instance()->Board(); }

// Returns the picture that the object panels use for this object.
engine::Picture PictureOf(TiledEditorId id) {
  const engine::Node* object = EditUIManager::Instance()->Host().FindDescendant(Name(id));
  const engine::Node* picture = object ? object->Find("Picture") : nullptr;
  return picture ? picture->Get<engine::Sprite>()->Picture : engine::Picture();
}

}  // namespace

void RandomGroupManager::Describe(engine::Fields& fields) {
  fields("chooseGroupList", chooseGroupList);
  fields("addGroupContent", addGroupContent);
  fields("currentScroll", currentScroll);
  fields.Action("OnAddClick", [this] { OnAddClick(); });
  fields.Action("OnEnterClick", [this] { OnEnterClick(); });
  fields.Action("OnCloseClick", [this] { SetRandomScrollActive(false); });
}

void RandomGroupManager::SetRandomScrollActive(bool active) {
  Host().SetActive(active);
  _newGroup.clear();
  _tapBlocker = active ? TapListener::Instance()->IncreaseBlockRequests() : engine::Hold();
  if (active) OnHavedClick();
}

void RandomGroupManager::ChooseCurrentOperation(const engine::Node& operation) {
  for (engine::Node* panel : {&*chooseGroupList, &*addGroupContent}) panel->SetActive(panel == &operation);
}

void RandomGroupManager::OnAddClick() { ChooseCurrentOperation(*addGroupContent); }

// Shows the groups that the level already has.
void RandomGroupManager::OnHavedClick() {
  ChooseCurrentOperation(*chooseGroupList);
  const std::vector<GroupMetaData>& groups = Board().GetCurrentLevelGroupList();
  if (groups.empty()) ToastManager::ShowErrorMessage("Dot Have GroupList,Add It");
  engine::Node& content = *currentScroll->Content;
  content.ForEachChild([](engine::Node& group) { group.SetActive(false); });
  float slot = 0;  // first slot of the next group
  for (const GroupMetaData& group : groups) {
    engine::Node* row = content.Find(group.Name.value_or("?"));
    if (!row) continue;
    row->SetPosition(engine::Vec2((slot + 0.5f) * SlotWidth, 0));
    row->SetActive(true);
    const int usedSlots = row->Get<GroupShow>()->Show(group);
    slot += float(usedSlots) + GroupGap;
  }
  currentScroll->SetContentSize(slot * SlotWidth, 0);
}

void RandomGroupManager::ToggleObject(TiledEditorId id) {
  if (!_newGroup.erase(id)) _newGroup.insert(id);
}

// Creates a group of the chosen objects, and closes the panel.
void RandomGroupManager::OnEnterClick() {
  std::vector<TiledObjectMetaData> objects;
  for (const TiledEditorId id : _newGroup) objects.push_back({.Id = Index(id)});
  if (objects.empty())
    ToastManager::ShowErrorMessage("Not Random Item Chooesd");
  else
    Board().ChangeCellMetaDataAndAddNewGroup(std::move(objects));
  SetRandomScrollActive(false);
}

void RandomGroupChooseClick::Describe(engine::Fields& fields) {
  fields("choosed", choosed);
  fields.Action("OnClick", [this] { RandomGroupManager::Instance()->ToggleObject(Id()); });
}

TiledEditorId RandomGroupChooseClick::Id() const {
  TiledEditorId id = TiledEditorId::None;
  engine::ReadField(engine::Value(Host().Name), id);
  return id;
}

void RandomGroupChooseClick::OnFrame() {
  choosed->SetActive(RandomGroupManager::Instance()->IsInNewGroup(Id()));
}

void GroupShow::Describe(engine::Fields& fields) {
  fields("Choose", Choose);
  fields("item", item);
  fields.Action("OnChooseClick", [this] { OnChooseClick(); });
}

// Returns the number of slots that the group takes.
int GroupShow::Show(const GroupMetaData& group) {
  _group = group;
  for (const auto& old : _items) old->Destroy();
  _items.clear();
  int slot = 0;
  for (const TiledObjectMetaData& object : group.Items) {
    engine::Node& node = item->Instantiate(&Host(), {float(slot), 0, 0});
    _items.emplace_back(node);
    node.Find("Picture")->Get<engine::Sprite>()->Picture = PictureOf(TiledEditorId(object.Id));
    ++slot;
  }
  Choose->SetPosition(engine::Vec2(float(slot), 0));  // this button takes the last slot
  return slot + 1;
}

void GroupShow::OnChooseClick() {
  Board().SetCurrentCellGroupContent(_group);
  RandomGroupManager::Instance()->SetRandomScrollActive(false);
}

}  // namespace game
