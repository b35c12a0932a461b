// The five pages of the map, side by side, and the navigation bar below them.
#pragma once

#include <vector>

#include "engine/component.h"
#include "engine/node.h"
#include "engine/object.h"
#include "engine/signal.h"
#include "engine/tween.h"
#include "map/map_page.h"

namespace game {

// Slides the strip that holds the pages. The slide number of a page is its distance from the map: -2 is the
// shop, 2 the leaderboard.
class ContainerManager : public engine::Component {
 public:
  void Describe(engine::Fields& fields) override;
  void OnStart() override;
  // Rearranges the pages after a change of the screen size.
  void FitToScreen();

  // Slides to a page.
  void ShowPage(MapPage page);
  // Slides to the page with this slide number. A number out of range means the first or the last page.
  void SlideToPosition(int position);
  // Slides to a neighbouring page: to the left one if the finger has moved to the right (`movement` > 0),
  // otherwise to the right one.
  void SlideToNext(float movement);
  // Slides to the page that is most visible.
  void SlideToNearest();
  // Stops the sliding strip where it is.
  void KillTweens();

  // Disables all buttons of the navigation bar. Also dims them, except the button of the team page. If
  // `focus` is false, undoes this.
  void FocusSocial(bool focus);

  int CurrentSlideNo() const { return _currentSlideNo; }
  MapPage GetActivePage() const { return AsMapPage(_currentSlideNo); }
  static MapPage AsMapPage(int slide);
  // Returns the width of a slot in the navigation bar. The bar has six slots for five buttons, because the
  // button of the current page takes up two.
  float SlotWidth() const;

  // PageWillBeActive is raised when the strip starts to slide to a page, PageOpened on arrival.
  engine::Signal<MapPage> PageWillBeActive, PageOpened;

  // Duration of the strip's slide, and of the bounce of the new page's icon, in seconds.
  float PageTransitionDuration = 0.45f, MenuTransitionDuration = 0.4f;
  engine::Link<engine::Node> Container;  // the strip
  engine::Link<engine::Node> BottomPanel;
  engine::Link<engine::Node> BottomPanelBlocker;
  engine::Link<engine::Node> Highlight;  // behind the button of the current page

  // The button of a page with its two states, and the line between this button and the next one.
  struct Tab {
    engine::Link<engine::Node> Button, Active, Passive, ActiveIcon, Seperator;
    void Describe(engine::Fields& fields);
  };
  // Pages and their buttons, both in the order of MapPage.
  std::vector<engine::Link<engine::Node>> Pages;
  std::vector<Tab> Tabs;
  // Wooden frames between the pages, to the right and to the left of the map. The first one in each list is
  // next to the map.
  std::vector<engine::Link<engine::Node>> ShadowsRight, ShadowsLeft;

 private:
  void PlacePages();
  void MoveToCurrentTarget();
  void SlideToCurrentPage(bool shouldRaisePageOpened);
  void MoveButtons(engine::Sequence& slide);
  void UpdateTabs();
  float PageDistance() const;

  int _currentSlideNo = 0;
  int _oldSlideNo = -1;
  engine::Tween _slideTween;
};

}  // namespace game
