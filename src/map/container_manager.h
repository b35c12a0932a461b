// The five pages of the map, side by side, and the bar of buttons below them.
#pragma once

#include <vector>

#include "engine/component.h"
#include "engine/node.h"
#include "engine/object.h"
#include "engine/signal.h"
#include "engine/tween.h"
#include "map/map_page.h"

namespace game {

// Slides the strip that holds the pages. A slide number tells which one is seen: -2 is the shop, -1 the
// lives, 0 the map, 1 the team, 2 the leaderboard.
class ContainerManager : public engine::Component {
 public:
  void Describe(engine::Fields& fields) override;
  void OnStart() override;
  // Puts the pages side by side again, when the screen has got another size.
  void FitToScreen();

  // Slides to a page; numbers beyond the last one mean the last one.
  void SlideToPosition(int position);
  void ShowPage(MapPage page);
  // One page to the left when `next` is above 0, else one to the right.
  void SlideToNext(float next);
  // To the page that most of is seen.
  void SlideToNearest();
  // Leaves the strip where it is.
  void KillTweens();

  // While the player is held on the team page, only its button is bright, and none of them answers.
  void FocusSocial(bool focus);

  int CurrentSlideNo() const { return _currentSlideNo; }
  MapPage GetActivePage() const { return AsMapPage(_currentSlideNo); }
  static MapPage AsMapPage(int slide);
  // The bar has six places: the chosen button takes two of them, every other one.
  float PlaceWidth() const;

  // A page is about to come into sight, and stands still.
  engine::Signal<MapPage> PageWillBeActive, PageOpened;

  // How long the strip slides, and how long the picture of the chosen page swings.
  float PageTransitionDuration = 0.45f, MenuTransitionDuration = 0.4f;
  engine::Link<engine::Node> Container;  // the strip
  engine::Link<engine::Node> BottomPanel;
  engine::Link<engine::Node> BottomPanelBlocker;
  engine::Link<engine::Node> Highlight;  // lies under the button of the chosen page

  // The button of a page, which has two looks, and the line at its right end.
  struct Tab {
    engine::Link<engine::Node> Button, Active, Passive, ActiveIcon, Seperator;
    void Describe(engine::Fields& fields);
  };
  // Both in the order of MapPage.
  std::vector<engine::Link<engine::Node>> Pages;
  std::vector<Tab> Tabs;
  // At the gaps between the pages, from the middle outwards.
  std::vector<engine::Link<engine::Node>> ShadowsRight, ShadowsLeft;

 private:
  void MoveToCurrentTarget();
  void Slide(bool opensPage);
  void MoveButtons(engine::Sequence& slide);
  void ShowLooks();
  float PageDistance() const;

  int _currentSlideNo = 0;
  int _oldSlideNo = -1;
  engine::Tween _slideTween;
};

}  // namespace game
