// The map's team page: what happens when the player opens or leaves it, and the badges on its button.
#pragma once

#include "engine/component.h"
#include "engine/object.h"
#include "engine/per_run.h"
#include "map/map_page.h"

namespace game {

class AskLifeNotificationIcon;
class ChatHelpNotificationIcon;
class SocialHelper;

// Resets the open tab when the player leaves the team page: scrolls its list back, and clears an unsent
// message or the form for a new team. When the player opens the page, reconnects if necessary. The
// SocialHelper on the same node decides what the page shows.
class TeamsPage : public engine::Component, public engine::SingleInstance<TeamsPage> {
 public:
  void Describe(engine::Fields& fields) override;
  void OnStart() override;
  // Hides the badges on the button that opens the page, until the player's team is known again.
  void HideBadges();

  // Slides to the team page and closes all dialogs.
  static void Open();

  // Badges on the button that opens the page.
  engine::Link<AskLifeNotificationIcon> CurrentAskLifeNotificationIcon;
  engine::Link<ChatHelpNotificationIcon> CurrentChatHelpNotificationIcon;

 private:
  void OnPageWillBeActive(MapPage page);
  static void UpdateMembers();
  static void ResetTabs();

  bool _isOpen = false;
};

}  // namespace game
