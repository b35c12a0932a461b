#include "ui/sprite_button.h"

#include "engine/node.h"
#include "engine/sprite.h"

namespace game {

void SpriteButton::OnCreated() {
  if (engine::Sprite* own = Host().Get<engine::Sprite>()) {
    _sprites.emplace_back(own);
  } else {
    for (engine::Sprite* sprite : Host().GetAllInChildren<engine::Sprite>(true))
      _sprites.emplace_back(sprite);
  }
}

void SpriteButton::ButtonDown() {
  if (CanBeClicked) Host().SetScale(0.94f);
}

void SpriteButton::ButtonUp(bool validClick) {
  Host().SetScale(1);
  BaseButton::ButtonUp(validClick);
}

void SpriteButton::DisableButton(bool changeColor) {
  CanBeClicked = false;
  if (changeColor) SetBrightness(0.5f);
}

void SpriteButton::EnableButton() {
  CanBeClicked = true;
  SetBrightness(1);
}

void SpriteButton::SetBrightness(float brightness) {
  for (const auto& sprite : _sprites)
    if (sprite) sprite->Color = {brightness, brightness, brightness, 1};
}

}  // namespace game
