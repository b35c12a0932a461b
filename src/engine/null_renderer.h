// A renderer that draws nothing and counts calls, for tests and for playing without a screen.
#pragma once

#include <unordered_map>

#include "engine/renderer.h"

namespace engine {

class NullRenderer : public Renderer {
 public:
  explicit NullRenderer(PixelSize size = {1080, 1920}) : _window(size), _screen(size) {}

  // Number of draw calls and triangles since the last Present.
  int DrawCallCount = 0;
  int TriangleCount = 0;

  PixelSize Size() const override { return _target == Texture::None ? _screen : _pages.at(_target); }
  PixelSize WindowSize() const override { return _window; }
  void SetRenderSize(PixelSize size) override {
    const bool possible =
        size != PixelSize{} && size.Width <= MaxTextureSize && size.Height <= MaxTextureSize;
    _screen = possible ? size : _window;
  }
  bool HasPixels() const override { return false; }
  Texture CreatePage(PixelSize size) override {
    const Texture page{++_last};
    _pages[page] = size;
    return page;
  }
  Texture CreatePage(const Image& image) override { return CreatePage(PixelSize{image.Width, image.Height}); }
  Texture CreateTarget(PixelSize size) override { return CreatePage(size); }
  void Destroy(Texture page) override { _pages.erase(page); }
  void SetTarget(Texture target) override { _target = target; }
  void Clear(Color color) override {}
  void SetClip(const PixelRect* clip) override {}
  void Draw(Texture page, std::span<const Vertex> vertices, std::span<const int> indices) override {
    ++DrawCallCount;
    TriangleCount += int(indices.size() / 3);
  }
  void Present() override { DrawCallCount = TriangleCount = 0; }
  Image Read() override { return Image(Size().Width, Size().Height); }

  Image Read(Texture page, PixelRect part) override { return Image(part.Width, part.Height); }
  void Reset() override { _pages.clear(); }

  size_t PageCount() const { return _pages.size(); }
  int64_t PageBytes() const {
    int64_t bytes = 0;
    for (const auto& [page, size] : _pages) bytes += int64_t{4} * size.Width * size.Height;
    return bytes;
  }

 private:
  void CopyToPage(Texture page, int x, int y, const Image& image) override {}

  static constexpr int MaxTextureSize = 16384;  // the limit of most graphics cards

  PixelSize _window, _screen;
  Texture _target = Texture::None;
  std::unordered_map<Texture, PixelSize> _pages;
  uint32_t _last = 0;
};

}  // namespace engine
