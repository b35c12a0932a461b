// The program around the loop: window, sound, files, input and time.
#pragma once

#include <filesystem>
#include <functional>
#include <memory>
#include <string>

#include "engine/files.h"
#include "engine/http.h"
#include "engine/loop.h"
#include "engine/pacer.h"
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
    // The window's size. Without a screen there is neither window nor sound, and all else goes on as usual.
    PixelSize Size{540, 960};
    // Makes it smaller, in the same shape, where the display has no room for it.
    bool FitsDisplay = false;
    // Big pictures that are seen first: they are read while the system opens the window.
    std::vector<std::string> FirstPictures;
    bool Screen = true;
    // Where the player's data is kept; empty for the usual place.
    std::filesystem::path DataFolder;
    // A file of certificates that servers are trusted by; empty for the system's.
    std::filesystem::path Certificates;
    // Ends by itself after that much game time; 0 never.
    double Seconds = 0;
  };

  // Throws when no window can be opened.
  explicit Application(const Options& options);
  ~Application();

  // Runs until the player or the game ends it.
  void Run();
  // Ends the run after this step.
  void End() { _ended = true; }
  // Reads a big picture on another thread, for who knows that it will be drawn within some seconds.
  static void ReadAhead(Picture picture);
  // Opens a page in the player's browser; nothing for an empty address.
  static void OpenAddress(const std::string& address);
  // Off where addresses lead nowhere: then no browser opens.
  static inline PerRun<bool> OpensPages{true};
  // Shows words that the player has to see even if the game can't go on, and waits until they were read.
  static void ShowMessage(const std::string& title, const std::string& text);
  // The player puts the game away, or comes back. While it is away no step is made.
  void Pause(bool paused);
  // Asked before the game comes back. While the answer is no, it stays away and asks again.
  std::function<bool()> MayComeBack;
  // What the system tells. Tests call it, too: not every SDL takes text events that it didn't make itself.
  void Handle(const SDL_Event& event);

  engine::Painter& Painter() { return _painter; }
  // Draws at this size and stretches the picture to the window, for wide displays.
  void SetScreenSize(PixelSize size) { _renderer->SetScreenSize(size); }
  // The size at which it draws now.
  PixelSize ScreenSize() const { return _renderer->Size(); }

 private:
  void ReadEvents();
  void RestWithGame();
  void StayAway();
  void Press(const SDL_KeyboardEvent& key);
  void ShowKeyboard(bool open, const Rect& area);
  // `part` is the place in parts of the window's width and height, from the upper left.
  void Touch(int64_t finger, TouchPhase phase, Vec2 part);
  Vec2 InPixels(Vec2 part) const;

  DiskFiles _files;
  CurlHttp _http;
  CurlWebSockets _sockets{_http};
  PicturePages::Early _firstPictures;
  std::unique_ptr<Sound> _sound;
  std::unique_ptr<Renderer> _renderer;
  engine::Painter _painter;
  Loop _loop;
  uint64_t _lastFrame;
  bool _paused = false;
  bool _rests = false;  // the sound, and the touches
  bool _waitsToComeBack = false;
  bool _ended = false;
};

}  // namespace engine
