// The loading screen, for scene changes and other long waits.
//
// A hint with its picture appears only if the player has to wait, and then stays long enough to be read.
// During a quick change, only the background is visible.
#pragma once

#include <functional>
#include <string>
#include <vector>

#include "engine/pixel_size.h"
#include "engine/tween.h"
#include "shell/persistent_singleton.h"

namespace engine {
class Camera;
class Label;
class Mesh;
class Sprite;
}  // namespace engine

namespace game {

// Contents of the loading screen: the splash image, a hint with its picture, or a small car in front of the
// current scene.
enum class LoadingType {
  None,  // like Default
  Initial,
  Default,
  Loading,  // a small car
  Rocket,
  Bomb,
  Discoball,
  DoubleBomb,
  DoubleRocket,
  RocketBomb,
  ToMap,            // usually one of the characters
  FacebookLoading,  // a small car on a red background
  Gorvin,
  Pelto,
  Dusko,
  RandomRocket
};
// Returns a random hint about special pieces, for loading screens before a level.
LoadingType RandomLevelHint();

class LoadingScreenDisplayer : public PersistentSingleton<LoadingScreenDisplayer> {
 public:
  void Describe(engine::Fields& fields) override;
  void OnCreated() override;
  void OnFrame() override;

  // Whether the loading screen is up and blocks everything behind it. False as soon as it starts fading out.
  static bool IsLoadingBeingDiplayed() { return Instance() && Instance()->_isShown; }
  // The frame in which the loading screen appeared. Dialogs opened earlier are behind it.
  static uint64_t FrameShown() { return Instance() ? Instance()->_frameShown : 0; }

  // Whether the loading screen stays a little longer because the player is still reading a hint. Animations
  // that the player should see have to wait until the screen has disappeared.
  static bool IsHintBeingRead() { return Instance() && Instance()->ReadingTimeLeft() > 0; }

  // Fades the screen in and then calls `onComplete`. `bottomTextKey`: key of the text at the bottom. If it is
  // empty, the text is "Loading" or hidden, depending on `type`. A routine can await the returned tween.
  engine::Tween ShowLoading(LoadingType type, std::function<void()> onComplete = {},
                            const std::string& bottomTextKey = {});
  // Fades the screen out and then calls `onComplete`. `hideImages`: hides the splash image and the small
  // car (see LoadingType) immediately.
  engine::Tween StartFadeOut(std::function<void()> onComplete = {}, bool hideImages = false);
  // If set, the screen appears and disappears without fading.
  bool InstantFade = false;

  engine::Link<engine::Camera> RenderGroup;  // renders only the loading screen
  engine::Link<engine::Node> Splash, Info, CarLoading;
  engine::Link<engine::Node> BottomLine;  // at the lower edge of the screen
  engine::Link<engine::Sprite> InfoBackground, InfoStrip, InfoPicture;
  engine::Link<engine::Mesh> CarLoadingBackground;  // a square of 1 × 1 units
  engine::Link<engine::Label> InfoText;
  // Labels for the text at the bottom. InfoLoadingText is used on loading screens with a hint, LoadingText on
  // all others.
  engine::Link<engine::Label> LoadingText, InfoLoadingText;

 private:
  void Prepare(LoadingType type, const std::string& bottomTextKey);
  void SetBottomLine(LoadingType type, const std::string& key);
  void SetHint(LoadingType type);
  void ShowHintLater();
  float ReadingTimeLeft() const;
  void FitToScreen();
  engine::Tween DoFade(float to, float duration, std::function<void()> onComplete, float delay = 0);
  void SetAlpha(float alpha);
  void SetHintAlpha(float alpha);
  void ApplyAlpha();

  bool _isShown = false;
  uint64_t _frameShown = 0;
  float _alpha = 0;       // of the whole screen
  float _hintAlpha = 0;   // of the hint and its picture, relative to _alpha
  double _readUntil = 0;  // in game time; 0 until a hint appears
  engine::Tween _fade, _hintFade;
  std::function<void()> _onFaded;
  std::vector<engine::Link<engine::Sprite>> _fadingSprites;
  std::vector<engine::Link<engine::Label>> _fadingLabels;
  engine::PixelSize _screen;
};

}  // namespace game
