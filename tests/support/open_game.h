// Starts the game like the program does.
#pragma once

#include "engine/loop.h"
#include "ui/loading_screen_displayer.h"
#include "ui/tessary_scene_manager.h"

namespace support {

// Loads the initial scene, and steps until the player can use the first level or the map. Returns false if
// that takes more than ten seconds of game time.
inline bool OpenGame(engine::Loop& loop) {
  using game::TessarySceneManager;
  loop.LoadScene("InitialScene");
  for (int i = 0; i < 10 * 60; ++i, loop.Step(false))
    if (TessarySceneManager::CurrentScene != game::Scenes::Start && !TessarySceneManager::IsInLoading() &&
        !game::LoadingScreenDisplayer::IsLoadingBeingDiplayed())
      return true;
  return false;
}

}  // namespace support
