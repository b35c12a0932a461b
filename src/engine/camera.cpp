#include "engine/camera.h"

#include "engine/fields.h"
#include "engine/per_run.h"

namespace engine {
namespace {
const Register<Camera> registered{"Camera"};
std::vector<Camera*> liveCameras;
PerRun<PixelSize> windowSize{{1080, 1920}};
}  // namespace

void Camera::Describe(Fields& fields) {
  fields("HalfHeight", HalfHeight);
  fields("Layers", Layers);
  fields("Background", Background);
}

void Camera::OnEnabled() { liveCameras.push_back(this); }
void Camera::OnDisabled() { std::erase(liveCameras, this); }

float Camera::Aspect() const { return float(windowSize->Width) / float(windowSize->Height); }

Vec2 Camera::ToWorld(Vec2 pixels) const {
  return PointAt(pixels / Vec2(windowSize->Width, windowSize->Height));
}

Vec2 Camera::ToScreen(Vec2 world) const {
  const Vec2 offset = (world - Vec2(Host().WorldPosition())) / Vec2(Width(), Height());
  return (offset + 0.5f) * Vec2(windowSize->Width, windowSize->Height);
}

Vec2 Camera::PointAt(Vec2 fraction) const {
  return Vec2(Host().WorldPosition()) + (fraction - 0.5f) * Vec2(Width(), Height());
}

uint32_t Camera::LayerMask() const {
  uint32_t mask = Layers.empty() ? ~0u : 0;
  for (Layer layer : Layers) mask |= 1u << int(layer);
  return mask;
}

const std::vector<Camera*>& Camera::FromBackToFront() {
  static std::vector<Camera*> cameras;  // static, to reuse its memory
  const auto isBehind = [](const Camera* a, const Camera* b) {
    const Node &left = a->Host(), &right = b->Host();
    return left.Layer != right.Layer ? left.Layer < right.Layer : left.Order < right.Order;
  };
  cameras.clear();
  for (Camera* camera : liveCameras)
    cameras.insert(std::upper_bound(cameras.begin(), cameras.end(), camera, isBehind), camera);
  return cameras;
}

PixelSize Camera::WindowSize() { return windowSize; }
void Camera::SetWindowSize(PixelSize size) {
  if (size.HasArea()) windowSize = size;
}

}  // namespace engine
