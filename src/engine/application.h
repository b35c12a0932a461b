// The program around the game loop: window, sound, files, input and time.
#pragma once

#include <filesystem>
#include <functional>
#include <memory>
#include <string>

#include "engine/files.h"
#include "engine/http.h"
#include "engine/loop.h"
#include "engine/painter.h"
#include "engine/per_run.h"
#include "engine/renderer.h"
#include "engine/sound.h"
#include "engine/touch.h"
#include "engine/web_socket.h"

union SDL_Event;
struct SDL_KeyboardEvent;

namespace engine {

// One run of the game. Everything that belongs to it ends with this object, so another run can follow in the
// same process.
class Application : public SingleInstance<Application> {
 public:
  struct Options {
    std::string Title;
    // Size of the window.
    PixelSize Size{540, 960};
    // Scales the window to suit the display, keeping its aspect ratio. `Size` is then the size for a full HD
    // display.
    bool FitsDisplay = false;
    // Large pictures that are needed first. They are read while the system opens the window.
    std::vector<std::string> PreloadedPictures;
    // Whether to open a window and play sound. Everything else also works without them.
    bool HasScreen = true;
    // Folder for the player's data; empty for the default.
    std::filesystem::path DataFolder;
    // File with the trusted root certificates; empty to use the system's certificates.
    std::filesystem::path Certificates;
    // Game time in seconds after which the run ends automatically; 0 for no limit.
    double TimeLimit = 0;
  };

  // Throws an exception if no window can be opened.
  explicit Application(const Options& options);
  ~Application();

  // Runs the game until the player quits or the game ends itself.
  void Run();
  // Ends the run after this step.
  void End() { _ended = true; }
  // Loads a large picture in advance, on another thread. The picture is unloaded again if it isn't drawn
  // within a few seconds.
  static void Preload(Picture picture);
  // Opens a page in the player's browser. Does nothing if the address is empty.
  static void OpenInBrowser(const std::string& address);
  // Whether OpenInBrowser opens pages. False for simulated servers, because their pages don't exist.
  static inline PerRun<bool> CanOpenPages{true};
  // Shows a system message box and waits until the player closes it. It works even if the game can't
  // continue.
  static void ShowMessage(const std::string& title, const std::string& text);
  // Pauses the game when it goes to the background, or resumes it in the foreground. No game steps run in the
  // background.
  void Pause(bool paused);
  // Called before the game returns to the foreground. If it returns false, the game stays paused and calls it
  // again within half a second.
  std::function<bool()> CanResume;
  // Handles an event from the system. Tests call this directly, because some versions of SDL drop text events
  // that don't come from the system.
  void HandleEvent(const SDL_Event& event);

  engine::Painter& Painter() { return _painter; }
  // Sets the size at which the game is rendered. The result is then scaled to the window.
  void SetRenderSize(PixelSize size) { _renderer->SetRenderSize(size); }
  PixelSize RenderSize() const { return _renderer->Size(); }

 private:
  void HandleEvents();
  void UpdateSuspension();
  void WaitForEvent();
  void HandleKey(const SDL_KeyboardEvent& key);
  void ShowKeyboard(bool open, const Rect& area);
  // Reports a touch to the game. `fraction`: position as a fraction of the window's width and height, from
  // the upper left.
  void ReportTouch(int64_t finger, TouchPhase phase, Vec2 fraction);
  Vec2 ToPixels(Vec2 fraction) const;

  DiskFiles _files;
  CurlHttp _http;
  CurlWebSockets _sockets{_http};
  PicturePages::PreloadedImages _preloadedPictures;
  std::unique_ptr<Sound> _sound;
  std::unique_ptr<Renderer> _renderer;
  engine::Painter _painter;
  Loop _loop;
  uint64_t _endFrame;
  bool _paused = false;
  bool _isSuspended = false;  // whether sound and touches are paused
  bool _isResumePending = false;
  bool _ended = false;
};

}  // namespace engine
