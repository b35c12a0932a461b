// Turns what never moves into one picture.
#pragma once

#include "engine/component.h"
#include "engine/object.h"

namespace engine {
class Camera;
class Sprite;
}  // namespace engine

namespace game {

class Photographer : public engine::Component {
 public:
  void Describe(engine::Fields& fields) override;

  // Sees the scene, and only the layers that are photographed.
  engine::Link<engine::Camera> MasterCamera, SelfCamera;
  engine::Link<engine::Sprite> BackgroundDisplayer;

  // Shows the photo in place of all nodes with the tag "ToBePhotographed", and goes.
  void TakeShot();
};

}  // namespace game
