#include "engine/renderer.h"

#include <SDL.h>

#include <cstddef>
#include <vector>

#include "engine/assets.h"
#include "engine/guard.h"

namespace engine {
namespace {

static_assert(sizeof(Vertex) == sizeof(SDL_Vertex) &&
              offsetof(Vertex, Color) == offsetof(SDL_Vertex, color) &&
              offsetof(Vertex, TexCoord) == offsetof(SDL_Vertex, tex_coord));

SDL_BlendMode PremultipliedBlend() {
  return SDL_ComposeCustomBlendMode(SDL_BLENDFACTOR_ONE, SDL_BLENDFACTOR_ONE_MINUS_SRC_ALPHA,
                                    SDL_BLENDOPERATION_ADD, SDL_BLENDFACTOR_ONE,
                                    SDL_BLENDFACTOR_ONE_MINUS_SRC_ALPHA, SDL_BLENDOPERATION_ADD);
}

class SdlRenderer : public Renderer {
 public:
  SdlRenderer(SDL_Window* window, SDL_Renderer* renderer, Uint32 flags)
      : _window(window), _renderer(renderer), _flags(flags) {
    SDL_SetRenderDrawBlendMode(renderer, PremultipliedBlend());
  }

  ~SdlRenderer() override {
    for (SDL_Texture* texture : _textures)
      if (texture) SDL_DestroyTexture(texture);
    SDL_DestroyRenderer(_renderer);
    SDL_DestroyWindow(_window);
    SDL_QuitSubSystem(SDL_INIT_VIDEO);
  }

  PixelSize Size() const override {
    PixelSize size;
    if (SDL_Texture* target = SDL_GetRenderTarget(_renderer))
      SDL_QueryTexture(target, nullptr, nullptr, &size.Width, &size.Height);
    else
      SDL_GetRendererOutputSize(_renderer, &size.Width, &size.Height);
    return size;
  }

  PixelSize WindowSize() const override {
    PixelSize size;
    SDL_GetWindowSizeInPixels(_window, &size.Width, &size.Height);
    return size;
  }

  void SetRenderSize(PixelSize size) override {
    _lastWindowSize = WindowSize();
    _renderScale = float(size.Width) / float(_lastWindowSize.Width);
    CreateScreenTexture(size);
  }

  void FitToWindow() override {
    const PixelSize window = WindowSize();
    if (_screenTexture == Texture::None || !window.HasArea() ||
        window == std::exchange(_lastWindowSize, window))
      return;
    CreateScreenTexture({int(float(window.Width) * _renderScale), int(float(window.Height) * _renderScale)});
  }

  bool HasPixels() const override { return true; }

  // Creates a transparent page by clearing it on the graphics card, instead of sending many empty pixels
  // there.
  Texture CreatePage(PixelSize size) override {
    SDL_Texture* const before = SDL_GetRenderTarget(_renderer);
    const Texture page = Create(size, SDL_TEXTUREACCESS_TARGET);
    SetTarget(page);
    Clear({0, 0, 0, 0});
    SDL_SetRenderTarget(_renderer, before);
    return page;
  }

  Texture CreatePage(const Image& image) override {
    const Texture page = Create({image.Width, image.Height}, SDL_TEXTUREACCESS_STATIC);
    if (page != Texture::None) Update(page, 0, 0, image);
    return page;
  }

  Texture CreateTarget(PixelSize size) override {
    const Texture target = Create(size, SDL_TEXTUREACCESS_TARGET);
    if (target != Texture::None) SDL_SetTextureBlendMode(Get(target), SDL_BLENDMODE_NONE);
    return target;
  }

  void Destroy(Texture page) override {
    if (page == Texture::None) return;
    SDL_Texture*& texture = _textures[uint32_t(page) - 1];
    SDL_DestroyTexture(texture);
    texture = nullptr;
  }

  void SetTarget(Texture target) override {
    SDL_SetRenderTarget(_renderer, Get(target == Texture::None ? _screenTexture : target));
    SDL_RenderSetClipRect(_renderer, nullptr);
  }

  void Clear(Color color) override {
    const VertexColor c(color);
    SDL_SetRenderDrawColor(_renderer, c.R, c.G, c.B, c.A);
    SDL_RenderClear(_renderer);
  }

