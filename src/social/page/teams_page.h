// The page of the teams, on the map.
#pragma once

#include "engine/component.h"
#include "engine/object.h"
#include "engine/per_run.h"
#include "map/map_page.h"

namespace game {

class AskLifeNotificationIcon;
class ChatHelpNotificationIcon;
class SocialHelper;

// What it shows is decided by the hub on the same node. Whoever leaves the page finds its lists at their
// beginning again, and its form empty.
class TeamsPage : public engine::Component, public engine::SingleInstance<TeamsPage> {
 public:
  void Describe(engine::Fields& fields) override;
  void OnStart() override;
  // Until the player's team is known again.
  void HideBadges();

  // Slides the map there; all dialogs go.
  static void GoThere();

  // On the button that leads to the page.
  engine::Link<AskLifeNotificationIcon> CurrentAskLifeNotificationIcon;
  engine::Link<ChatHelpNotificationIcon> CurrentChatHelpNotificationIcon;

 private:
  void OnPageWillBeActive(MapPage page);

  bool _isOpen = false;
};

}  // namespace game
