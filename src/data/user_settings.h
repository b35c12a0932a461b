// What the player has chosen, and how often the game was started.
#pragma once

#include <string>
#include <string_view>

#include "engine/per_run.h"
#include "engine/signal.h"

namespace game {

// Settings outlive a change of the account.
class UserSettings : public engine::RunService<UserSettings> {
 public:
  UserSettings();

  // Which start of the game this is; 1 for the first.
  const int PlayCount;

  // The language chosen, or else the device's, by its code ("de", "pt-BR").
  std::string GetLanguage() const;
  void SetLanguage(std::string_view code);

  // All on at first.
  bool IsChatEnabled() const;
  void SetChatEnabled(bool on);
  bool IsMusicEnabled() const;
  bool IsFxEnabled() const;
  void SetMusicEnabled(bool on);
  void SetFxEnabled(bool on);

  // The player switched music or sound effects on or off.
  engine::Signal<bool> MusicSwitched;
  engine::Signal<bool> FxSwitched;
};

}  // namespace game
