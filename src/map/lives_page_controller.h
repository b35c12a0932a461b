// The lives page: shows the lives in the inbox, or how to get some.
#pragma once

#include "engine/component.h"
#include "engine/node.h"
#include "engine/object.h"
#include "engine/per_run.h"
#include "map/map_page.h"

namespace engine {
class Label;
}

namespace game {

class ContainerManager;
class InboxTab;
class LivesInbox;
class MapPageSizer;

class LivesPageController : public engine::Component, public engine::SingleInstance<LivesPageController> {
 public:
  void Describe(engine::Fields& fields) override;
  void OnStart() override;

  enum class PageState {
    Connected,     // in no team, but was in one before
    NotConnected,  // has never been in a team
    Inbox,
    Videos  // in cash mode, where players can't send each other lives
  };
  // Shows the panel that fits the player's current state.
  void Show();
  // Called when the inbox has changed: updates the page and the badge in the navigation bar.
  void Refresh();

  engine::Link<ContainerManager> CurrentContainerManager;
  engine::Link<InboxTab> CurrentInboxTab;
  engine::Link<LivesInbox> LivesInboxContainer;
  engine::Link<engine::Node> ConnectedLivesContainer, NotConnectedLivesContainer, VideosContainer;
  engine::Link<engine::Label> PrizeCoinsText;

 private:
  static PageState ChooseState();
  void FitPanels(const MapPageSizer& sizer);
  void OnPageWillBeActive(MapPage page);
};

}  // namespace game
