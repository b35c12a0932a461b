// The usual button: it shrinks when pressed, plays a sound and runs the action that its template names.
#pragma once

#include "engine/fields.h"
#include "ui/sprite_button.h"

namespace game {

// Runs the action in OnClick. Example in a template:
//   "EventBasedSpriteButton": { "OnClick": "QuitDialog.YesClicked" }
class EventBasedSpriteButton : public SpriteButton {
 public:
  void Describe(engine::Fields& fields) override;
  void PerformAction() override;

  engine::Action OnClick;
  bool IsCloseButton = false;  // plays the sound of a close button
};

}  // namespace game
