#include "play/tutorial_manager.h"

#include <algorithm>
#include <set>

#include "board/booster_tap_listener.h"
#include "board/cell.h"
#include "board/fall_manager.h"
#include "board/level.h"
#include "board/level_builder.h"
#include "board/tap_listener.h"
#include "board/tessary_grid.h"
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

constexpr float OverlayAlpha = 160 / 255.0f, LightOverlayAlpha = 0.25f, FadeSeconds = 0.3f;
// The dark overlay extends this far in each direction. Its holes are moved down by HoleOffsetY to match the
// pictures of the cells.
constexpr float OverlayExtent = 100, HoleOffsetY = 0.015f;
constexpr int OverlayLines = MaxBoardSize + 3;
constexpr float PanelScale = 0.85f, PopSeconds = 0.4f;
constexpr float HatHeight = 0.7f;  // above the centre of `Friend`
constexpr int ItemOrderOffset = 1020, CharacterOrderOffset = 2000;

// The parts of CellDisplayer that round the corners of a highlighted area.
constexpr struct {
  const char* Name;
  int Right, Up;  // direction of the corner: 1, or -1 for the opposite direction
} corners[] = {{"TopLeft", -1, 1}, {"TopRight", 1, 1}, {"BottomLeft", -1, -1}, {"BottomRight", 1, -1}};

// Returns the position of one of the lines that divide the dark overlay. The first and the last line are
// outside the screen, the others between the cells: line 1 is half a cell before the middle of cell 0.
float OverlayLine(int index) {
  if (index == 0) return -OverlayExtent;
  return index == OverlayLines - 1 ? OverlayExtent : float(index) - 1.5f;
}

// Also changes the rounded corners of the holes.
void SetOverlayAlpha(engine::Mesh& overlay, float alpha) {
  overlay.Color.A = alpha;
  for (engine::Sprite* corner : overlay.Host().GetAllInChildren<engine::Sprite>(true))
    corner->Color.A = alpha;
}

engine::Tween FadeOverlay(engine::Mesh& overlay, float alpha) {
  engine::KillTweens(overlay);
  return engine::Animate(
      &overlay, [&overlay] { return overlay.Color.A; },
      [&overlay](float value) { SetOverlayAlpha(overlay, value); }, alpha, FadeSeconds);
}

}  // namespace

TutorialManager::TutorialManager() = default;
TutorialManager::~TutorialManager() = default;

void TutorialManager::Describe(engine::Fields& fields) {
  fields("Overlay", Overlay);
  fields("BackgroundCollider", BackgroundCollider);
  fields("TextCollider", TextCollider);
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
  _buttonBlocker = SpriteButtonListener::BlockAllButDialogs();
  _currentTutorial = std::move(tutorial);
  _currentTutorial->CurrentTutorialManager = this;
  BackgroundCollider->SetEnabled(false);
  CreateOverlay();
  if (auto* taps = TapListener::Instance()) taps->RegisterTutorial(this);
  if (auto* taps = BoosterTapListener::Instance()) taps->RegisterTutorial(this);
  SetCharacterInFront(true);
  Next(nullptr);  // starts the first step
}

// Undoes all changes that the tutorial has made, even if an error or the end of the attempt interrupted it.
void TutorialManager::OnDestroyed() {
  ShowBoosterPanel = true;
  engine::RunAllGuarded("Tutorial",
                        {[this] {
                           if (_currentTutorial) _currentTutorial->CleanUp();
                         },
                         [this] { RestoreItemOrder(); }, [this] { HideGoalHighlights(); },
                         [this] { HideBoosterHighlight(); }, [this] { SetCharacterInFront(false); }});
}

TessaryTopPanel* TutorialManager::TopPanel() const {
  return _levelBuilder ? _levelBuilder->CurrentTopPanel.Get() : nullptr;
}

// --- Steps ---

