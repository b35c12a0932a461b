// Keeps adverts ready to be shown.
#pragma once

#include <memory>
#include <string>

#include "engine/per_run.h"

namespace game {

enum class AdKind { Interstitial, Rewarded };

// The library of an advert service, as each platform has its own. It answers on the main thread, and never
// inside a call, by the functions of AdMediationAgent.
class AdService {
 public:
  virtual ~AdService() = default;
  // With the key of the game's account. OnInitialised follows, and adverts can be loaded.
  virtual void Start(const std::string& key) = 0;
  virtual void Load(AdKind kind, const std::string& unit) = 0;
  virtual bool IsReady(AdKind kind) const = 0;
  // Over the whole screen, until OnHidden or OnDisplayFailed. Game time and sound rest meanwhile: what is
  // shown inside the game has its time from Loop::BeforeFrame.
  virtual void Show(AdKind kind) = 0;
  virtual void ShowBanner(const std::string& unit, bool shown) = 0;
  virtual void SetUserId(const std::string& userId) = 0;
};

// One advert of each kind is loaded, loading, or waits to be loaded again. This build comes with no service,
// so there are none; nor are there without its key.
class AdMediationAgent {
 public:
  static inline engine::PerRun<std::shared_ptr<AdService>> Service;
  // For trials: a service whose adverts can't be seen and are over after 2 seconds.
  static inline engine::PerRun<bool> Simulated{false};
  static bool HasService();

  static void InitSDK();
  // False when none is ready.
  static bool Show(AdKind kind);
  static void ShowBanner(bool shown);
  static void SetUserId(const std::string& userId);
  // An advert that has put the game away is over when the player comes back: its end is told soon, or never.
  // One that is shown inside the game goes on.
  static void OnPause(bool paused);

  // --- Told by the service ---

  static void OnInitialised();
  static void OnLoaded(AdKind kind);
  static void OnLoadFailed(AdKind kind, int errorCode);
  static void OnDisplayFailed(AdKind kind, int errorCode);
  // The player has closed it.
  static void OnHidden(AdKind kind);
  static void OnReward();

 private:
  static void Load(AdKind kind);
  static inline engine::PerRun<double> _shownAt;
  static inline engine::PerRun<bool> _hasPutAway;
  // How often each kind has failed in a row.
  static inline engine::PerRun<int> _failures[2];
};

}  // namespace game
