#include "play/shake_animation.h"

#include "engine/loop.h"
#include "engine/random.h"
#include "engine/tween.h"

namespace game {
using engine::Vec3;

ShakeAnimation& ShakeAnimation::Shake(engine::Node& node, float seconds, float maxBackward, float maxForward,
                                      Direction direction) {
  auto* shake = node.Get<ShakeAnimation>();
  if (!shake) {
    shake = &node.Add<ShakeAnimation>();
    shake->_restPosition = node.Position();
  }
  shake->IsShakedCompleted = false;
  shake->_secondsLeft = seconds;
  shake->_maxBackward = maxBackward;
  shake->_maxForward = maxForward;
  shake->_direction = direction;
  return *shake;
}

void ShakeAnimation::ResetPosition(engine::Node& node) {
  if (const auto* shake = node.Get<ShakeAnimation>()) node.SetPosition(shake->_restPosition);
}

void ShakeAnimation::UpdateRestPosition(engine::Node& node) {
  auto* shake = node.Get<ShakeAnimation>();
  if (!shake) return;
  shake->_restPosition = node.Position();
  if (shake->_secondsLeft > 0) return;
  // The node is already returning to its old position. Makes the next OnFrame return it to the new one.
  engine::KillTweens(*shake);
  shake->_secondsLeft = engine::StepSeconds;
}

engine::Wait ShakeAnimation::WaitFor(engine::Ref<ShakeAnimation> shake) {
  return engine::Until([shake] { return !shake || shake->IsShakedCompleted; });
}

void ShakeAnimation::OnFrame() {
  if (_secondsLeft <= 0) return;
  _secondsLeft -= engine::StepSeconds;
  if (_secondsLeft > 0)
    MoveRandomly();
  else
    ReturnToRest();
}

void ShakeAnimation::MoveRandomly() {
  const auto randomNear = [this](float rest) {
    return engine::Random::Visuals().Range(rest - _maxBackward, rest + _maxForward);
  };
  Vec3 position(_restPosition.x, _restPosition.y, 0);
  if (_direction != Direction::Y) position.x = randomNear(position.x);
  if (_direction != Direction::X) position.y = randomNear(position.y);
  Host().SetPosition(position);
}

void ShakeAnimation::ReturnToRest() {
  engine::MoveTo(Host(), _restPosition, 0.1f)
      .SetEase(engine::Ease::OutBack)
      .SetOwner(*this)
      .OnComplete([this] {
        if (_secondsLeft > 0) return;  // a new shake has started
        IsShakedCompleted = true;
        engine::Node::Destroy(*this);
      });
}

}  // namespace game
