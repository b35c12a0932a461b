// The picture in front of a change of scenes, and of whatever else takes long.
//
// A hint and its picture come only when the player has to wait, and then stay long enough to be read: a quick
// change shows nothing but their ground.
#pragma once

#include <functional>
#include <string>
#include <vector>

#include "engine/pixel_size.h"
#include "engine/tween.h"
#include "shell/survivor.h"

namespace engine {
class Camera;
class Label;
class Mesh;
class Sprite;
}  // namespace engine

namespace game {

// What the screen shows: the splash picture, a hint with its picture, or a little car over whatever is there.
enum class LoadingType {
  None,  // like Default
  Initial,
  Default,
  Loading,  // the car
  Rocket,
  Bomb,
  Discoball,
  DoubleBomb,
  DoubleRocket,
  RocketBomb,
  ToMap,            // one of the characters, by the level
  FacebookLoading,  // the car on red
  Gorvin,
  Pelto,
  Dusko,
  RandomRocket
};

class LoadingScreenDisplayer : public Survivor<LoadingScreenDisplayer> {
 public:
  void Describe(engine::Fields& fields) override;
  void OnCreated() override;
  void OnFrame() override;

  // While it is shown, nobody can touch what lies behind. One that fades out counts as gone.
  static bool IsLoadingBeingDiplayed() { return Instance() && Instance()->_isShown; }
  // What was opened before that frame lies behind it.
  static uint64_t ShownSince() { return Instance() ? Instance()->_shownSince : 0; }

  // A hint keeps the screen up although it may go: what the player should see begins only afterwards.
  static bool IsBeingRead() { return Instance() && Instance()->ReadingLeft() > 0; }

  // Fades it in and then runs the action. `bottomLineKey` names the words on it, if not the usual ones. A
  // routine can wait for the movement that it returns.
  engine::Tween ShowLoading(LoadingType type, std::function<void()> onComplete = {},
                            const std::string& bottomLineKey = {});
  // Fades it out and then runs the action. `hideImages` takes the splash picture and the car away at once.
  engine::Tween StartFadeOut(std::function<void()> onComplete = {}, bool hideImages = false);
  // While set, it comes and goes without a movement.
  bool InstantFade = false;

  engine::Link<engine::Camera> RenderGroup;  // sees nothing but the loading screen
  engine::Link<engine::Node> Splash, Info, CarLoading;
  engine::Link<engine::Node> BottomLine;  // stands on the lower edge of the screen
  engine::Link<engine::Sprite> InfoBackground, InfoStrip, InfoPicture;
  engine::Link<engine::Mesh> CarLoadingBackground;  // one unit wide and high
  engine::Link<engine::Label> InfoText;
  // The words "Loading": over the splash picture or the car, and below the hint.
  engine::Link<engine::Label> LoadingText, InfoLoadingText;

 private:
  void Prepare(LoadingType type, const std::string& bottomLineKey);
  void ShowInfo(LoadingType type);
  void ShowHintLater();
  float ReadingLeft() const;
  void FitToScreen();
  engine::Tween DoFade(float to, bool instant, std::function<void()> onComplete, float delay = 0);
  void SetAlpha(float alpha);

  bool _isShown = false;
  uint64_t _shownSince = 0;
  float _alpha = 0, _hintAlpha = 0;
  double _readUntil = 0;  // in game time; 0 while no hint is in sight
  engine::Tween _fade, _hint;
  std::function<void()> _onFaded;
  std::vector<engine::Link<engine::Sprite>> _fadingSprites;
  std::vector<engine::Link<engine::Label>> _fadingLabels;
  engine::PixelSize _screen;
};

}  // namespace game
