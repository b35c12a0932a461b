#include "engine/painter.h"

#include "engine/guard.h"
#include "engine/loop.h"

namespace engine {
namespace {

// To save power, movements of less than MinVisibleMovement pixels may be drawn up to MaxSkippedFrames frames
// late.
constexpr float MinVisibleMovement = 0.25f;
constexpr int MaxSkippedFrames = 3;

// Number of frames to draw after the window has changed, even if nothing moves. The operating system shows
// the window from several buffers in turn, and some of them may still have the old size.
constexpr int ResizeFrames = 10;

// Returns the size of one unit of the screen designs, in pixels. A phone is 7 units wide, and a tablet 11.5
// units tall.
float DesignUnitPixels(PixelSize screen) {
  return std::min(float(screen.Width) / 7, float(screen.Height) / 11.5f);
}

}  // namespace

void Painter::FitToWindow() {
  _renderer.FitToWindow();
  Camera::SetWindowSize(_renderer.WindowSize());
}

void Painter::DrawFrame() {
  Collect();
  if (!IsUnchanged()) {
    DrawCollected();
    _renderer.Present();
    std::swap(_shown, _next);
    _skippedFrames = 0;
  }
  _pages.Trim();
  _glyphs.Trim();
  if (!_renderer.HasPixels()) return;
  _pages.WarmUp();
  _glyphs.WarmUp(DesignUnitPixels(_renderer.Size()));
}

bool Painter::IsUnchanged() {
  if (_forcedFrames > 0) {
    --_forcedFrames;
    return false;
  }
  if (_next.Background != _shown.Background || _next.PageUpdates != _shown.PageUpdates) return false;
  const float distance = _next.List.MaxVertexDistance(_shown.List);
  return distance == 0 || (distance < MinVisibleMovement && ++_skippedFrames <= MaxSkippedFrames);
}

void Painter::ForceRedraw() { _forcedFrames = ResizeFrames; }

void Painter::Reset() {
  _pages.Clear();
  _glyphs.RemoveUnused(0);
  _renderer.Reset();
  ForceRedraw();
}

void Painter::Draw() {
  Collect();
  DrawCollected();
}

void Painter::DrawCollected() {
  _renderer.Clear(_next.Background);
  _next.List.Draw(_renderer);
}

// Adds the views of all cameras to the draw list, from back to front. Each view is a group, so that the
// contents of two views don't mix.
void Painter::Collect() {
  const std::vector<Camera*>& cameras = Camera::FromBackToFront();
  DrawList& list = _next.List;
  list.Clear();
  for (size_t i = 0; i < cameras.size(); ++i) {
    list.BeginGroup({.Order = int(i)});
    AddCamera(*cameras[i]);
    list.EndGroup();
  }
  list.Sort();
  _next.Background = cameras.empty() ? Color{0, 0, 0, 1} : cameras.front()->Background;
  _next.PageUpdates = _renderer.PageUpdates;
}

Picture Painter::CaptureView(std::string_view name, const Camera& camera) {
  const PixelSize size = _renderer.Size();
  const Texture target = _renderer.CreateTarget(size);
  _next.List.Clear();
  AddCamera(camera);
  _next.List.Sort();
  _renderer.SetTarget(target);
  _renderer.Clear(camera.Background);
  _next.List.Draw(_renderer);
  Image image = _renderer.Read();
  _renderer.SetTarget(Texture::None);
  _renderer.Destroy(target);
  return Picture::FromImage(name, std::move(image));
}

void Painter::AddCamera(const Camera& camera) {
  const PixelSize size = _renderer.Size();
  const Vec3 position = camera.Host().WorldPosition();
  _pixelsPerUnit = float(size.Height) / (2 * camera.HalfHeight);
  _origin = Vec2(float(size.Width) / 2 - position.x * _pixelsPerUnit,
                 float(size.Height) / 2 + position.y * _pixelsPerUnit);
  _layerMask = camera.LayerMask();
  _state = {{0, 0, size.Width, size.Height}};
  for (const auto& root : Loop::Instance()->Roots()) DrawTree(*root);
}

void Painter::DrawTree(const Node& node) {
  if (!node.Active()) return;
  uint8_t hooks = 0;
  for (const auto& component : node.Components())
    if (component->_live) hooks |= component->_hooks;
  if (!(hooks & DrawTreeHook)) return DrawNode(node, hooks);

  const State before = _state;
  const int groups = _openGroupCount;
  RunDrawHooks(node, DrawTreeHook, &Component::OnDrawTree);
  if (!_state.Hidden) DrawNode(node, hooks);
  for (; _openGroupCount > groups; --_openGroupCount) _next.List.EndGroup();
  _state = before;
  _next.List.SetClip(_state.Clipped ? &_state.Clip : nullptr);
}

void Painter::DrawNode(const Node& node, uint8_t hooks) {
  if (hooks & DrawHook && (_state.Grouped || _layerMask >> int(node.Layer) & 1))
    RunDrawHooks(node, DrawHook, &Component::OnDraw);
  node.ForEachChild([this](const Node& child) { DrawTree(child); });
}

void Painter::RunDrawHooks(const Node& node, uint8_t hook, void (Component::*draw)(Painter&)) {
  for (const auto& component : node.Components())
    if (component->_live && component->_hooks & hook)
      RunGuarded("OnDraw", *component, [&] { ((*component).*draw)(*this); });
}

Transform2D Painter::TransformOf(const Node& node) const {
  const Matrix& m = node.World();
  return {Vec2(m[0].x, -m[0].y) * _pixelsPerUnit, Vec2(m[1].x, -m[1].y) * _pixelsPerUnit,
          _origin + Vec2(m[3].x, -m[3].y) * _pixelsPerUnit};
}

bool Painter::IsVisible(Vec2 min, Vec2 max) const {
  const PixelRect& clip = _state.Clip;
  return max.x > float(clip.X) && max.y > float(clip.Y) && min.x < float(clip.X + clip.Width) &&
         min.y < float(clip.Y + clip.Height);
}

void Painter::Clip(const Node& node, const Rect& area) {
  const Transform2D transform = TransformOf(node);
  const Vec2 a = transform.At(area.Min), b = transform.At(area.Max);
  PixelRect& clip = _state.Clip;
  const int left = std::max(clip.X, int(std::lround(std::min(a.x, b.x))));
  const int top = std::max(clip.Y, int(std::lround(std::min(a.y, b.y))));
  const int right = std::min(clip.X + clip.Width, int(std::lround(std::max(a.x, b.x))));
  const int bottom = std::min(clip.Y + clip.Height, int(std::lround(std::max(a.y, b.y))));
  clip = {left, top, right - left, bottom - top};
  _state.Clipped = true;
  if (clip.Width <= 0 || clip.Height <= 0)
    _state.Hidden = true;
  else
    _next.List.SetClip(&clip);
}

void Painter::Group(const Node& node) {
  if (!_state.Grouped && !(_layerMask >> int(node.Layer) & 1)) _state.Hidden = true;
  _state.Grouped = true;
  _next.List.BeginGroup(DrawOrderOf(node));
  ++_openGroupCount;
}

}  // namespace engine
