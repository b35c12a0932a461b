#include "map/container_manager.h"

#include <algorithm>

#include "analytics/statistics_manager.h"
#include "data/level_helper.h"
#include "data/preference_keys.h"
#include "engine/collider.h"
#include "engine/fields.h"
#include "engine/preferences.h"
#include "engine/sprite.h"
#include "shell/camera_helper.h"
#include "shell/sorting_tools.h"

namespace game {
namespace {

const engine::Register<ContainerManager> registered{"ContainerManager"};

constexpr int FirstSlideNo = -2, LastSlideNo = 2;
constexpr float PageGap = 0.23f;           // between two pages
constexpr float ShadowOffset = 0.175f;     // from the edge of a page
constexpr float HighlightMargin = 0.037f;  // extra width that covers the gaps beside the button
constexpr float ButtonSlideSeconds = 0.3f;
constexpr int FocusOrderOffset = 300;  // draws the button above the blocker
constexpr int SlotCount = 6;           // in the navigation bar; the current page's button takes up two

void ReportShopOpened() {
  const int nextLevel = LevelHelper::Instance()->GetHighestLevelUserWon() + 1;
  const int daysPlayed = engine::Preferences::Current().GetInt(PreferenceKeys::OPEN_GAME_DAYS);
  StatisticsManager::Notify(&IEventStatistics::OnOpenShop, "OpenShop", std::to_string(nextLevel),
                            std::to_string(daysPlayed));
}

}  // namespace

void ContainerManager::Tab::Describe(engine::Fields& fields) {
  fields("Button", Button);
  fields("Active", Active);
  fields("Passive", Passive);
  fields("ActiveIcon", ActiveIcon);
  fields("Seperator", Seperator);
}

void ContainerManager::Describe(engine::Fields& fields) {
  fields("PageTransitionDuration", PageTransitionDuration);
  fields("MenuTransitionDuration", MenuTransitionDuration);
  fields("Container", Container);
  fields("BottomPanel", BottomPanel);
  fields("BottomPanelBlocker", BottomPanelBlocker);
  fields("Highlight", Highlight);
  fields("Pages", Pages);
  fields("Tabs", Tabs);
  fields("ShadowsRight", ShadowsRight);
  fields("ShadowsLeft", ShadowsLeft);
  fields.Action("ShowShop", [this] { ShowPage(MapPage::Shop); });
  fields.Action("ShowLives", [this] { ShowPage(MapPage::Lives); });
  fields.Action("ShowMap", [this] { ShowPage(MapPage::Map); });
  fields.Action("ShowSocial", [this] { ShowPage(MapPage::Social); });
  fields.Action("ShowLeaderboard", [this] { ShowPage(MapPage::Leaderboard); });
}

void ContainerManager::OnStart() {
  FitToScreen();
  MoveToCurrentTarget();
}

MapPage ContainerManager::AsMapPage(int slide) {
  return slide < FirstSlideNo || slide > LastSlideNo ? MapPage::Map : MapPage(slide - FirstSlideNo);
}

// --- Layout ---

float ContainerManager::PageDistance() const { return CameraHelper->Width + PageGap; }

void ContainerManager::FitToScreen() {
  const bool wasSliding = _slideTween.IsAlive();
  KillTweens();
  PlacePages();
  Highlight->Get<engine::Sprite>()->Size.x = 2 * SlotWidth() + HighlightMargin;
  SlideToCurrentPage(wasSliding);  // an interrupted slide hasn't raised PageOpened yet
}

void ContainerManager::PlacePages() {
  const float distance = PageDistance(), firstShadow = CameraHelper->Width / 2 + ShadowOffset;
  Container->SetPosition({-distance * float(_currentSlideNo), 0, 0});
  for (int i = 0; i < int(Pages.size()); ++i)
    Pages[i]->SetPosition({distance * float(i + FirstSlideNo), 0, 0});
  for (int i = 0; i < int(ShadowsRight.size()); ++i)
    ShadowsRight[i]->SetPosition({firstShadow + distance * float(i), 0, 0});
  for (int i = 0; i < int(ShadowsLeft.size()); ++i)
    ShadowsLeft[i]->SetPosition({-firstShadow - distance * float(i), 0, 0});
}

// --- Sliding ---

void ContainerManager::KillTweens() {
  _slideTween.Kill();
  engine::KillTweens(*Container);
}

void ContainerManager::SlideToPosition(int position) {
  _currentSlideNo = std::clamp(position, FirstSlideNo, LastSlideNo);
  if (GetActivePage() == MapPage::Shop) ReportShopOpened();
  MoveToCurrentTarget();
}

void ContainerManager::ShowPage(MapPage page) { SlideToPosition(int(page) + FirstSlideNo); }

void ContainerManager::SlideToNext(float movement) {
  const int neighbour = movement > 0 ? _currentSlideNo - 1 : _currentSlideNo + 1;
  _currentSlideNo = std::clamp(neighbour, FirstSlideNo, LastSlideNo);
  MoveToCurrentTarget();
}

void ContainerManager::SlideToNearest() {
  const float x = Container->Position().x, width = CameraHelper->Width;
  const int pagesFromMap = int((width / 2 + std::abs(x)) / width);
  _currentSlideNo = std::clamp(x > 0 ? -pagesFromMap : pagesFromMap, FirstSlideNo, LastSlideNo);
  MoveToCurrentTarget();
}

void ContainerManager::MoveToCurrentTarget() {
  PageWillBeActive(GetActivePage());
  SlideToCurrentPage(true);
  UpdateTabs();
}

void ContainerManager::SlideToCurrentPage(bool shouldRaisePageOpened) {
  KillTweens();
  engine::Sequence slide(*this);
  slide.Append(engine::MoveToX(*Container, -PageDistance() * float(_currentSlideNo), PageTransitionDuration)
                   .SetEase(engine::Ease::OutExpo));
  MoveButtons(slide);
  if (shouldRaisePageOpened) slide.OnComplete([this, page = GetActivePage()] { PageOpened(page); });
  _slideTween = slide;
}

void ContainerManager::FocusSocial(bool focus) {
  if (BottomPanelBlocker->Active() == focus) return;
  BottomPanelBlocker->SetActive(focus);
  engine::Node& button = *Tabs[size_t(MapPage::Social)].Button;
  SortingTools::IncreaseSortingLayer(button, button.Layer, focus ? FocusOrderOffset : -FocusOrderOffset);
}

float ContainerManager::SlotWidth() const { return CameraHelper->Width / BottomPanel->Scale().x / SlotCount; }

// Adds to `slide` how the buttons of the navigation bar move to their new slots, from left to right. The
// highlight moves to the button of the current page.
void ContainerManager::MoveButtons(engine::Sequence& slide) {
  const float slotWidth = SlotWidth();
  float edge = -slotWidth * SlotCount / 2;  // between two buttons; starts at the left end of the bar
  for (int i = 0; i < int(Tabs.size()); ++i) {
    const bool isSelected = i == int(GetActivePage());
    const float width = isSelected ? 2 * slotWidth : slotWidth, middle = edge + width / 2;
    edge += width;
    Tabs[i].Button->Get<engine::BoxCollider>()->Size.x = width;
    slide.Join(engine::MoveToX(*Tabs[i].Button, middle, ButtonSlideSeconds));
    if (Tabs[i].Seperator) slide.Join(engine::MoveToX(*Tabs[i].Seperator, edge, ButtonSlideSeconds));
    if (!isSelected) continue;
    engine::KillTweens(*Highlight);
    slide.Join(engine::MoveToX(*Highlight, middle, PageTransitionDuration).SetEase(engine::Ease::OutExpo));
  }
}

void ContainerManager::UpdateTabs() {
  for (int i = 0; i < int(Tabs.size()); ++i) {
    const bool isSelected = i == int(GetActivePage());
    Tabs[i].Active->SetActive(isSelected);
    Tabs[i].Passive->SetActive(!isSelected);
  }
  if (_oldSlideNo == _currentSlideNo) return;
  _oldSlideNo = _currentSlideNo;
  engine::Node& icon = *Tabs[size_t(GetActivePage())].ActiveIcon;
  engine::KillTweens(icon);
  icon.SetScale(1);
  engine::PunchScale(icon, {0.5f, 0.5f, 0.5f}, MenuTransitionDuration, 3);
}

}  // namespace game
