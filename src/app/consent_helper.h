// The player's consent to the use of data.
#pragma once

#include <cstdint>
#include <functional>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/object.h"
#include "engine/per_run.h"
#include "engine/routine.h"
#include "engine/signal.h"

namespace game {

// The consent of one of the accounts that played on this device.
struct ConsentData {
  int64_t UserId = 0;
  int64_t Timestamp = 0;  // when it was given, in Unix milliseconds; 0 while it isn't
  bool Sent = false;      // the game server knows of it

  // As it is stored, "user:time:1"; none when the text is no such record.
  static std::optional<ConsentData> Parse(std::string_view text);
  std::string Text() const;
};

// Remembers whether the player has consented, and tells the game server for each account.
class ConsentHelper : public engine::Object, public engine::RunService<ConsentHelper> {
 public:
  // Whether the player has to be asked now. This game never asks by itself.
  bool ShouldShowConsentPopup() const { return false; }
  void ShowConsentPopup();
  // What goes on once the player has accepted. Called once, then forgotten.
  void AddConsentAcceptCallback(std::function<void()> onAccept) { _onAcceptCallback = std::move(onAccept); }

  // The server has no consent: the player has to be asked again.
  void MarkShowConsent();
  // Whether the first consent on this device is recorded.
  bool IsInitialConsentAccepted() const;
  void AcceptInitialConsent();

  // Notes an account whose consent the server doesn't have. One that is noted already stays as it is.
  void AddConsentUser(int64_t userId) { AddConsentData({userId}); }
  // Accounts without a time get that of the last acceptance.
  void UpdateConsentUserTimestamps();
  // The server knows of this one now.
  void ConsumeConsentUser(int64_t userId);

  // Tells the server of every consent that it doesn't have.
  void SendConsentData();
  // The same in a few seconds, after it failed.
  void TrySendCommandsAgain();

  // The device's pop-up: the player looked at the terms, or accepted.
  void OnTapConsentPopup();
  void OnAcceptConsentPopup();

  // Each of these consents has to be sent to the game server, which answers with ConsumeConsentUser.
  engine::Signal<const std::vector<ConsentData>&> SendRequested;

 private:
  static engine::Routine WaitAndSendConsentData(engine::Ref<ConsentHelper> helper);
  void AddConsentData(const ConsentData& added);
  static std::vector<ConsentData> ReadRecords();
  static void SaveRecords(const std::vector<ConsentData>& records);

  std::function<void()> _onAcceptCallback;
  engine::RoutineHandle _sendConsentTask;
};

}  // namespace game
