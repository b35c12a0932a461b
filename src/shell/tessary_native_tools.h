// Services of the device, such as notifications and cloud storage.
#pragma once

#include <functional>
#include <string>
#include <string_view>

#include "engine/files.h"
#include "engine/object.h"
#include "engine/per_run.h"

namespace game {

struct LocalNotification {
  int Id = 0;            // a later notification with the same id replaces this one
  int DelaySeconds = 0;  // in seconds, from now
  std::string Message;
  std::string Title;  // empty: the name of the game
  bool UseSound = false, UseVibration = false;
};

// Names of the device for the help desk and analytics: "Phone 7", "Android", "Android 14".
struct DeviceNames {
  std::string Model, Platform, System;
};

struct ConsentTexts {
  std::string Title, Content, Accept, Terms, Privacy, PrivacyUrl, TermsUrl;
};

// Interface to the device's services. The game has one instance: the platform's own implementation, or an
// EditorTessaryNativeTools if the platform has none.
class TessaryNativeTools : public engine::Object, public engine::SingleInstance<TessaryNativeTools> {
 public:
  virtual std::string GetPrivateFolder() const { return engine::Files::Current().DataFolder().string(); }
  virtual DeviceNames Names() const = 0;
  static DeviceNames CurrentDeviceNames() { return Instance() ? Instance()->Names() : DeviceNames(); }

  virtual void CreateLocalNotification(const LocalNotification& notification) = 0;
  virtual void CancelNotifications() = 0;

  // Show and close the message that the game is too old (see ui/force_update_message.h).
  virtual void ShowNativeForceUpdateMessage(std::string_view title, std::string_view message,
                                            std::string_view button, std::string_view url) = 0;
  virtual void CancelNativeForceUpdateMessage() = 0;

  // Let the player rate the game in the device's own dialog. Both functions return false if the device has no
  // such dialog; the game then shows its own.
  virtual bool CanShowNativeReviewPopup() = 0;
  virtual bool ShowNativeReviewPopup() = 0;

  // Traces the network route to a server. Called after a failed request or connection, to find the cause.
  virtual void StartTraceroute(std::string_view hostname) = 0;

  // Read and write strings in the player's cloud storage. `onRead` may be called late or never.
  virtual void ReadDataFromCloud(std::string_view key, std::function<void(std::string)> onRead) = 0;
  virtual void WriteDataToCloud(std::string_view key, std::string_view value) = 0;

  // Asks the player to agree to the use of their data. The game never calls this (see platform.h). `onTap` is
  // called when the player has opened the terms, `onAccept` when they have accepted them.
  virtual void ShowConsentPopup(const ConsentTexts& texts, std::function<void()> onTap,
                                std::function<void()> onAccept) = 0;
  virtual void HideNativePopup() = 0;
};

// Implementation for platforms without native tools. Most requests are only logged.
class EditorTessaryNativeTools : public TessaryNativeTools {
 public:
  // Returns the device names that the system kernel reports. They don't include the phone's model.
  DeviceNames Names() const override;
  void CreateLocalNotification(const LocalNotification& notification) override;
  void CancelNotifications() override;
  void ShowNativeForceUpdateMessage(std::string_view title, std::string_view message, std::string_view button,
                                    std::string_view url) override;
  void CancelNativeForceUpdateMessage() override;
  bool CanShowNativeReviewPopup() override;
  bool ShowNativeReviewPopup() override;
  void StartTraceroute(std::string_view hostname) override;
  // Calls back with an empty string after half a second.
  void ReadDataFromCloud(std::string_view key, std::function<void(std::string)> onRead) override;
  void WriteDataToCloud(std::string_view key, std::string_view value) override;
  // Shows nothing, and accepts the terms on the player's behalf before the call returns.
  void ShowConsentPopup(const ConsentTexts& texts, std::function<void()> onTap,
                        std::function<void()> onAccept) override;
  void HideNativePopup() override;
};

}  // namespace game
