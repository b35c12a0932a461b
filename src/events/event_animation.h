// Steps by which the map tells of timed events when it opens.
#pragma once

#include <string_view>

#include "map/map_animation.h"
#include "map/map_manager.h"
#include "map/new_map_page.h"

namespace game {

class TournamentEventManager;

// Base of them: shows one thing when something is due, and ends when that is closed.
class EventAnimation : public MapAnimation {
 protected:
  // Shows that dialog, an OnCloseCallbackDialog, which can be tapped. The step ends with it.
  static void ShowDialog(std::string_view name, const Completion& onComplete);
  // Who has gone to another page, maybe to find a team there, is invited the next time.
  static bool IsMapInSight();
  // Points at the icon of that class; the step ends when its dialog is closed.
  template <class Icon>
  static void PointOut(const Completion& onComplete) {
    const MapManager& map = *MapManager::Instance();
    map.NewMapContent->Host().GetBelow<Icon>(true)->PointOut(*map.MapTutorialReference, 2.25f,
                                                             LetTap(onComplete));
  }
};

// A new crown, or a new event.
class CrownRushAnimation : public EventAnimation {
 public:
  void Process(bool status, bool shouldWaitForNextProcess, Completion onComplete) override;
  bool WillProcess() const override;
};

// A tournament has a prize for the player, began for the player's group, or can be joined: the first of
// these.
class TournamentAnimation : public EventAnimation {
 public:
  void Process(bool status, bool shouldWaitForNextProcess, Completion onComplete) override;
  bool WillProcess() const override;

 protected:
  struct Dialogs {
    std::string_view Rewards, Info, Announcement;
  };
  explicit TournamentAnimation(const Dialogs& dialogs) : _dialogs(dialogs) {}
  virtual TournamentEventManager* Event() const = 0;

 private:
  std::string_view DueDialog() const;
  Dialogs _dialogs;
};

class StarTournamentAnimation : public TournamentAnimation {
 public:
  StarTournamentAnimation();

 protected:
  TournamentEventManager* Event() const override;
};

// The first one is pointed out on the map.
class TeamTournamentAnimation : public TournamentAnimation {
 public:
  TeamTournamentAnimation();
  void Process(bool status, bool shouldWaitForNextProcess, Completion onComplete) override;
  bool WillProcess() const override;

 protected:
  TournamentEventManager* Event() const override;
};

}  // namespace game
