// The player's settings, and how often the game has been started.
#pragma once

#include <string>
#include <string_view>

#include "engine/per_run.h"
#include "engine/signal.h"

namespace game {

// The player's settings. They are kept when the account changes.
class UserSettings : public engine::RunService<UserSettings> {
 public:
  UserSettings();

  // Number of times the game has been started, including this one.
  const int PlayCount;

  // Returns the code ("de", "pt-BR") of the chosen language, or of the device's if none was chosen.
  std::string GetLanguage() const;
  void SetLanguage(std::string_view code);

  // Switches for the chat, the music and sound effects. All are on by default.
  bool IsChatEnabled() const;
  void SetChatEnabled(bool on);
  bool IsMusicEnabled() const;
  bool IsFxEnabled() const;
  void SetMusicEnabled(bool on);
  void SetFxEnabled(bool on);

  // Raised when the player has switched music or sound effects on or off.
  engine::Signal<bool> MusicSwitched;
  engine::Signal<bool> FxSwitched;
};

}  // namespace game
