// The usual button: it gives way, clicks and does what its template says.
#pragma once

#include "dialogs/sprite_button.h"
#include "engine/fields.h"

namespace game {

//   "EventBasedSpriteButton": { "OnClick": "QuitDialog.YesClicked" }
class EventBasedSpriteButton : public SpriteButton {
 public:
  void Describe(engine::Fields& fields) override;
  void PerformAction() override;

  engine::Action OnClick;
  bool IsCloseButton = false;  // sounds like it
};

}  // namespace game
