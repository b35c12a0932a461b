// Draws the scene: walks the tree once for each camera and puts what is visible into the draw list.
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

// Leads from a flat space to the pixels of what is drawn to.
struct Plane {
  Vec2 X, Y, Origin;
  Vec2 At(Vec2 place) const { return Origin + X * place.x + Y * place.y; }
};

class Painter {
 public:
  explicit Painter(Renderer& renderer) : _renderer(renderer), _pages(renderer), _glyphs(renderer) {
    FollowWindow();
    ShowAnew();
  }

  // The window may have another size now. Told at the beginning of each step, so that everything has its new
  // place when it is drawn.
  void FollowWindow();

  // Draws what all live cameras see, the hindmost first, and shows it. What looks like the last picture isn't
  // drawn again, and what has moved too little to be seen waits for some frames.
  void DrawFrame();
  // The window may have lost what it showed.
  void ShowAnew();
  // The graphics card has lost everything.
  void Reset();
  // Draws without showing it, for pictures that are read back.
  void Draw();
  // Makes a picture of what a camera sees, as big as the screen. It keeps until the name is used again.
  Picture Photograph(std::string_view name, const Camera& camera);

  PicturePages& Pages() { return _pages; }

  // For components while they draw. Everything lies at the layer, order and depth of a node.
  const PicturePages::Place& Find(Picture picture) { return _pages.Get(picture); }
  GlyphAtlas& Glyphs() { return _glyphs; }
  // From the node's own space to pixels, turned cards drawn flat; and from the world.
  Plane PlaneOf(const Node& node) const;
  Plane PlaneOfWorld() const { return {{_pixelsPerUnit, 0}, {0, -_pixelsPerUnit}, _origin}; }
  // Whether any of a rectangle of pixels would be seen.
  bool Sees(Vec2 min, Vec2 max) const;
  // Room for quads: fill in the corners of each, going around. They lie that much above the node's order.
  Vertex* AddQuads(const Node& node, Texture page, int count, int above = 0) {
    DrawPlace place = PlaceOf(node);
    place.Order += above;
    return _next.List.AddQuads(place, page, count);
  }
  void AddTriangles(const Node& node, Texture page, std::span<const Vertex> vertices,
                    std::span<const uint16_t> indices) {
    _next.List.AddTriangles(PlaceOf(node), page, vertices, indices);
  }
  const DesignScale& Design() const { return _state.Design; }

  // For components before their node's tree is drawn; it holds for the node and all below it.
  // Draws only inside a rectangle of the node's space.
  void Clip(const Node& node, const Rect& area);
  // Sorts all of it as one thing at the node's layer, order and depth.
  void Group(const Node& node);
  void SetDesign(const DesignScale& design) { _state.Design = design; }

 private:
  struct State {
    PixelRect Clip;
    bool Clipped = false;
    bool Grouped = false;  // inside a group the layers only sort
    bool Hidden = false;
    DesignScale Design;
  };

  static DrawPlace PlaceOf(const Node& node) { return {node.Layer, node.Order, node.World()[3].z}; }
  void Collect();
  void DrawCollected();
  bool LooksAsBefore();
  void AddCamera(const Camera& camera);
  void DrawTree(const Node& node);
  void DrawNode(const Node& node, uint8_t hooks);
  void Run(const Node& node, uint8_t hook, void (Component::*draw)(Painter&));

  Renderer& _renderer;
  PicturePages _pages;
  GlyphAtlas _glyphs;
  // What the last picture was made of, and what the next one is.
  struct Seen {
    DrawList List;
    Color Background;
    int PageChanges = 0;
  };
  Seen _shown, _next;
  int _unsettled = 0;  // frames that are drawn in any case
  int _waited = 0;     // frames in which something moved too little to be seen
  State _state;
  int _groups = 0;
  uint32_t _layers = 0;
  float _pixelsPerUnit = 1;
  Vec2 _origin{0, 0};  // the world's origin in pixels
};

}  // namespace engine
