#include "engine/painter.h"

#include <limits>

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

PixelRect ToPixels(Vec2 min, Vec2 max) {
  const int left = int(std::lround(min.x)), top = int(std::lround(min.y));
  return {left, top, int(std::lround(max.x)) - left, int(std::lround(max.y)) - top};
}

// Returns the area that both rectangles cover. If there is none, its width or height isn't positive.
PixelRect Intersection(const PixelRect& a, const PixelRect& b) {
  const int left = std::max(a.X, b.X), right = std::min(a.X + a.Width, b.X + b.Width);
  const int top = std::max(a.Y, b.Y), bottom = std::min(a.Y + a.Height, b.Y + b.Height);
  return {left, top, right - left, bottom - top};
}

}  // namespace

void Painter::FitToWindow() {
  _renderer.FitToWindow();
  Camera::SetWindowSize(_renderer.WindowSize());
}

void Painter::DrawFrame() {
  Collect();
  const float change = ChangeSinceShown();
  if (change > 0 && change < MinVisibleMovement && _skippedFrames < MaxSkippedFrames)
    ++_skippedFrames;
  else if (change > 0)
    ShowNextFrame();
  _pages.EndFrame();
  _glyphs.EndFrame();
  if (!_renderer.HasPixels()) return;
  // Loads what may be needed later, now that the frame is on the screen.
  _pages.WarmUp();
  _glyphs.WarmUp(DesignUnitPixels(_renderer.Size()));
}

// Returns how far the contents of the next frame have moved since the one that is shown, in pixels; infinity
// if anything else has changed, or if the frame must be drawn in any case.
float Painter::ChangeSinceShown() const {
  const bool isSame = _next.Background == _shown.Background && _next.PageUpdates == _shown.PageUpdates;
  if (_forcedFrames > 0 || !isSame) return std::numeric_limits<float>::infinity();
  return _next.List.MaxVertexDistance(_shown.List);
}

void Painter::ShowNextFrame() {
  DrawCollected();
  _renderer.Present();
  std::swap(_shown, _next);
  _skippedFrames = 0;
  if (_forcedFrames > 0) --_forcedFrames;
}

void Painter::ForceRedraw() { _forcedFrames = ResizeFrames; }

void Painter::Reset() {
  _pages.Clear();
  _glyphs.Clear();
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
    AddViewOf(*cameras[i]);
    list.EndGroup();
  }
  list.Sort(_renderer.Size());
  _next.Background = cameras.empty() ? Color{0, 0, 0, 1} : cameras.front()->Background;
  _next.PageUpdates = _renderer.PageUpdates();
}

Picture Painter::CaptureView(std::string_view name, const Camera& camera) {
  const PixelSize size = _renderer.Size();
  const Texture target = _renderer.CreateTarget(size);
  _next.List.Clear();  // nothing is lost: the list is only needed while a frame is drawn
  AddViewOf(camera);
  _next.List.Sort(size);
  _renderer.SetTarget(target);
  _renderer.Clear(camera.Background);
  _next.List.Draw(_renderer);
  Image image = _renderer.Read();
  _renderer.SetTarget(Texture::None);
  _renderer.Destroy(target);
  return Picture::FromImage(name, std::move(image));
}

void Painter::AddViewOf(const Camera& camera) {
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

  // The hooks change the state for this node and its descendants: they may clip, group or hide them.
  const State outerState = _state;
  const int outerGroupCount = _openGroupCount;
  RunDrawHooks(node, DrawTreeHook, &Component::OnDrawTree);
  if (!_state.Hidden) DrawNode(node, hooks);
  for (; _openGroupCount > outerGroupCount; --_openGroupCount) _next.List.EndGroup();
  _state = outerState;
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
  clip = Intersection(clip, ToPixels(glm::min(a, b), glm::max(a, b)));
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