  void SetClip(const PixelRect* clip) override {
    if (!clip) {
      SDL_RenderSetClipRect(_renderer, nullptr);
      return;
    }
    const SDL_Rect rect{clip->X, clip->Y, clip->Width, clip->Height};
    SDL_RenderSetClipRect(_renderer, &rect);
  }

  void Draw(Texture page, std::span<const Vertex> vertices, std::span<const int> indices) override {
    SDL_RenderGeometry(_renderer, Get(page), reinterpret_cast<const SDL_Vertex*>(vertices.data()),
                       int(vertices.size()), indices.data(), int(indices.size()));
  }

  void Present() override {
    if (_screenTexture != Texture::None) {
      SDL_SetRenderTarget(_renderer, nullptr);
      SDL_RenderCopy(_renderer, Get(_screenTexture), nullptr, nullptr);
    }
    SDL_RenderPresent(_renderer);
    SetTarget(Texture::None);  // the next frame is drawn to the screen texture again, if there is one
  }

  Image Read() override {
    const PixelSize size = Size();
    Image image(size.Width, size.Height);
    SDL_RenderReadPixels(_renderer, nullptr, SDL_PIXELFORMAT_RGBA32, image.Pixels.data(), size.Width * 4);
    return image;
  }

  Image Read(Texture page, PixelRect part) override {
    SDL_Texture* const before = SDL_GetRenderTarget(_renderer);
    const Texture copy = CreateTarget({part.Width, part.Height});
    SetTarget(copy);
    Clear({0, 0, 0, 0});
    const SDL_Rect from{part.X, part.Y, part.Width, part.Height};
    SDL_RenderCopy(_renderer, Get(page), &from, nullptr);
    Image image = Read();
    SDL_SetRenderTarget(_renderer, before);
    Destroy(copy);
    return image;
  }

  // Recreates the whole renderer, because some systems lose the shaders along with the textures.
  void Reset() override {
    const PixelSize screen = Size();
    SDL_DestroyRenderer(_renderer);
    std::ranges::fill(_textures, nullptr);
    _renderer = SDL_CreateRenderer(_window, -1, _flags);
    if (!_renderer) return ReportFailure("Renderer", SDL_GetError());
    SDL_SetRenderDrawBlendMode(_renderer, PremultipliedBlend());
    if (std::exchange(_screenTexture, Texture::None) != Texture::None) CreateScreenTexture(screen);
  }

 private:
  void CopyToPage(Texture page, int x, int y, const Image& image) override {
    const SDL_Rect area{x, y, image.Width, image.Height};
    SDL_UpdateTexture(Get(page), &area, image.Pixels.data(), image.Width * 4);
  }

  SDL_Texture* Get(Texture page) const {
    return page == Texture::None ? nullptr : _textures[uint32_t(page) - 1];
  }

  Texture Create(PixelSize size, SDL_TextureAccess access) {
    SDL_Texture* texture =
        SDL_CreateTexture(_renderer, SDL_PIXELFORMAT_RGBA32, access, size.Width, size.Height);
    if (!texture) {
      ReportFailure("Renderer", SDL_GetError());
      return Texture::None;
    }
    SDL_SetTextureBlendMode(texture, PremultipliedBlend());
    SDL_SetTextureScaleMode(texture, SDL_ScaleModeLinear);
    _textures.push_back(texture);
    return Texture(_textures.size());
  }

  void CreateScreenTexture(PixelSize size) {
    Destroy(_screenTexture);
    _screenTexture = size == PixelSize{} ? Texture::None : CreateTarget(size);
    SetTarget(Texture::None);
  }

