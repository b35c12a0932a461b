#include "engine/application.h"

#include <SDL.h>

#include <stdexcept>

#include "engine/clock.h"
#include "engine/keyboard.h"
#include "engine/null_renderer.h"
#include "engine/pacer.h"
#include "engine/preferences.h"
#include "engine/random.h"
#include "engine/touch.h"

namespace engine {
namespace {

constexpr int64_t MouseFingerId = -1;
constexpr int ResumeRetryDelay = 500;  // milliseconds

std::unique_ptr<Renderer> OpenRenderer(const Application::Options& options) {
  if (!options.HasScreen) return std::make_unique<NullRenderer>(options.Size);
  std::unique_ptr<Renderer> renderer =
      Renderer::CreateForWindow(options.Title, options.Size, options.FitsDisplay);
  // If there is no display, SDL reports no error, but chooses a driver that shows nothing.
  const bool isOffscreen = renderer && !SDL_GetHint(SDL_HINT_VIDEODRIVER) &&
                           SDL_GetCurrentVideoDriver() == std::string_view("offscreen");
  if (!renderer || isOffscreen)
    throw std::runtime_error(std::string("cannot open a window: ") +
                             (isOffscreen ? "there is no display" : SDL_GetError()));
  return renderer;
}

// Returns a position in a window as fractions of its width and height.
Vec2 WindowFraction(Uint32 window, int x, int y, PixelSize size) {
  if (SDL_Window* found = SDL_GetWindowFromID(window)) SDL_GetWindowSize(found, &size.Width, &size.Height);
  return {float(x) / float(size.Width), float(y) / float(size.Height)};
}

// Pauses the game as soon as SDL sends the event that it goes to the background or ends, because iOS may stop
// it before it polls the event. The event stays in the queue, where it has no further effect.
int PauseAtOnce(void* application, SDL_Event* event) {
  if (event->type == SDL_APP_WILLENTERBACKGROUND || event->type == SDL_APP_TERMINATING)
    static_cast<Application*>(application)->Pause(true);
  return 1;
}

// Whether the key types a letter of another script, such as Cyrillic or Greek.
bool IsForeignLetter(SDL_Keycode code) { return code > 0x7F && !(code & SDLK_SCANCODE_MASK); }

// Whether the key is used for V. Keyboards of other scripts have their own letter on it.
bool IsKeyV(const SDL_Keysym& key) {
  return IsForeignLetter(key.sym) ? key.scancode == SDL_SCANCODE_V : key.sym == SDLK_v;
}

void PasteClipboard() {
  char* text = SDL_GetClipboardText();
  Keyboard::Instance().Paste(text);
  SDL_free(text);
}

// Converts an area of the window from pixels, measured from the lower left, to SDL's coordinates: from the
// upper left, in a unit that is several pixels long on some displays.
SDL_Rect ToSdlArea(const Rect& area, PixelSize window) {
  int width = window.Width;
  if (SDL_Window* focused = SDL_GetKeyboardFocus()) SDL_GetWindowSize(focused, &width, nullptr);
  const float scale = float(width) / float(window.Width);
  const Vec2 size = (area.Max - area.Min) * scale;
  return {int(area.Min.x * scale), int((float(window.Height) - area.Max.y) * scale), int(size.x),
          int(size.y)};
}

}  // namespace

Application::Application(const Options& options)
    : _files(options.DataFolder),
      _http(options.Certificates.string()),
      _preloadedPictures(options.HasScreen
                             ? PicturePages::StartPreload(options.PreloadedPictures, options.Size)
                             : PicturePages::PreloadedImages()),
      _sound(options.HasScreen ? Sound::Open() : std::make_unique<Sound>()),
      _renderer(OpenRenderer(options)),
      _painter(*_renderer),
      _endFrame(options.TimeLimit > 0 ? uint64_t(std::llround(options.TimeLimit * StepsPerSecond))
                                      : UINT64_MAX) {
  _painter.Pages().AddPreloaded(std::move(_preloadedPictures));
  // Keeps SDL from also reporting touches as mouse events, and mouse events as touches.
  SDL_SetHint(SDL_HINT_TOUCH_MOUSE_EVENTS, "0");
  SDL_SetHint(SDL_HINT_MOUSE_TOUCH_EVENTS, "0");
  SDL_SetHint(SDL_HINT_ANDROID_TRAP_BACK_BUTTON, "1");  // keeps the back key from leaving the game
  SDL_InitSubSystem(SDL_INIT_EVENTS);
#ifndef __ANDROID__  // there, polling is early enough, and SDL sends some of these events from another thread
  SDL_AddEventWatch(PauseAtOnce, this);
#endif
  Random::Seed(Random::Entropy());
  _loop.BeforeFrame.Subscribe([this] {
    _painter.FitToWindow();
    UpdateSuspension();
    if (!_isSuspended) Input::Instance().BeginFrame();
    _http.Poll();
    _sockets.Poll();
  });
  _loop.Draw = [this] { _painter.DrawFrame(); };
  // Disables text input, which SDL enables at the start on desktop systems. Without this, input methods would
  // intercept key presses although no input field is open.
  SDL_StopTextInput();
  Keyboard::Instance().Show = [this](bool open, const Rect& area) { ShowKeyboard(open, area); };
}

Application::~Application() {
  SDL_DelEventWatch(PauseAtOnce, this);
  SDL_QuitSubSystem(SDL_INIT_EVENTS);
}

void Application::Run() {
  const Clock& clock = Clock::Current();
  Pacer pacer(clock.SecondsSinceStart());
  while (!_ended) {
    HandleEvents();
    if (_paused && !_ended) {
      WaitForEvent();
      pacer.Restart(clock.SecondsSinceStart());
      continue;
    }
    const int steps = pacer.TakeDueSteps(clock.SecondsSinceStart(), _loop.TimeScale);
    if (steps == 0) SDL_Delay(Uint32(pacer.SecondsToNextStep(clock.SecondsSinceStart()) * 1000) + 1);
    for (int left = steps; left > 0 && !_ended; --left) {
      const bool isLastStep = left == 1;
      _loop.Step(isLastStep);  // only the last step is drawn
      if (_loop.FrameNumber() >= _endFrame) End();
    }
  }
  _loop.Quit();
  Preferences::Current().Save();
}

// Sleeps until the next event and handles it. If the game couldn't resume, sleeps for half a second at most,
// and then tries again. While the game sleeps, SDL's sentinel events are disabled. On some systems, SDL would
// add a thousand of them per second, until the event queue is full and the event that resumes the game is
// lost.
void Application::WaitForEvent() {
  const bool isRetry = _isResumePending;
  SDL_EventState(SDL_POLLSENTINEL, SDL_DISABLE);
  SDL_Event event;
  if (isRetry ? SDL_WaitEventTimeout(&event, ResumeRetryDelay) : SDL_WaitEvent(&event)) HandleEvent(event);
  SDL_EventState(SDL_POLLSENTINEL, SDL_ENABLE);
  if (isRetry && _isResumePending) Pause(false);  // unless the event was that the player has left again
}

void Application::Pause(bool paused) {
  const bool isResuming = _paused && !paused;
  const bool isAllowed = !isResuming || !CanResume || CanResume();  // the callback is optional
  _isResumePending = !isAllowed;                                    // then WaitForEvent tries again
  if (!isAllowed || paused == _paused) return;
  _paused = paused;
  _painter.ForceRedraw();
  UpdateSuspension();
  _loop.Pause(paused);
  if (paused) Preferences::Current().Save();
}

// Pauses or resumes the sound when the game is paused or resumed. Also cancels pending input, because touches
// during a pause aren't meant for the game.
void Application::UpdateSuspension() {
  const bool isSuspended = _paused || _loop.PausedStepsLeft > 0;
  if (isSuspended == _isSuspended) return;
  _isSuspended = isSuspended;
  Input::Instance().Cancel();
  Sound::Current().Pause(isSuspended);
}

void Application::Preload(Picture picture) {
  if (Application* application = Instance()) application->_painter.Pages().Preload(picture);
}

void Application::OpenInBrowser(const std::string& address) {
  if (CanOpenPages && !address.empty() && SDL_OpenURL(address.c_str()) != 0)
    ReportFailure("OpenAddress", SDL_GetError());
}

void Application::ShowMessage(const std::string& title, const std::string& text) {
  SDL_ShowSimpleMessageBox(SDL_MESSAGEBOX_ERROR, title.c_str(), text.c_str(), nullptr);
}

void Application::HandleEvents() {
  SDL_Event event;
  while (SDL_PollEvent(&event)) HandleEvent(event);
  // If the player hides a phone's keyboard, SDL sends no event, but ends text input.
  if (!SDL_IsTextInputActive()) Keyboard::Instance().PressBack();
}

void Application::HandleEvent(const SDL_Event& event) {
  switch (event.type) {
    case SDL_QUIT:
    case SDL_APP_TERMINATING:
      return End();
    case SDL_APP_WILLENTERBACKGROUND:
      return Pause(true);
    case SDL_APP_DIDENTERFOREGROUND:
      return Pause(false);
    case SDL_RENDER_TARGETS_RESET:
    case SDL_RENDER_DEVICE_RESET:
      return _painter.Reset();
    case SDL_WINDOWEVENT:
      _painter.ForceRedraw();
      if (event.window.event == SDL_WINDOWEVENT_MINIMIZED) Pause(true);
      if (event.window.event == SDL_WINDOWEVENT_RESTORED) Pause(false);
      return;
    case SDL_KEYDOWN:
      return HandleKey(event.key);
    case SDL_TEXTINPUT:
      return Keyboard::Instance().Type(event.text.text);
    case SDL_TEXTEDITING:
      return Keyboard::Instance().Compose(event.edit.text, event.edit.start);
    case SDL_FINGERDOWN:
      return ReportTouch(event.tfinger.fingerId, TouchPhase::Began, {event.tfinger.x, event.tfinger.y});
    case SDL_FINGERMOTION:
      return ReportTouch(event.tfinger.fingerId, TouchPhase::Moved, {event.tfinger.x, event.tfinger.y});
    case SDL_FINGERUP:
      return ReportTouch(event.tfinger.fingerId, TouchPhase::Ended, {event.tfinger.x, event.tfinger.y});
    case SDL_MOUSEBUTTONDOWN:
    case SDL_MOUSEBUTTONUP: {
      const SDL_MouseButtonEvent& button = event.button;
      if (button.button != SDL_BUTTON_LEFT) return;
      return ReportTouch(MouseFingerId,
                         event.type == SDL_MOUSEBUTTONDOWN ? TouchPhase::Began : TouchPhase::Ended,
                         WindowFraction(button.windowID, button.x, button.y, _renderer->WindowSize()));
    }
    case SDL_MOUSEMOTION:
      return ReportTouch(
          MouseFingerId, TouchPhase::Moved,
          WindowFraction(event.motion.windowID, event.motion.x, event.motion.y, _renderer->WindowSize()));
    case SDL_MOUSEWHEEL: {
      const SDL_MouseWheelEvent& wheel = event.wheel;
      const Vec2 fraction =
          WindowFraction(wheel.windowID, wheel.mouseX, wheel.mouseY, _renderer->WindowSize());
      return Input::Instance().ReportWheel(wheel.preciseY, ToPixels(fraction));
    }
  }
}

// Handles a key. While an input field is open, the back key closes the field instead of the dialog behind it,
// and keys repeat when they are held down.
void Application::HandleKey(const SDL_KeyboardEvent& key) {
  const SDL_Keycode code = key.keysym.sym;
  const bool isBack = code == SDLK_ESCAPE || code == SDLK_AC_BACK;
  Keyboard& keyboard = Keyboard::Instance();
  if (!keyboard.IsOpen()) {
    if (isBack && !key.repeat) Input::Instance().ReportBack();
    return;
  }
  if (isBack) keyboard.PressBack();
  if (code == SDLK_BACKSPACE) keyboard.Backspace();
  if (code == SDLK_RETURN || code == SDLK_KP_ENTER) keyboard.PressEnter();
  const bool isShortcut = key.keysym.mod & (KMOD_CTRL | KMOD_GUI);
  if (!isShortcut) return;
  if (IsForeignLetter(code)) SDL_FlushEvent(SDL_TEXTINPUT);  // these are typed even while Ctrl is held
  if (IsKeyV(key.keysym)) PasteClipboard();
}

void Application::ShowKeyboard(bool open, const Rect& area) {
  if (!open) return SDL_StopTextInput();
  const SDL_Rect sdlArea = ToSdlArea(area, _renderer->WindowSize());
  SDL_SetTextInputRect(&sdlArea);
  SDL_StartTextInput();
}

void Application::ReportTouch(int64_t finger, TouchPhase phase, Vec2 fraction) {
  Input::Instance().ReportTouch(finger, phase, ToPixels(fraction));
}

Vec2 Application::ToPixels(Vec2 fraction) const {
  const PixelSize size = _renderer->WindowSize();
  return {fraction.x * float(size.Width), (1 - fraction.y) * float(size.Height)};
}

}  // namespace engine