// A text with a button closes at the first tap, so taps don't count while it is appearing. Otherwise, players
// who tap twice to skip the banner with the goals would miss the text.
bool TutorialManager::CanClick(const Cell* touchedCell) const {
  const bool isTextAppearing = ButtonPanel->ActiveSelf() && _pop.IsAlive();
  return _currentTutorial && _currentTutorial->IsInteractable && !isTextAppearing &&
         std::ranges::find(_currentTutorial->HighlightCells, touchedCell) !=
             _currentTutorial->HighlightCells.end();
}

// Moves on to the next step. If the tutorial throws an exception, it ends, and the level continues without
// it.
void TutorialManager::Next(Cell* clickedCell, bool forced) {
  if (_currentTutorial &&
      !engine::RunGuarded("Tutorial", [&] { _currentTutorial->Next(clickedCell, forced); }))
    RemoveSelf();
}

void TutorialManager::ContinueClicked() {
  if (!_pop.IsAlive()) Next(nullptr);
}

void TutorialManager::BackgroundClicked() {
  const auto* taps = TapListener::Instance();
  const Cell* cell = taps ? taps->GetTouchedCell(engine::Input::Instance().Current().Position) : nullptr;
  if (!cell || !CanClick(cell)) ContinueClicked();
}

const BaseButton* TutorialManager::GetBackgroundButton() const {
  return BackgroundCollider->Host().Get<BaseButton>();
}

void TutorialManager::RemoveLater() {
  // Highlighted goals and boosters are about to return to their panels. The overlay must not cover them
  // there.
  BackImage->Host().Layer = engine::Layer::UI;
  BackImage->Host().Order = -1;
  ClearCellHighlights();
  StartRoutine(RemoveNextFrame());
}

engine::Routine TutorialManager::RemoveNextFrame() {
  co_await engine::NextFrame();
  RemoveSelf();
}

void TutorialManager::RunWhenLanded(float minSeconds, std::function<void()> action) {
  StartRoutine(RunLater(FallManager::AreThereFallingItems, minSeconds, std::move(action)));
}

void TutorialManager::RunWhenSettled(float minSeconds, std::function<void()> action) {
  StartRoutine(RunLater(FallManager::AreThereActiveAnimations, minSeconds, std::move(action)));
}

engine::Routine TutorialManager::RunLater(bool (*isMoving)(), float minSeconds,
                                          std::function<void()> action) {
  const int step = _currentTutorial->CurrentStep;
  co_await engine::Seconds(minSeconds);
  co_await engine::Until([isMoving] { return !isMoving(); });
  if (step != _currentTutorial->CurrentStep) co_return;
  if (!engine::RunGuarded("Tutorial", action)) RemoveSelf();
}

// --- The dark overlay ---

void TutorialManager::CreateOverlay() {
  BackImage = *Overlay->Instantiate(&Host(), {0, 0, 0}).Get<engine::Mesh>();
  RebuildOverlay({});
}

void TutorialManager::BackgroundFadeIn() { FadeOverlay(*BackImage, OverlayAlpha); }

void TutorialManager::LightenBackground() { FadeOverlay(*BackImage, LightOverlayAlpha); }

// Gives the next step a new overlay while the old one fades out. Otherwise, the pieces that the player has
// just tapped would suddenly get dark, or the whole screen bright.
void TutorialManager::ClearCellHighlights() {
  // Pieces in front of the overlay are about to return to their usual layer. The overlay must not cover them
  // there.
  std::vector<Cell*> lit = _currentTutorial->HighlightCells;
  for (Cell* cell : LevelBuilder::ActiveLevel()->CurrentGrid->WalkOnExistings())
    if (cell->HasItem() && cell->CurrentItem()->GetSorting().LayerId == engine::Layer::Dialogs)
      lit.push_back(cell);
  RebuildOverlay(lit);
  engine::Node& old = BackImage->Host();
  old.SetParent(Host().Parent());  // because the tutorial may end now
  FadeOverlay(*BackImage, 0).OnComplete([&old] { old.Destroy(); });
  CreateOverlay();
}

