// Predefined tweens that move, rotate or scale a node, or animate a number, colour or vector.
#include <cmath>

#include "engine/tween_state.h"

namespace engine {
namespace {

float Sum(float a, float b) { return a + b; }
Vec3 Sum(Vec3 a, Vec3 b) { return a + b; }
Color Sum(Color a, Color b) { return {a.R + b.R, a.G + b.G, a.B + b.B, a.A + b.A}; }

// Returns the angle that is equivalent to `to` and at most half a turn away from `from`.
float NearestAngle(float from, float to) { return from + std::remainder(to - from, 360.0f); }
Vec3 NearestAngle(Vec3 from, Vec3 to) {
  return {NearestAngle(from.x, to.x), NearestAngle(from.y, to.y), NearestAngle(from.z, to.z)};
}

template <class T, class Read, class Write>
class ValueMovement final : public Movement {
 public:
  ValueMovement(Read read, Write write, T to, bool usesShortestTurn)
      : _read(std::move(read)), _write(std::move(write)), _to(to), _usesShortestTurn(usesShortestTurn) {}
  void Begin(bool relative) override {
    _from = _read();
    if (relative) {
      _to = Sum(_from, _to);
    } else if constexpr (!std::is_same_v<T, Color>) {
      if (_usesShortestTurn) _to = NearestAngle(_from, _to);
    }
  }
  void Apply(float fraction) override { _write(Lerp(_from, _to, fraction)); }

 private:
  Read _read;
  Write _write;
  T _from{}, _to;
  bool _usesShortestTurn;
};

Tween Make(Object* moved, float seconds, std::unique_ptr<Movement> movement) {
  Tweens::Store& store = Tweens::Store::Current();
  TweenState& state = store.Make(TweenState::Kind::Movement, seconds, moved);
  state.Movement = std::move(movement);
  return store.Handle(state);
}

template <class T, class Read, class Write>
Tween Move(Object* moved, float seconds, T to, Read read, Write write, bool usesShortestTurn = false) {
  return Make(moved, seconds,
              std::make_unique<ValueMovement<T, Read, Write>>(std::move(read), std::move(write), to,
                                                              usesShortestTurn));
}

// Changes one axis of a node's position, rotation or scale. Other tweens may change the other axes at the
// same time.
template <auto Get, auto Set>
Tween MoveAxis(Node& node, int axis, float to, float seconds, bool usesShortestTurn = false) {
  auto write = [&node, axis](float value) {
    Vec3 all = (node.*Get)();
    all[axis] = value;
    (node.*Set)(all);
  };
  auto read = [&node, axis] { return (node.*Get)()[axis]; };
  return Move(&node, seconds, to, read, write, usesShortestTurn);
}

constexpr auto setPosition = static_cast<void (Node::*)(Vec3)>(&Node::SetPosition);
constexpr auto setScale = static_cast<void (Node::*)(Vec3)>(&Node::SetScale);

}  // namespace

Tween MoveTo(Node& node, Vec3 to, float seconds) {
  return Move(
      &node, seconds, to, [&node] { return node.Position(); }, [&node](Vec3 at) { node.SetPosition(at); });
}

Tween MoveToWorld(Node& node, Vec3 to, float seconds) {
  return Move(
      &node, seconds, to, [&node] { return node.WorldPosition(); },
      [&node](Vec3 at) { node.SetWorldPosition(at); });
}

Tween MoveToX(Node& node, float to, float seconds) {
  return MoveAxis<&Node::Position, setPosition>(node, 0, to, seconds);
}
Tween MoveToY(Node& node, float to, float seconds) {
  return MoveAxis<&Node::Position, setPosition>(node, 1, to, seconds);
}

Tween ScaleTo(Node& node, Vec3 to, float seconds) {
  return Move(
      &node, seconds, to, [&node] { return node.Scale(); }, [&node](Vec3 scale) { node.SetScale(scale); });
}
Tween ScaleTo(Node& node, float to, float seconds) { return ScaleTo(node, Vec3(to, to, to), seconds); }
Tween ScaleToX(Node& node, float to, float seconds) {
  return MoveAxis<&Node::Scale, setScale>(node, 0, to, seconds);
}
Tween ScaleToY(Node& node, float to, float seconds) {
  return MoveAxis<&Node::Scale, setScale>(node, 1, to, seconds);
}

Tween RotateTo(Node& node, Vec3 degrees, float seconds) {
  auto read = [&node] { return node.Rotation(); };
  return Move(&node, seconds, degrees, read, [&node](Vec3 turned) { node.SetRotation(turned); }, true);
}
Tween RotateTo(Node& node, float degrees, float seconds) {
  return MoveAxis<&Node::Rotation, &Node::SetRotation>(node, 2, degrees, seconds, true);
}

Tween PunchScale(Node& node, Vec3 amount, float seconds, int swingsPerSecond, float elasticity) {
  const float swingCount = std::max(1.0f, std::floor(float(swingsPerSecond) * seconds));
  auto ease = [swingCount, elasticity](float t) {
    if (t >= 1) return 0.0f;
    const float swing = std::floor(t * swingCount);  // number of the current swing, from 0
    const float height = std::sin((t * swingCount - swing) * Pi) * (1 - swing / swingCount);
    const bool isReversed = int(swing) % 2 != 0;
    return isReversed ? -elasticity * height : height;
  };
  return ScaleTo(node, amount, seconds).SetRelative().SetEase(ease);
}

Tween Animate(Object* owner, std::function<float()> read, std::function<void(float)> write, float to,
              float seconds) {
  return Move(owner, seconds, to, std::move(read), std::move(write));
}
Tween Animate(Object* owner, std::function<Color()> read, std::function<void(Color)> write, Color to,
              float seconds) {
  return Move(owner, seconds, to, std::move(read), std::move(write));
}
Tween Animate(Object* owner, std::function<Vec3()> read, std::function<void(Vec3)> write, Vec3 to,
              float seconds) {
  return Move(owner, seconds, to, std::move(read), std::move(write));
}

Tween CallLater(Object& owner, float seconds, std::function<void()> run) {
  return CallLater(nullptr, seconds, std::move(run)).SetOwner(owner);
}
Tween CallLater(std::nullptr_t, float seconds, std::function<void()> run) {
  return Make(nullptr, seconds, nullptr).OnComplete(std::move(run));
}

}  // namespace engine
