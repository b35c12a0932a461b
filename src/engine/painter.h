// Draws the scene: walks the tree once per camera and adds everything visible to the draw list.
#pragma once

#include <string_view>

#include "engine/camera.h"
#include "engine/design_space.h"
#include "engine/draw_list.h"
#include "engine/glyph_atlas.h"
#include "engine/node.h"
#include "engine/picture_pages.h"
#include "engine/renderer.h"

namespace engine {

// Maps positions in a two-dimensional space to pixels of the render target.
struct Transform2D {
  Vec2 X, Y, Origin;
  Vec2 At(Vec2 point) const { return Origin + X * point.x + Y * point.y; }
};

class Painter {
 public:
  explicit Painter(Renderer& renderer) : _renderer(renderer), _pages(renderer), _glyphs(renderer) {
    FitToWindow();
    ForceRedraw();
  }

  // Adapts to the window's current size. Called at the beginning of each step, so that the scene can be
  // rearranged before it is drawn.
  void FitToWindow();

  // Draws and shows the views of all live cameras, starting with the rearmost one. Skips the frame if it
  // looks like the previous one. If something has moved, but too little to be visible, drawing is delayed for
  // a few frames.
  void DrawFrame();
  // Forces the next few frames to be drawn. Call this if the window may have lost its contents.
  void ForceRedraw();
  // Recreates the renderer after the graphics context was lost. Pictures and glyphs are loaded again when
  // they are drawn.
  void Reset();
  // Draws without showing the result, for images that are read back.
  void Draw();
  // Creates a picture of a camera's view, as large as the screen. If a picture with this name already exists,
  // replaces its content with the new view.
  Picture CaptureView(std::string_view name, const Camera& camera);

  PicturePages& Pages() { return _pages; }

  // --- Functions for Component::OnDraw ---

  const PicturePages::LoadedPicture& Find(Picture picture) { return _pages.Get(picture); }
  GlyphAtlas& Glyphs() { return _glyphs; }
  // Return the transform to pixels, from the node's own space or from the world. Perspective is ignored.
  Transform2D TransformOf(const Node& node) const;
  Transform2D WorldTransform() const { return {{_pixelsPerUnit, 0}, {0, -_pixelsPerUnit}, _origin}; }
  // Whether any part of a rectangle of pixels would be visible.
  bool IsVisible(Vec2 min, Vec2 max) const;
  // Adds quads at the layer, order and depth of the node. Returns their vertices, which must be filled in
  // before anything else is added. The four corners of each quad are listed in order around it.
  // `orderOffset`: added to the node's order.
  Vertex* AddQuads(const Node& node, Texture page, int count, int orderOffset = 0) {
    DrawOrder order = DrawOrderOf(node);
    order.Order += orderOffset;
    return _next.List.AddQuads(order, page, count);
  }
  void AddTriangles(const Node& node, Texture page, std::span<const Vertex> vertices,
                    std::span<const uint16_t> indices) {
    _next.List.AddTriangles(DrawOrderOf(node), page, vertices, indices);
  }
  const DesignScale& Design() const { return _state.Design; }

  // --- Functions for Component::OnDrawTree ---

  // Clips the node and its descendants to a rectangle in the node's space.
  void Clip(const Node& node, const Rect& area);
  // Draws the node and its descendants together, at the layer, order and depth of the node.
  void Group(const Node& node);
  // Sets the scale of text and of the edges of nine-slices, for the node being drawn and its descendants.
  void SetDesignScale(const DesignScale& design) { _state.Design = design; }

 private:
  struct State {
    PixelRect Clip;
    bool Clipped = false;
    bool Grouped = false;  // inside a group, layers affect the order, but not the visibility
    bool Hidden = false;   // whether nothing of the current node and its descendants is visible
    DesignScale Design;
  };

  static DrawOrder DrawOrderOf(const Node& node) { return {node.Layer, node.Order, node.World()[3].z}; }
  void Collect();
  void DrawCollected();
  void ShowNextFrame();
  float ChangeSinceShown() const;
  void AddViewOf(const Camera& camera);
  void DrawTree(const Node& node);
  void DrawNode(const Node& node, uint8_t hooks);
  void RunDrawHooks(const Node& node, uint8_t hook, void (Component::*draw)(Painter&));

  Renderer& _renderer;
  PicturePages _pages;
  GlyphAtlas _glyphs;
  // Visible content of a frame. The last frame that was shown and the next one are kept, to compare them.
  struct FrameContent {
    DrawList List;
    Color Background;
    int PageUpdates = 0;
  };
  FrameContent _shown, _next;
  int _forcedFrames = 0;
  int _skippedFrames = 0;  // frames skipped because something moved too little to be visible
  State _state;
  int _openGroupCount = 0;
  uint32_t _layerMask = 0;
  float _pixelsPerUnit = 1;
  Vec2 _origin{0, 0};  // the world's origin in pixels
};

}  // namespace engine
