// Notifications that the device shows while the game isn't running.
#pragma once

#include <cstdint>
#include <span>
#include <string_view>

namespace game {

// Notification that an event in which the player takes part has ended, or will end soon. `Message` is the key
// of its text. The title has the same key with "Title" appended.
struct EventReminder {
  int Id;  // unique id of the notification on the device
  int SecondsBeforeEnd;
  std::string_view Message;
};

struct EventReminders {
  int64_t SecondsLeft;  // until the event ends
  std::span<const EventReminder> Messages;
};

struct Notifications {
  // Cancels all scheduled notifications and schedules new ones, for example about refilled lives, the daily
  // bonus and the last hours of events. Called when the game goes to the background or the player quits it.
  // Notifications that would appear at night, from 00:00 to 09:59, are moved to the morning or dropped.
  static void Prepare();
};

}  // namespace game
