// Owns everything that exists for a whole run of the game and belongs to no scene.
#pragma once

#include <memory>

#include "app/platform.h"
#include "app/scene_changes.h"
#include "backend/backend_listener.h"
#include "backend/consent_helper.h"
#include "data/download_manager.h"
#include "data/player_data.h"
#include "events/general_event_manager.h"
#include "league/champions_league_helper.h"
#include "social/friends/facebook_session.h"
#include "store/tessary_billing_helper.h"
#include "ui/dialog_manager.h"

namespace game {

// One run of the game. Has to be created after the loop. The destructor removes all scenes first, because
// they may still need the player's data.
//   engine::MemoryFiles files;
//   engine::Loop loop;
//   GameRun run;
//   loop.LoadScene("InitialScene");
class GameRun {
 public:
  // Opens the player's data and connects the platform's services. In tests with engine::MemoryFiles, the data
  // is kept in memory. Throws if the data can't be opened, for example because another running game is using
  // it.
  GameRun(const Platform& platform = {});
  ~GameRun();

  const std::unique_ptr<PlayerData> Data;
  SceneChanges Changes;
  DialogManager Dialogs;
  const std::unique_ptr<TessaryNativeTools> Device;
  ConsentHelper Consent;
  ChampionsLeagueHelper League;
  BackendListener Backend;
  DownloadManager Downloads;
  FacebookSession Facebook;
  GeneralEventManager Events;
  TessaryBillingHelper Purchases;
};

}  // namespace game
