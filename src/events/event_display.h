// Base class of the map icons of timed events.
#pragma once

#include <cstdint>
#include <string_view>

#include "map/map_display.h"
#include "ui/on_close_callback_dialog.h"

namespace game {

// Map icon that shows the time left in an event, and opens the event's dialog when tapped. This component has
// to be on the same node as the Countdown of the template Map/event_icon. Derived classes implement Prepare,
// which shows or hides the icon, and OnClick.
class EventDisplay : public MapDisplay {
 public:
  void Describe(engine::Fields& fields) override;
  void OnPause(bool paused) override;

  virtual void OnClick() = 0;

 protected:
  // Opens the dialog of the event. Derived classes call this in OnClick.
  OnCloseCallbackDialog* OpenDialog(std::string_view name) {
    return MapDisplay::OpenDialog<OnCloseCallbackDialog>(name);
  }
  // Shows the icon with the time left, if any. `requestsEventsAtEnd`: whether to ask the game server for new
  // events if the time runs out while the game is in the foreground.
  void Show(int64_t secondsLeft, bool requestsEventsAtEnd = false);
  void Hide() { Host().SetActive(false); }
  // Called when the time is up. The countdown's text has already been updated.
  virtual void OnFinished() {}
  int64_t SecondsLeft() const;

  // Returns whether the device is online. If it isn't, shows a message.
  static bool IsOnline();

 private:
  void Finish();

  bool _requestsEventsAtEnd = false;
};

}  // namespace game
