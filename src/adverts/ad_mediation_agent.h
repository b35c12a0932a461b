// Loads adverts, so that they are ready to be shown.
#pragma once

#include <memory>
#include <string>

#include "engine/per_run.h"

namespace game {

enum class AdKind { Interstitial, Rewarded };

// Interface to the library of an advert service, which differs by platform. The library reports results by
// calling functions of AdMediationAgent on the main thread, but never during a call to this class.
class AdService {
 public:
  virtual ~AdService() = default;
  // Starts the service, which calls OnInitialised as soon as adverts can be loaded. `key`: the value of
  // "Adverts" in keys.json.
  virtual void Start(const std::string& key) = 0;
  virtual void Load(AdKind kind, const std::string& unit) = 0;
  virtual bool IsReady(AdKind kind) const = 0;
  // Shows an advert over the whole screen. Until OnHidden or OnDisplayFailed is called, game time and sound
  // are paused, but Loop::BeforeFrame is still raised.
  virtual void Show(AdKind kind) = 0;
  virtual void ShowBanner(const std::string& unit, bool shown) = 0;
  virtual void SetUserId(const std::string& userId) = 0;
};

// Keeps one advert of each kind loaded, and retries after failures. There are no adverts without a service
// and its key. This build has no service.
class AdMediationAgent {
 public:
  static inline engine::PerRun<std::shared_ptr<AdService>> Service;
  // For manual testing: simulates a service whose adverts are invisible and end after 2 seconds.
  static inline engine::PerRun<bool> Simulated{false};
  static bool HasService();

  // Starts the service. Returns false if there is none or its key is missing.
  static bool InitSDK();
  // Shows an advert of this kind. Returns false if none is ready or the service fails.
  static bool Show(AdKind kind);
  static void ShowBanner(bool shown);
  static void SetUserId(const std::string& userId);
  // Called when the game is paused or resumed. If an advert has sent the game to the background, the advert
  // ends at most 5 seconds after the player returns, even if its service doesn't report the end.
  static void OnPause(bool paused);

  // --- Called by the service ---

  static void OnInitialised();
  static void OnLoaded(AdKind kind);
  static void OnLoadFailed(AdKind kind, int errorCode);
  static void OnDisplayFailed(AdKind kind, int errorCode);
  // Called when the player has closed the advert.
  static void OnHidden(AdKind kind);
  static void OnReward();

 private:
  static void Load(AdKind kind);
  static inline engine::PerRun<double> _shownAt;
  static inline engine::PerRun<bool> _hasPausedGame;
  // Number of consecutive failures to load an advert, for each kind.
  static inline engine::PerRun<int> _failures[2];
};

}  // namespace game
