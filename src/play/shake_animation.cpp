#include "play/shake_animation.h"

#include "engine/loop.h"
#include "engine/random.h"
#include "engine/tween.h"

namespace game {
using engine::Vec3;

ShakeAnimation& ShakeAnimation::Shake(engine::Node& node, float seconds, float min, float max,
                                      Direction direction) {
  auto* shake = node.Get<ShakeAnimation>();
  if (!shake) {
    shake = &node.Add<ShakeAnimation>();
    shake->_localPos = node.Position();
  }
  shake->IsShakedCompleted = false;
  shake->_secondsLeft = seconds;
  shake->_min = min;
  shake->_max = max;
  shake->_direction = direction;
  return *shake;
}

void ShakeAnimation::ResetPosition(engine::Node& node) {
  if (const auto* shake = node.Get<ShakeAnimation>()) node.SetPosition(shake->_localPos);
}

void ShakeAnimation::UpdateRestPosition(engine::Node& node) {
  auto* shake = node.Get<ShakeAnimation>();
  if (!shake) return;
  shake->_localPos = node.Position();
  if (shake->_secondsLeft > 0) return;
  // Cancels the return to the old position.
  engine::KillTweens(*shake);
  shake->_secondsLeft = engine::StepSeconds;
}

void ShakeAnimation::OnFrame() {
  if (_secondsLeft <= 0) return;
  _secondsLeft -= engine::StepSeconds;
  if (_secondsLeft > 0) {
    const auto jitter = [&](float rest) { return engine::Random::Visuals().Range(rest - _min, rest + _max); };
    Host().SetPosition(Vec3(_direction == Direction::Y ? _localPos.x : jitter(_localPos.x),
                            _direction == Direction::X ? _localPos.y : jitter(_localPos.y), 0));
    return;
  }
  engine::MoveTo(Host(), _localPos, 0.1f).SetEase(engine::Ease::OutBack).SetOwner(*this).OnComplete([this] {
    if (_secondsLeft > 0) return;  // a new shake has started
    IsShakedCompleted = true;
    engine::Node::Destroy(*this);
  });
}

}  // namespace game
