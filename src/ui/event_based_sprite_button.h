// The usual button: it gives way, clicks and does what its template says.
#pragma once

#include "engine/fields.h"
#include "ui/sprite_button.h"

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
