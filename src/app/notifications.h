// What the device tells the player while the game is away.
#pragma once

#include <span>
#include <string_view>

namespace game {

// What the device says when an event in which the player takes part ends, or so many seconds before. The
// title of a message is the term that ends with "Title".
struct EventReminder {
  int Id;  // of the message on the device: no other has it
  int SecondsBefore;
  std::string_view Message;
};

// The messages of one event that runs.
struct EventReminders {
  int SecondsLeft;
  std::span<const EventReminder> Messages;
};

struct Notifications {
  // Plans anew what the device will tell: lives that are back, a greeting after some days, the daily bonus,
  // the last hours of events. Called when the game is put away or ended. Nothing sounds in the night, from
  // 00:00 to 09:59: such a message waits until after ten or is left out.
  static void Prepare();
};

}  // namespace game
