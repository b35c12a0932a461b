// The page of the lives: those that wait, or how to get some.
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
    Connected,     // has been in a team before, and is in none
    NotConnected,  // never was in one
    Inbox,
    Videos  // in cash mode, where lives come from nobody else
  };
  // Shows what fits the player now.
  void Show();
  PageState ChooseState() const;
  // The inbox has changed: shows it, and its number on the button of the page.
  void Refresh();
  // To the team's chat, or to the teams that can be joined.
  void GoToTeams();

  engine::Link<ContainerManager> CurrentContainerManager;
  engine::Link<InboxTab> CurrentInboxTab;
  engine::Link<LivesInbox> LivesInboxContainer;
  engine::Link<engine::Node> ConnectedLivesContainer, NotConnectedLivesContainer, VideosContainer;
  engine::Link<engine::Label> PrizeCoinsText;

 private:
  void FitPanels(const MapPageSizer& sizer);
  void OnPageWillBeActive(MapPage page);
};

}  // namespace game
