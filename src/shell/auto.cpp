#include "shell/auto.h"

#include <algorithm>
#include <cmath>

#include "engine/chance.h"
#include "engine/loop.h"

namespace game {
namespace {

using engine::Lerp;
using engine::Node;
using engine::Routine;
using engine::Vec3;

// Where the value is at a fraction of the way. The control point serves curves only.
using Way = Vec3 (*)(Vec3 from, Vec3 control, Vec3 to, float u);
struct Property {
  Vec3 (*Read)(const Node&);
  void (*Write)(Node&, Vec3);
};

const Property place{[](const Node& node) { return node.Position(); },
                     [](Node& node, Vec3 value) { node.SetPosition(value); }};
const Property worldPlace{[](const Node& node) { return node.WorldPosition(); },
                          [](Node& node, Vec3 value) { node.SetWorldPosition(value); }};
const Property scale{[](const Node& node) { return node.Scale(); },
                     [](Node& node, Vec3 value) { node.SetScale(value); }};
const Property rotation{[](const Node& node) { return node.Rotation(); },
                        [](Node& node, Vec3 value) { node.SetRotation(value); }};

Vec3 Straight(Vec3 from, Vec3, Vec3 to, float u) { return Lerp(from, to, u); }
Vec3 Curved(Vec3 from, Vec3 control, Vec3 to, float u) {
  return Lerp(Lerp(from, control, u), Lerp(control, to, u), u);
}
Vec3 Turned(Vec3 from, Vec3, Vec3 to, float u) {
  const Vec3 way{std::remainder(to.x - from.x, 360.0f), std::remainder(to.y - from.y, 360.0f),
                 std::remainder(to.z - from.z, 360.0f)};
  return from + way * std::clamp(u, 0.0f, 1.0f);
}

Routine Run(Auto::Target node, Property property, Way way, Vec3 control, Vec3 to, float duration,
            Easer ease) {
  if (!node) co_return;
  const Vec3 from = property.Read(*node);
  for (float elapsed = 0; elapsed < duration;) {
    elapsed = std::min(elapsed + engine::StepSeconds, duration);
    property.Write(*node, way(from, control, to, ease(elapsed / duration)));
    co_await engine::NextFrame();
    if (!node) co_return;
  }
  property.Write(*node, to);
}

Routine RunBack(Auto::Target node, Property property, Way way, Vec3 control, Vec3 from, float duration,
                Easer ease) {
  const Vec3 to = property.Read(*node);
  property.Write(*node, from);
  return Run(node, property, way, control, to, duration, ease);
}

}  // namespace

Routine Auto::MoveTo(Target node, Vec3 to, float duration, Easer ease) {
  return Run(node, place, Straight, {}, to, duration, ease);
}
Routine Auto::MoveFrom(Target node, Vec3 from, float duration, Easer ease) {
  return RunBack(node, place, Straight, {}, from, duration, ease);
}
Routine Auto::MoveToGlobal(Target node, Vec3 to, float duration, Easer ease) {
  return Run(node, worldPlace, Straight, {}, to, duration, ease);
}
Routine Auto::ScaleTo(Target node, Vec3 to, float duration, Easer ease) {
  return Run(node, scale, Straight, {}, to, duration, ease);
}
Routine Auto::ScaleFrom(Target node, Vec3 from, float duration, Easer ease) {
  return RunBack(node, scale, Straight, {}, from, duration, ease);
}
Routine Auto::RotateTo(Target node, Vec3 to, float duration, Easer ease) {
  return Run(node, rotation, Turned, {}, to, duration, ease);
}
Routine Auto::RotateFrom(Target node, Vec3 from, float duration, Easer ease) {
  return RunBack(node, rotation, Turned, {}, from, duration, ease);
}
Routine Auto::CurveTo(Target node, Vec3 control, Vec3 to, float duration, Easer ease) {
  return Run(node, place, Curved, control, to, duration, ease);
}
Routine Auto::CurveFrom(Target node, Vec3 control, Vec3 from, float duration, Easer ease) {
  return RunBack(node, place, Curved, control, from, duration, ease);
}
Routine Auto::CurveToGlobal(Target node, Vec3 control, Vec3 to, float duration, Easer ease) {
  return Run(node, worldPlace, Curved, control, to, duration, ease);
}

Routine Auto::Shake(Target node, Vec3 amount, float duration) {
  if (!node) co_return;
  const Vec3 rest = node->Position();
  for (; duration > 0; duration -= engine::StepSeconds) {
    engine::Chance& chance = engine::Chance::Looks();
    const float x = chance.Range(-amount.x, amount.x), y = chance.Range(-amount.y, amount.y);
    node->SetPosition(rest + Vec3(x, y, chance.Range(-amount.z, amount.z)));
    co_await engine::NextFrame();
    if (!node) co_return;
  }
  node->SetPosition(rest);
}
Routine Auto::Shake(Target node, float amount, float duration) {
  return Shake(node, Vec3(amount, amount, amount), duration);
}

Routine Auto::Wait(float duration) {
  if (duration > 0) co_await engine::Seconds(duration);
}
Routine Auto::WaitUntil(std::function<bool()> predicate) { co_await engine::Until(std::move(predicate)); }

float Auto::Wave(float duration, float from, float to, float offsetPercent) {
  const float turns = float(std::fmod(engine::Loop::Instance()->Now() / duration, 1.0)) + offsetPercent;
  const float half = (to - from) * 0.5f;
  return from + half + half * std::sin(2 * engine::Pi * turns);
}
Vec3 Auto::Wave(float duration, Vec3 from, Vec3 to, float offsetPercent) {
  return Lerp(from, to, Wave(duration, 0, 1, offsetPercent));
}

float Auto::Loop(float duration, float from, float to, float offsetPercent) {
  const double turns = engine::Loop::Instance()->Now() / duration + offsetPercent;
  return Lerp(from, to, float(turns - std::floor(turns)));
}
Vec3 Auto::Loop(float duration, Vec3 from, Vec3 to, float offsetPercent) {
  return Lerp(from, to, Loop(duration, 0, 1, offsetPercent));
}

}  // namespace game
