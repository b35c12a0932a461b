// Flag for a level in progress, which reveals a crash during a level.
#pragma once

namespace game {

// SetGamePlayCrash sets the level-in-progress flag when a level starts. ResetGamePlayCrash removes it when
// the level ends. If the flag still exists at the next start, the game has crashed during the level, and the
// player gets back the life that the level has cost (FocusListener::RestoreGamePlayCrash). The flag is stored
// in the database, so that it can share a transaction with the life.
void SetGamePlayCrash();
void ResetGamePlayCrash();
bool HasGamePlayCrash();

}  // namespace game
