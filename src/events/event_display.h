// Base of the icons of timed events beside the map.
#pragma once

#include <cstdint>
#include <string_view>

#include "map/map_display.h"
#include "ui/on_close_callback_dialog.h"

namespace game {

// Counts down, and leads into the dialog of its event. Sits beside the Countdown of Map/event_icon. A new one
// says in Prepare whether it is there, and in OnClick what it opens.
class EventDisplay : public MapDisplay {
 public:
  void Describe(engine::Fields& fields) override;
  void OnPause(bool paused) override;

  virtual void OnClick() = 0;

 protected:
  // The icon was tapped: opens its dialog.
  OnCloseCallbackDialog* OpenDialog(std::string_view name) {
    return MapDisplay::OpenDialog<OnCloseCallbackDialog>(name);
  }
  // Shows the icon with the time that is left, if any. When that runs out before the player's eyes, the game
  // server may be asked what comes next.
  void Show(int64_t secondsLeft, bool asksServerAtEnd = false);
  void Hide() { Host().SetActive(false); }
  // Time is up; it says so already.
  virtual void OnFinished() {}
  int64_t SecondsLeft() const;

  // Whether the device is online; if it isn't, the player is told.
  static bool IsOnline();

 private:
  void Finish();

  bool _asksServerAtEnd = false;
};

}  // namespace game