void TutorialManager::EnableBackgroundButton() { BackgroundCollider->SetEnabled(true); }

// Builds the mesh of the dark overlay: a rectangle for each cell that isn't lit, and larger ones that cover
// the rest of the screen.
void TutorialManager::RebuildOverlay(const std::vector<Cell*>& litCells) {
  std::set<std::pair<int, int>> lit;
  for (const Cell* cell : litCells) lit.emplace(cell->X, cell->Y);
  std::vector<engine::Mesh::Point>& points = BackImage->Points;
  std::vector<int>& triangles = BackImage->Triangles;
  points.clear();
  triangles.clear();
  for (int x = 0; x < OverlayLines; ++x)
    for (int y = 0; y < OverlayLines; ++y) points.push_back({{OverlayLine(x), OverlayLine(y) - HoleOffsetY}});
  for (int x = 0; x + 1 < OverlayLines; ++x)
    for (int y = 0; y + 1 < OverlayLines; ++y) {
      if (lit.contains({x - 1, y - 1})) continue;  // cell 0 is between lines 1 and 2
      const int lowerLeft = x * OverlayLines + y, lowerRight = lowerLeft + OverlayLines;
      const int upperLeft = lowerLeft + 1, upperRight = lowerRight + 1;
      triangles.insert(triangles.end(),
                       {lowerLeft, lowerRight, upperLeft, lowerRight, upperRight, upperLeft});
    }
}

// Cuts the highlighted cells out of the dark overlay, and rounds the corners of these areas.
void TutorialManager::ShowHighlightCells() {
  const std::vector<Cell*>& cells = _currentTutorial->HighlightCells;
  const auto isLit = [&](int x, int y) {
    return std::ranges::any_of(cells, [&](const Cell* cell) { return cell->X == x && cell->Y == y; });
  };
  for (const Cell* cell : cells) {
    engine::Node& hole = CellDisplayer->Instantiate(&BackImage->Host(), {float(cell->X), float(cell->Y), 0});
    for (const auto& corner : corners) {
      const bool isOuterCorner =
          !isLit(cell->X + corner.Right, cell->Y) && !isLit(cell->X, cell->Y + corner.Up);
      if (isOuterCorner) hole.Find(corner.Name)->SetActive(true);
    }
  }
  RebuildOverlay(cells);
  SetOverlayAlpha(*BackImage, BackImage->Color.A);
}

// --- Text, finger and arrow ---

void TutorialManager::ShowDialog(const std::string& term, Vec2 position, bool showButton) {
  _currentTutorial->IsInteractable = true;
  TutorialText->SetTerm(term);
  ButtonPanel->SetActive(showButton);
  TextCollider->SetEnabled(showButton);  // a tap on the text has the same effect as the button
  const std::vector<Cell*>& cells = _currentTutorial->HighlightCells;
  const auto isBelowText = [&](const Cell* cell) { return float(cell->Y) < position.y; };
  const bool isAnyBelow = cells.empty() || std::ranges::any_of(cells, isBelowText);
  RedPanel->SetActive(!showButton && isAnyBelow);  // its arrows point down at the cells to be tapped
  DialogPanel->SetActive(true);
  DialogPanel->SetPosition(position);
  const bool hasRoomAbove = std::ranges::all_of(cells, isBelowText);
  ShowFriend(hasRoomAbove);
  DialogPanel->SetScale(PanelScale / 2);
  _pop.Kill();
  _pop = engine::ScaleTo(*DialogPanel, PanelScale, PopSeconds).SetEase(engine::Ease::OutBack);
}

