#include "play/tutorial_manager.h"

#include <algorithm>
#include <set>

#include "board/booster_tap_listener.h"
#include "board/cell.h"
#include "board/fall_manager.h"
#include "board/level.h"
#include "board/level_builder.h"
#include "board/tap_listener.h"
#include "data/inventory_item_type.h"
#include "engine/collider.h"
#include "engine/fields.h"
#include "engine/guard.h"
#include "engine/label.h"
#include "engine/mesh.h"
#include "engine/sprite.h"
#include "engine/template.h"
#include "engine/texts.h"
#include "engine/touch.h"
#include "items/item.h"
#include "play/booster_button.h"
#include "play/booster_manager.h"
#include "play/tessary_top_panel.h"
#include "play/tutorial_base.h"
#include "shell/camera_helper.h"
#include "shell/sorting_tools.h"
#include "shell/stay_beside.h"
#include "ui/sprite_button_listener.h"

namespace game {
using engine::Vec2;
using engine::Vec3;

namespace {

const engine::Register<TutorialManager> registered{"TutorialManager"};

constexpr float Darkness = 160 / 255.0f, DimDarkness = 0.25f, FadeSeconds = 0.3f;
// Extent of the dark overlay, and offset of its holes below the cells, because cells look slightly lower than
// they are.
constexpr float DarkEnd = 100, CellDrop = 0.015f;
constexpr float PanelScale = 0.85f, PanelPop = 0.4f;
constexpr float HeightOfHat = 0.7f;  // above the friend's centre
constexpr int ItemLift = 1020, CharacterLift = 2000;

constexpr const char* corners[] = {"TopLeft", "TopRight", "BottomLeft", "BottomRight"};

}  // namespace

TutorialManager::TutorialManager() = default;
TutorialManager::~TutorialManager() = default;

void TutorialManager::Describe(engine::Fields& fields) {
  fields("BackImage", BackImage);
  fields("BackgroundCollider", BackgroundCollider);
  fields("CellDisplayer", CellDisplayer);
  fields("DialogPanel", DialogPanel);
  fields("ButtonPanel", ButtonPanel);
  fields("RedPanel", RedPanel);
  fields("Friend", Friend);
  fields("TutorialText", TutorialText);
  fields("Arrow", Arrow);
  fields("FingerAnimationContainer", FingerAnimationContainer);
  fields.Action("ContinueClicked", [this] { ContinueClicked(); });
  fields.Action("BackgroundClicked", [this] { BackgroundClicked(); });
}

void TutorialManager::Init(LevelBuilder& levelBuilder, std::unique_ptr<TutorialBase> tutorial) {
  _levelBuilder = levelBuilder;
  _buttons = SpriteButtonListener::HoldAllButDialogs();
  _currentTutorial = std::move(tutorial);
  _currentTutorial->CurrentTutorialManager = this;
  BackgroundCollider->SetEnabled(false);
  if (auto* taps = TapListener::Instance()) taps->RegisterTutorial(this);
  if (auto* taps = BoosterTapListener::Instance()) taps->RegisterTutorial(this);
  LiftCharacter(true);
  Next(nullptr);
}

// Restores everything, whether the tutorial ended with its last step, with an error or with the attempt.
void TutorialManager::OnDestroyed() {
  ShowBoosterPanel = true;
  engine::InTurn("Tutorial", {[this] {
                                if (_currentTutorial) _currentTutorial->PutBack();
                              },
                              [this] { PutItemsBack(); }, [this] { HideGoalHighlights(); },
                              [this] { HideBoosterHighlight(); }, [this] { LiftCharacter(false); }});
}

TessaryTopPanel* TutorialManager::TopPanel() const {
  return _levelBuilder ? _levelBuilder->CurrentTopPanel.Get() : nullptr;
}

// --- Steps ---

bool TutorialManager::CanClick(const Cell* touchedCell) const {
  return _currentTutorial && _currentTutorial->IsInteractable &&
         std::ranges::find(_currentTutorial->HighlightCells, touchedCell) !=
             _currentTutorial->HighlightCells.end();
}

// If a tutorial fails, it ends and the level continues without it.
void TutorialManager::Next(Cell* clickedCell, bool forced) {
  if (_currentTutorial && !engine::Guarded("Tutorial", [&] { _currentTutorial->Next(clickedCell, forced); }))
    RemoveSelf();
}

void TutorialManager::ContinueClicked() {
  if (!_pop.Alive()) Next(nullptr);
}

void TutorialManager::BackgroundClicked() {
  const auto* taps = TapListener::Instance();
  const Cell* cell = taps ? taps->GetTouchedCell(engine::Input::Instance().Current().Position) : nullptr;
  if (!cell || !CanClick(cell)) ContinueClicked();
}

const BaseButton* TutorialManager::Dark() const { return BackgroundCollider->Host().Get<BaseButton>(); }

void TutorialManager::RemoveLater() { StartRoutine(RemoveNextFrame()); }

engine::Routine TutorialManager::RemoveNextFrame() {
  co_await engine::NextFrame();
  RemoveSelf();
}

void TutorialManager::WhenFallen(float seconds, std::function<void()> action) {
  StartRoutine(RunWhenOver(FallManager::AreThereFallingItems, seconds, std::move(action)));
}

void TutorialManager::WhenCalm(float seconds, std::function<void()> action) {
  StartRoutine(RunWhenOver(FallManager::AreThereActiveAnimations, seconds, std::move(action)));
}

engine::Routine TutorialManager::RunWhenOver(bool (*moves)(), float seconds, std::function<void()> action) {
  const int step = _currentTutorial->CurrentStep;
  co_await engine::Seconds(seconds);
  co_await engine::Until([moves] { return !moves(); });
  if (step != _currentTutorial->CurrentStep) co_return;
  if (!engine::Guarded("Tutorial", action)) RemoveSelf();
}

// --- The dark overlay ---

void TutorialManager::BackgroundFadeIn() {
  if (!BackImage->Host().ActiveSelf()) SetDarkness(0);
  BackImage->Host().SetActive(true);
  CutHoles();
  FadeDarkness(Darkness);
}

void TutorialManager::Dim() { FadeDarkness(DimDarkness); }

void TutorialManager::FadeDarkness(float alpha) {
  _fade.Kill();
  _fade = engine::Animate(
      this, [this] { return _darkness; }, [this](float value) { SetDarkness(value); }, alpha, FadeSeconds);
}

void TutorialManager::SetDarkness(float alpha) {
  _darkness = alpha;
  BackImage->Color.A = alpha;
  for (const engine::Ref<engine::Node>& hole : _holes)
    if (hole)
      for (engine::Sprite* corner : hole->GetAllBelow<engine::Sprite>(true)) corner->Color.A = alpha;
}

void TutorialManager::HideBackground() {
  _fade.Kill();
  BackImage->Host().SetActive(false);
}

void TutorialManager::EnableBackgroundButton() { BackgroundCollider->SetEnabled(true); }

// Builds the overlay as a grid over the whole screen, whose inner lines run between the cells. Leaves out
// highlighted cells.
void TutorialManager::CutHoles() {
  std::set<std::pair<int, int>> lit;
  if (!_holes.empty())
    for (const Cell* cell : _currentTutorial->HighlightCells) lit.emplace(cell->X, cell->Y);
  std::vector<engine::Mesh::Point>& points = BackImage->Points;
  std::vector<int>& triangles = BackImage->Triangles;
  points.clear();
  triangles.clear();
  constexpr int lines = MaxBoardSize + 3;
  const auto line = [](int index, float drop) {
    if (index == 0) return -DarkEnd;
    return index == lines - 1 ? DarkEnd : float(index) - 1.5f - drop;
  };
  for (int x = 0; x < lines; ++x)
    for (int y = 0; y < lines; ++y) points.push_back({{line(x, 0), line(y, CellDrop)}});
  for (int x = 0; x + 1 < lines; ++x)
    for (int y = 0; y + 1 < lines; ++y) {
      if (lit.contains({x - 1, y - 1})) continue;
      const int a = x * lines + y, b = a + lines;
      triangles.insert(triangles.end(), {a, b, a + 1, b, b + 1, a + 1});
    }
}

// Cuts the highlighted cells out of the dark overlay, and rounds the corners of these areas.
void TutorialManager::ShowHighlightCells() {
  ClearCellHighlights();
  const std::vector<Cell*>& cells = _currentTutorial->HighlightCells;
  const auto isLit = [&](int x, int y) {
    return std::ranges::any_of(cells, [&](const Cell* cell) { return cell->X == x && cell->Y == y; });
  };
  for (const Cell* cell : cells) {
    engine::Node& hole = CellDisplayer->Copy(&Host(), {float(cell->X), float(cell->Y), 0});
    _holes.emplace_back(hole);
    for (int i = 0; i < 4; ++i) {
      const int right = i % 2 ? 1 : -1, up = i < 2 ? 1 : -1;
      if (!isLit(cell->X + right, cell->Y) && !isLit(cell->X, cell->Y + up))
        hole.Find(corners[i])->SetActive(true);
    }
  }
  CutHoles();
  SetDarkness(_darkness);
}

void TutorialManager::ClearCellHighlights() {
  for (const engine::Ref<engine::Node>& hole : _holes)
    if (hole) hole->Destroy();
  _holes.clear();
  CutHoles();
}

// --- Text, finger and arrow ---

void TutorialManager::ShowDialog(const std::string& term, Vec2 place, bool showButton) {
  _currentTutorial->IsInteractable = true;
  TutorialText->SetTerm(term);
  ButtonPanel->SetActive(showButton);
  // The panel's arrows point down, so they are hidden if all cells to be tapped are above it.
  const auto isBelow = [&](const Cell* cell) { return float(cell->Y) < place.y; };
  const std::vector<Cell*>& cells = _currentTutorial->HighlightCells;
  RedPanel->SetActive(!showButton && (cells.empty() || std::ranges::any_of(cells, isBelow)));
  DialogPanel->SetActive(true);
  DialogPanel->SetPosition(place);
  DialogPanel->SetScale(PanelScale);
  // The friend looks over the panel's upper edge, but must neither cover cells to be tapped nor leave the
  // screen.
  const bool isFree = std::ranges::all_of(cells, isBelow);
  Friend->SetActive(isFree && Friend->WorldPosition().y + HeightOfHat < CameraHelper->Top.y);
  DialogPanel->SetScale(PanelScale / 2);
  _pop.Kill();
  _pop = engine::ScaleTo(*DialogPanel, PanelScale, PanelPop).SetEase(engine::Ease::OutBack);
}

void TutorialManager::HideDialog() {
  _pop.Kill();
  DialogPanel->SetActive(false);
}

void TutorialManager::ShowFinger(Vec2 cell) {
  engine::Node& finger = *FingerAnimationContainer;
  finger.SetPosition(cell);
  finger.SetActive(true);
  finger.SetScale(0.1f);
  engine::ScaleTo(finger, 1, 0.4f);
}

void TutorialManager::HideFinger() { FingerAnimationContainer->SetActive(false); }

void TutorialManager::ShowArrow(const engine::Node& beside, Vec3 distance, float degrees, float scale) {
  constexpr float swing = 0.5f, shadowDistance = 0.097f;
  const float turn = glm::radians(degrees);
  engine::Node& arrow = Arrow->Copy(&Host(), {0, 0, 0});
  _arrows.emplace_back(arrow);
  StayBeside::Put(arrow, beside, distance);
  arrow.SetScale(scale);
  arrow.SetAngle(degrees);
  engine::Node& picture = *arrow.Find("Picture");
  // The light comes from above, whichever way the arrow points.
  picture.Find("Shadow")->SetPosition(Vec2(-std::sin(turn), -std::cos(turn)) * shadowDistance);
  engine::MoveToX(picture, -swing, 0.5f)
      .SetEase(engine::Ease::InOutSine)
      .SetRepeats(-1, engine::Repeat::BackAndForth);
}

void TutorialManager::HideArrows() {
  for (const engine::Ref<engine::Node>& arrow : _arrows)
    if (arrow) arrow->Destroy();
  _arrows.clear();
}

// --- Above the overlay ---

void TutorialManager::ShowGoalHighlights() {
  if (TessaryTopPanel* panel = TopPanel()) panel->ChangeGoalLabelSorting(true);
}

void TutorialManager::HideGoalHighlights() {
  if (TessaryTopPanel* panel = TopPanel()) panel->ChangeGoalLabelSorting(false);
}

void TutorialManager::LiftItems(const std::vector<Cell*>& cells) {
  for (const Cell* cell : cells) {
    if (!cell->HasItem()) continue;
    Item& item = *cell->CurrentItem();
    const Sorting sorting = item.GetSorting();
    _lifted.emplace_back(item, sorting);
    item.ChangeSorting({engine::Layer::Dialogs, sorting.Order + ItemLift});
  }
}

void TutorialManager::PutItemsBack() {
  for (const auto& [item, sorting] : std::exchange(_lifted, {}))
    if (item && !item->ReCycled) item->ChangeSorting(sorting);
}

// The character that looks over the top panel holds the tutorial's sheet, so it is drawn above the dark
// overlay, too.
void TutorialManager::LiftCharacter(bool up) {
  const TessaryTopPanel* panel = TopPanel();
  if (!panel || std::exchange(_characterLifted, up) == up) return;
  for (const auto& part : {panel->CharacterAnimationBottom, panel->CharacterAnimationTop})
    if (part)
      SortingTools::IncreaseSortingLayer(*part, up ? engine::Layer::Dialogs : engine::Layer::UI,
                                         up ? CharacterLift : -CharacterLift);
}

void TutorialManager::ShowBoosterHighlight(InventoryItemType booster) {
  BoosterManager& boosters = *BoosterManager::Instance();
  _booster = booster;
  boosters.LiftButton(booster, true);
  boosters.ButtonOf(booster)->Free->Tag = SpriteButtonListener::SpriteButtonDialogTag;
  boosters.OnItemClicked = [self = engine::Ref(*this)](InventoryItemType) {
    if (self) self->BoosterClicked();
  };
}

// Called when the highlighted booster is clicked, just before the click selects it. All further clicks are
// ignored until HideBoosterHighlight.
void TutorialManager::BoosterClicked() {
  BoosterManager& boosters = *BoosterManager::Instance();
  boosters.ButtonOf(_booster)->Free->Tag = SpriteButtonListener::SpriteButtonTag;
  boosters.ButtonsLocked = true;
  Next(nullptr, true);
}

void TutorialManager::HideBoosterHighlight() {
  BoosterManager* boosters = BoosterManager::Instance();
  const InventoryItemType booster = std::exchange(_booster, InventoryItemType::None);
  if (!boosters || booster == InventoryItemType::None) return;
  boosters->OnItemClicked = nullptr;
  boosters->ButtonsLocked = false;
  boosters->LiftButton(booster, false);
  boosters->ButtonOf(booster)->Free->Tag = SpriteButtonListener::SpriteButtonTag;
}

}  // namespace game
