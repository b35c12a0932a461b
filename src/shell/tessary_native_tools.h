// What only the device itself can do.
#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <string_view>

#include "engine/files.h"
#include "engine/node.h"
#include "engine/object.h"
#include "engine/per_run.h"

namespace game {

class CloudService;

struct LocalNotification {
  int Id = 0;     // a later one with the same id takes its place
  int Delay = 0;  // seconds from now
  std::string Message;
  std::string Title;  // empty: the name of the game
  bool UseSound = false, UseVibration = false;
};

// As the help desk and analytics hear it: "Phone 7", "Android", "Android 14".
struct DeviceNames {
  std::string Model, Platform, System;
};

struct ConsentTexts {
  std::string Title, Content, Accept, Terms, Privacy, PrivacyUrl, TermsUrl;
};

// The bridge to the device's own services. A run owns one: that of the platform, or else an
// EditorTessaryNativeTools.
class TessaryNativeTools : public engine::Object, public engine::SingleInstance<TessaryNativeTools> {
 public:
  TessaryNativeTools();
  ~TessaryNativeTools() override;

  // Where private files lie.
  virtual std::string GetPrivateFolder() const { return engine::Files::Current().DataFolder().string(); }
  virtual DeviceNames Names() const = 0;
  static DeviceNames NamesHere() { return Instance() ? Instance()->Names() : DeviceNames(); }

  virtual void CreateLocalNotification(const LocalNotification& notification) = 0;
  // Takes back all that wait.
  virtual void CancelNotifications() = 0;

  // Tells that the game is too old: the screen is dark and takes no touches until it is cancelled.
  void ShowForceUpdateMessage();
  void CancelForceUpdateMessage();
  bool ForceUpdateMessageWasDisplayingBefore() const { return _forceUpdateShows; }
  // Whether that message covers the game: touches and the back key are ignored then.
  static bool ScreenLocked() { return Instance() && Instance()->_currentBackgroundLayer; }

  // Asks the player to rate the game; false when the device can't, and the game asks with its own dialog.
  virtual bool CanShowNativeReviewPopup() = 0;
  virtual bool ShowNativeReviewPopup() = 0;

  // Looks for the way that requests take to a host.
  virtual void StartTraceroute(std::string_view hostname) = 0;

  // The accounts' backup; none before it was started. Starting it again does nothing.
  void StartCloudService();
  CloudService* Cloud() const { return _cloudService.get(); }
  // Texts in the player's own cloud. What is read arrives later.
  virtual void ReadDataFromCloud(std::string_view key, std::function<void(std::string)> onRead) = 0;
  virtual void WriteDataToCloud(std::string_view key, std::string_view value) = 0;

  // Asks for the consent to the use of data; ConsentHelper gets the answer.
  virtual void ShowConsentPopup(const ConsentTexts& texts) = 0;
  virtual void HideNativePopup() = 0;

 protected:
  virtual void ShowNativeForceUpdateMessage(std::string_view title, std::string_view message,
                                            std::string_view button, std::string_view url) = 0;
  virtual void CancelNativeForceUpdateMessage() = 0;

 private:
  void CoverScreen();

  bool _forceUpdateShows = false;
  std::optional<engine::Layer> _currentBackgroundLayer;  // where the dialogs' dark sheet lay before
  std::unique_ptr<CloudService> _cloudService;
};

// Logs what it is asked for, and answers at once that the device can't.
class EditorTessaryNativeTools : public TessaryNativeTools {
 public:
  // Those of the kernel, which are the same on nearly all phones.
  DeviceNames Names() const override;
  void CreateLocalNotification(const LocalNotification& notification) override;
  void CancelNotifications() override;
  bool CanShowNativeReviewPopup() override;
  bool ShowNativeReviewPopup() override;
  void StartTraceroute(std::string_view hostname) override;
  // Answers an empty text after half a second.
  void ReadDataFromCloud(std::string_view key, std::function<void(std::string)> onRead) override;
  void WriteDataToCloud(std::string_view key, std::string_view value) override;
  // Counts as accepted, inside this call.
  void ShowConsentPopup(const ConsentTexts& texts) override;
  void HideNativePopup() override;

 protected:
  void ShowNativeForceUpdateMessage(std::string_view title, std::string_view message, std::string_view button,
                                    std::string_view url) override;
  void CancelNativeForceUpdateMessage() override;
};

}  // namespace game
