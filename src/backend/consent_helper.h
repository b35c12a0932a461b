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

namespace game {

// The consent of one of the accounts that played on this device.
struct ConsentData {
  int64_t UserId = 0;
  int64_t Timestamp = 0;  // time of the consent, in Unix milliseconds; 0 without consent
  bool Sent = false;      // the game server has confirmed it

  // Convert a record from and to its stored string: id, time and `Sent`, as in "7:1700000000000:1". If the
  // string is invalid, Parse returns an empty optional.
  static std::optional<ConsentData> Parse(std::string_view text);
  std::string Text() const;
};

// Records whether the player has consented, and reports the consent for each account to the game server.
class ConsentHelper : public engine::Object, public engine::RunService<ConsentHelper> {
 public:
  // Whether the consent pop-up has to be shown. Always false, because this game never shows it.
  bool ShouldShowConsentPopup() const { return false; }
  void ShowConsentPopup();
  // Sets the callback that is called once, when the player gives their consent.
  void AddConsentAcceptCallback(std::function<void()> onAccept) { _onAcceptCallback = std::move(onAccept); }

  // Called when the server has no consent for the account. Records that the pop-up has to be shown again.
  void MarkShowConsent();
  // Whether the first consent on this device is recorded.
  bool IsInitialConsentAccepted() const;
  void AcceptInitialConsent();

  // Adds a record for an account whose consent the server doesn't have. Does nothing if the account already
  // has a record.
  void AddConsentUser(int64_t userId) { AddConsentData({userId}); }
  // Adds the time of the latest acceptance to all records that have no time yet.
  void UpdateConsentUserTimestamps();
  // Called when the server has confirmed the consent for this account.
  void ConsumeConsentUser(int64_t userId);

  // Sends all consents that the server hasn't confirmed yet.
  void SendConsentData();
  // Calls SendConsentData again in a few seconds. Used after a request has failed.
  void TrySendCommandsAgain();

  // Called by the device's pop-up: OnTapConsentPopup when the player has opened the terms,
  // OnAcceptConsentPopup when they have accepted them.
  void OnTapConsentPopup();
  void OnAcceptConsentPopup();

 private:
  static engine::Routine WaitAndSendConsentData(engine::Ref<ConsentHelper> helper);
  void AddConsentData(const ConsentData& added);
  static std::vector<ConsentData> ReadRecords();
  static void SaveRecords(const std::vector<ConsentData>& records);

  std::function<void()> _onAcceptCallback;
  engine::RoutineHandle _sendConsentTask;
};

}  // namespace game