  SDL_Window* _window;
  SDL_Renderer* _renderer;
  const Uint32 _flags;
  std::vector<SDL_Texture*> _textures;
  Texture _screenTexture = Texture::None;
  PixelSize _lastWindowSize;  // size of the window for which `_screenTexture` was made
  float _renderScale = 1;     // width of `_screenTexture`, relative to the window
};

void SetIcon(SDL_Window* window) {
  auto icon = Image::Load(AssetsFolder() / "pictures/half/loading/app_icon.qoi");
  if (!icon) return;
  SDL_Surface* surface = SDL_CreateRGBSurfaceWithFormatFrom(icon->Pixels.data(), icon->Width, icon->Height,
                                                            32, icon->Width * 4, SDL_PIXELFORMAT_RGBA32);
  SDL_SetWindowIcon(window, surface);
  SDL_FreeSurface(surface);
}

// Height of a window's title bar, and of system bars that some systems wrongly count as usable space.
constexpr int SystemBarsHeight = 70;

// Scales the size of a window to suit the display, keeping its aspect ratio. `size` is meant for a full HD
// display: it is scaled up for displays with more pixels, and down if the window wouldn't fit.
PixelSize FitOnDisplay(PixelSize size) {
  constexpr float fullHd = 1080;
  SDL_Rect usableArea;
  if (SDL_GetDisplayUsableBounds(0, &usableArea) != 0 || usableArea.h <= SystemBarsHeight) return size;
  const float part = std::min({std::max(1.0f, float(std::min(usableArea.w, usableArea.h)) / fullHd),
                               float(usableArea.w) / float(size.Width),
                               float(usableArea.h - SystemBarsHeight) / float(size.Height)});
  return {int(float(size.Width) * part), int(float(size.Height) * part)};
}

std::unique_ptr<Renderer> Open(const char* title, PixelSize size, bool fitsDisplay, Uint32 windowFlags,
                               Uint32 flags) {
  // Enables batching, which SDL disables by default if a hint chooses the render driver.
  SDL_SetHint(SDL_HINT_RENDER_BATCHING, "1");
  // Keeps SDL from asking the desktop to turn off its effects, such as transparency, for all windows.
  SDL_SetHint(SDL_HINT_VIDEO_X11_NET_WM_BYPASS_COMPOSITOR, "0");
  if (SDL_InitSubSystem(SDL_INIT_VIDEO) != 0) return nullptr;
  if (fitsDisplay) size = FitOnDisplay(size);
  SDL_Window* window = SDL_CreateWindow(title, SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED, size.Width,
                                        size.Height, windowFlags);
  SDL_Renderer* renderer = window ? SDL_CreateRenderer(window, -1, flags) : nullptr;
  if (!renderer) {
    if (window) SDL_DestroyWindow(window);
    SDL_QuitSubSystem(SDL_INIT_VIDEO);
    return nullptr;
  }
  if (*title) SetIcon(window);
  return std::make_unique<SdlRenderer>(window, renderer, flags);
}

uint8_t ToByte(float channel) { return uint8_t(std::clamp(channel, 0.0f, 1.0f) * 255.0f + 0.5f); }

}  // namespace

VertexColor::VertexColor(engine::Color color, bool additive)
    : R(ToByte(color.R * color.A)),
      G(ToByte(color.G * color.A)),
      B(ToByte(color.B * color.A)),
      A(additive ? 0 : ToByte(color.A)) {}

std::unique_ptr<Renderer> Renderer::CreateForWindow(const std::string& title, PixelSize size,
                                                    bool fitsDisplay) {
  const auto open = [&] {
    return Open(title.c_str(), size, fitsDisplay, SDL_WINDOW_RESIZABLE | SDL_WINDOW_ALLOW_HIGHDPI,
                SDL_RENDERER_ACCELERATED | SDL_RENDERER_PRESENTVSYNC | SDL_RENDERER_TARGETTEXTURE);
  };
  auto renderer = open();
  if (!renderer) {  // some remote desktops only support EGL
    SDL_SetHint(SDL_HINT_VIDEO_X11_FORCE_EGL, "1");
    renderer = open();
  }
  if (!renderer) ReportFailure("Renderer", SDL_GetError());
  return renderer;
}

std::unique_ptr<Renderer> Renderer::CreateOffscreen(PixelSize size) {
  // Disables SDL's signal handlers. They would turn signals into events, which nothing handles here.
  SDL_SetHint(SDL_HINT_NO_SIGNAL_HANDLERS, "1");
  SDL_SetHint(SDL_HINT_VIDEODRIVER, "offscreen");
  SDL_SetHint(SDL_HINT_RENDER_DRIVER, "opengles2");
  auto renderer = Open("", size, false, SDL_WINDOW_HIDDEN, SDL_RENDERER_TARGETTEXTURE);
  if (!renderer) ReportFailure("Renderer", SDL_GetError());
  return renderer;
}

}  // namespace engine
