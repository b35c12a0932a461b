// The message that the game is too old.
#pragma once

namespace game {

// Tells the player that the game is too old. Until the message is cancelled, the screen is dimmed, the back
// key is ignored, and touches only show the message again.
void ShowForceUpdateMessage();
void CancelForceUpdateMessage();
// Whether the message was shown and hasn't been cancelled.
bool ForceUpdateMessageWasDisplayingBefore();
// Whether the message covers the screen. False until the scene can show dialogs.
bool IsBlockedByForceUpdate();

}  // namespace game
