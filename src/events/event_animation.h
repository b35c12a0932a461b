// Steps of the map's opening sequence that show news about timed events.
#pragma once

#include <string_view>

#include "map/map_animation.h"
#include "map/map_manager.h"
#include "map/new_map_page.h"

namespace game {

class TournamentEventManager;

// Base class for the event steps in the map's opening sequence. If there is news about its event, a step
// opens a dialog or points at a map icon.
class EventAnimation : public MapAnimation {
 protected:
  // Opens a dialog, and calls `onComplete` when it has closed. The dialog's class must be derived from
  // OnCloseCallbackDialog.
  static void ShowDialog(std::string_view name, const Completion& onComplete);
  // Whether the player sees the map and not another page. Some dialogs, such as announcements, open only on
  // the map.
  static bool IsMapVisible();
  // Points at the map icon of class `Icon`. Calls `onComplete` when the player has closed the dialog that the
  // icon opens, or has tapped outside the icon.
  template <class Icon>
  static void ShowTutorial(const Completion& onComplete) {
    const MapManager& map = *MapManager::Instance();
    map.NewMapContent->Host().GetInChildren<Icon>(true)->ShowTutorial(*map.MapTutorialReference, 2.25f,
                                                                      EnableTaps(onComplete));
  }
};

// Opens the crown rush dialog after the player has won a crown, or when a new crown rush has started.
class CrownRushAnimation : public EventAnimation {
 public:
  void Process(bool wasSomethingShown, bool willMoreBeShown, Completion onComplete) override;
  bool WillProcess() const override;
};

// Opens the first of these dialogs that is due: the results with the player's prize, the ranking of the
// player's new group, or the announcement.
class TournamentAnimation : public EventAnimation {
 public:
  void Process(bool wasSomethingShown, bool willMoreBeShown, Completion onComplete) override;
  bool WillProcess() const override;

 protected:
  struct Dialogs {
    std::string_view Rewards, Info, Announcement;
  };
  explicit TournamentAnimation(const Dialogs& dialogs) : _dialogs(dialogs) {}
  virtual TournamentEventManager* Event() const = 0;

 private:
  std::string_view DueDialog() const;
  void MarkAsShown(std::string_view dialog);

  Dialogs _dialogs;
};

class StarTournamentAnimation : public TournamentAnimation {
 public:
  StarTournamentAnimation();

 protected:
  TournamentEventManager* Event() const override;
};

// Opens the dialogs of the team tournament. The tutorial for the first one is never shown (see MapTutorial).
class TeamTournamentAnimation : public TournamentAnimation {
 public:
  TeamTournamentAnimation();
  void Process(bool wasSomethingShown, bool willMoreBeShown, Completion onComplete) override;
  bool WillProcess() const override;

 protected:
  TournamentEventManager* Event() const override;
};

}  // namespace game