// Shows the character that looks over the upper edge of the panel, unless it would leave the screen.
// `hasRoom`: whether there are no cells to be tapped above the panel, which the character would cover.
void TutorialManager::ShowFriend(bool hasRoom) {
  DialogPanel->SetScale(PanelScale);  // the final size, for which the room is measured
  const bool fitsOnScreen = Friend->WorldPosition().y + HatHeight < CameraHelper->Top.y;
  Friend->SetActive(hasRoom && fitsOnScreen);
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

void TutorialManager::ShowArrow(const engine::Node& target, Vec3 offset, float degrees, float scale) {
  constexpr float swing = 0.5f, shadowDistance = 0.097f;
  const float turn = glm::radians(degrees);
  engine::Node& arrow = Arrow->Instantiate(&Host(), {0, 0, 0});
  _arrows.emplace_back(arrow);
  StayBeside::Put(arrow, target, offset);
  arrow.SetScale(scale);
  arrow.SetAngle(degrees);
  engine::Node& picture = *arrow.Find("Picture");
  // Keeps the shadow below the arrow, whichever way the arrow points.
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

// --- Highlighted goals, pieces and boosters ---

void TutorialManager::ShowGoalHighlights() {
  if (TessaryTopPanel* panel = TopPanel()) panel->ChangeGoalLabelSorting(true);
}

void TutorialManager::HideGoalHighlights() {
  if (TessaryTopPanel* panel = TopPanel()) panel->ChangeGoalLabelSorting(false);
}

void TutorialManager::BringItemsToFront(const std::vector<Cell*>& cells) {
  for (const Cell* cell : cells) {
    if (!cell->HasItem()) continue;
    Item& item = *cell->CurrentItem();
    _itemsInFront.emplace_back(item);
    item.ChangeSorting({engine::Layer::Dialogs, item.GetSorting().Order + ItemOrderOffset});
  }
}

void TutorialManager::RestoreItemOrder() {
  for (const engine::Ref<Item>& item : _itemsInFront)
    if (item && !item->ReCycled) item->OnCellChanged();
  _itemsInFront.clear();
}

// Draws the character on the top panel above the dark overlay, or restores its drawing order.
void TutorialManager::SetCharacterInFront(bool inFront) {
  const TessaryTopPanel* panel = TopPanel();
  if (!panel || _isCharacterInFront == inFront) return;
  _isCharacterInFront = inFront;
  const engine::Layer layer = inFront ? engine::Layer::Dialogs : engine::Layer::UI;
  const int orderOffset = inFront ? CharacterOrderOffset : -CharacterOrderOffset;
  for (const auto& part : {panel->CharacterAnimationBottom, panel->CharacterAnimationTop})
    if (part) SortingTools::IncreaseSortingLayer(*part, layer, orderOffset);
}

void TutorialManager::ShowBoosterHighlight(InventoryItemType booster) {
  BoosterManager& boosters = *BoosterManager::Instance();
  _booster = booster;
  boosters.SetButtonInFront(booster, true);
  // During a tutorial, only buttons with this tag can be clicked.
  boosters.FindButton(booster)->Free->Tag = SpriteButtonListener::SpriteButtonDialogTag;
  boosters.OnItemClicked = [self = engine::Ref(*this)](InventoryItemType) {
    if (self) self->BoosterClicked();
  };
}

// Called when the highlighted booster is clicked, just before the click selects it. All further clicks are
// ignored until HideBoosterHighlight is called.
void TutorialManager::BoosterClicked() {
  BoosterManager& boosters = *BoosterManager::Instance();
  boosters.FindButton(_booster)->Free->Tag = SpriteButtonListener::SpriteButtonTag;
  boosters.ButtonsLocked = true;
  Next(nullptr, true);
}

void TutorialManager::HideBoosterHighlight() {
  BoosterManager* boosters = BoosterManager::Instance();
  if (!boosters || _booster == InventoryItemType::None) return;
  boosters->OnItemClicked = nullptr;
  boosters->ButtonsLocked = false;
  boosters->SetButtonInFront(_booster, false);
  boosters->FindButton(_booster)->Free->Tag = SpriteButtonListener::SpriteButtonTag;
  _booster = InventoryItemType::None;
}

}  // namespace game
