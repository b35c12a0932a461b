// Replaces all static parts of a scene with one picture.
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

  // MasterCamera shows the whole scene, SelfCamera only the layers to photograph.
  engine::Link<engine::Camera> MasterCamera, SelfCamera;
  engine::Link<engine::Sprite> BackgroundDisplayer;

  // Replaces all nodes tagged "ToBePhotographed" with a photo of them, and removes this component's node.
  void TakeShot();
};

}  // namespace game
