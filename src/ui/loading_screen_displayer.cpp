#include "ui/loading_screen_displayer.h"

#include <algorithm>
#include <utility>

#include "engine/camera.h"
#include "engine/fields.h"
#include "engine/guard.h"
#include "engine/label.h"
#include "engine/loop.h"
#include "engine/mesh.h"
#include "engine/random.h"
#include "engine/sprite.h"
#include "shell/log_manager.h"
#include "ui/camera_sizer.h"
#include "ui/scene_change_listener.h"

namespace game {
namespace {

const engine::Register<LoadingScreenDisplayer> registered{"LoadingScreenDisplayer"};

constexpr float FadeDuration = 0.3f;
// Delay before the hint appears, duration of its fade-in, and minimum time that it stays, in seconds. Servers
// usually respond within the delay, so players seldom have to wait just because a hint has appeared.
constexpr float HintDelay = 1, HintFadeDuration = 0.2f, MinReadingTime = 1.2f;
// Screen width and strip height that the pictures were designed for.
constexpr float DesignWidth = 7, StripHeight = 3;
constexpr engine::Color black{0, 0, 0, 160 / 255.0f}, red{192 / 255.0f, 61 / 255.0f, 73 / 255.0f, 1};

struct Hint {
  LoadingType Type;
  const char *Picture, *Term;
};
constexpr Hint hints[] = {
    {LoadingType::Rocket, "loading/loading_rocket", "Loading_Rocket"},
    {LoadingType::Bomb, "loading/loading_bomb", "Loading_Bomb"},
    {LoadingType::Discoball, "loading/loading_disco", "Loading_Disco"},
    {LoadingType::DoubleBomb, "loading/loading_double_bomb", "Loading_DoubleBomb"},
    {LoadingType::DoubleRocket, "loading/loading_double_rocket", "Loading_DoubleRocket"},
    {LoadingType::RocketBomb, "loading/loading_rocket_bomb", "Loading_RocketBomb"},
    {LoadingType::Gorvin, "loading/loading_gorvin", "Loading_Gorvin"},
    {LoadingType::Pelto, "loading/loading_pelto", "Loading_Pelto"},
    {LoadingType::Dusko, "loading/loading_dusko", "Loading_Dusko"},
    {LoadingType::RandomRocket, "loading/loading_random_rocket", "Loading_RandomRocket"},
};

bool ShowsCar(LoadingType type) {
  return type == LoadingType::Loading || type == LoadingType::FacebookLoading;
}

// Returns the hint that the loading screen shows on the way from a level to the map, usually one with a
// character.
LoadingType ChooseMapHint(const std::string& bottomTextKey) {
  using enum LoadingType;
  constexpr LoadingType afterFirstLevels[] = {Pelto, Gorvin, Pelto, Dusko, RandomRocket};
  constexpr LoadingType characters[] = {Gorvin, Pelto, Dusko};
  if (bottomTextKey == "Refreshing") return Gorvin;  // the map only reloads, so the last level doesn't matter
  const int level = SceneChangeListener::CurrentLevel();
  if (level >= 1 && level <= int(std::size(afterFirstLevels))) return afterFirstLevels[level - 1];
  return characters[engine::Random::Visuals().Range(0, int(std::size(characters)))];
}

}  // namespace

LoadingType RandomLevelHint() {
  using enum LoadingType;
  constexpr LoadingType types[] = {Bomb, Discoball, Rocket, DoubleBomb, RocketBomb, RandomRocket};
  return types[engine::Random::Visuals().Range(0, int(std::size(types)))];
}

void LoadingScreenDisplayer::Describe(engine::Fields& fields) {
  fields("RenderGroup", RenderGroup);
  fields("Splash", Splash);
  fields("Info", Info);
  fields("CarLoading", CarLoading);
  fields("BottomLine", BottomLine);
  fields("InfoBackground", InfoBackground);
  fields("InfoStrip", InfoStrip);
  fields("InfoPicture", InfoPicture);
  fields("CarLoadingBackground", CarLoadingBackground);
  fields("InfoText", InfoText);
  fields("LoadingText", LoadingText);
  fields("InfoLoadingText", InfoLoadingText);
}

void LoadingScreenDisplayer::OnCreated() {
  PersistentSingleton::OnCreated();
  for (const auto& node : {Splash, BottomLine, Info}) {
    for (engine::Sprite* sprite : node->GetAllInChildren<engine::Sprite>(true))
      _fadingSprites.emplace_back(sprite);
    for (engine::Label* label : node->GetAllInChildren<engine::Label>(true))
      _fadingLabels.emplace_back(label);
  }
}

void LoadingScreenDisplayer::OnFrame() {
  if (RenderGroup->Host().Active() && engine::Camera::WindowSize() != _screen) FitToScreen();
}

engine::Tween LoadingScreenDisplayer::ShowLoading(LoadingType type, std::function<void()> onComplete,
                                                  const std::string& bottomTextKey) {
  LogManager::Debug(LogTags::LoadingScreenDisplayer, "Loading screen with (1) type {0}", type);
  if (!_isShown) _frameShown = engine::Loop::CurrentFrame();
  _isShown = true;
  Prepare(type, bottomTextKey);
  ShowHintLater();
  const bool isInstant = InstantFade || type == LoadingType::Initial;
  return DoFade(1, isInstant ? 0 : FadeDuration, std::move(onComplete));
}

engine::Tween LoadingScreenDisplayer::StartFadeOut(std::function<void()> onComplete, bool hideImages) {
  LogManager::Debug(LogTags::LoadingScreenDisplayer, "Fade out requested.");
  if (hideImages) {
    Splash->SetActive(false);
    CarLoading->SetActive(false);
  }
  const float delay = ReadingTimeLeft();
  if (delay == 0) {
    _hintFade.Kill();
    _isShown = false;  // now, because the fade only starts in the next frame
  }
  engine::Tween fade = DoFade(0, InstantFade ? 0 : FadeDuration, std::move(onComplete), delay);
  return fade.OnStart([this] { _isShown = false; });
}

// Shows the pictures of this type and hides those of the previous one.
void LoadingScreenDisplayer::Prepare(LoadingType type, const std::string& bottomTextKey) {
  const bool showsSplash = type == LoadingType::Initial, showsCar = ShowsCar(type);
  const bool showsHint = !showsSplash && !showsCar;
  Splash->SetActive(showsSplash);
  CarLoading->SetActive(showsCar);
  Info->SetActive(showsHint);
  CarLoadingBackground->Color = type == LoadingType::FacebookLoading ? red : black;
  SetBottomLine(type, bottomTextKey);
  if (showsHint) SetHint(type == LoadingType::ToMap ? ChooseMapHint(bottomTextKey) : type);
  FitToScreen();
  RenderGroup->Host().SetActive(true);
}

// Shows the text with this key at the bottom. If there is no key, shows "Loading", but only on the splash
// image and on screens whose type asks for a certain hint.
void LoadingScreenDisplayer::SetBottomLine(LoadingType type, const std::string& key) {
  const bool hasKey = !key.empty();
  for (const auto& text : {LoadingText, InfoLoadingText}) text->SetTerm(hasKey ? key : "Loading");
  const bool isDefault = type == LoadingType::None || type == LoadingType::Default;
  InfoLoadingText->Host().SetActive(hasKey || !isDefault);
  LoadingText->Host().SetActive(!Info->ActiveSelf() && (hasKey || type == LoadingType::Initial));
}

void LoadingScreenDisplayer::SetHint(LoadingType type) {
  const Hint* hint = std::ranges::find(hints, type, &Hint::Type);
  if (hint == std::end(hints)) hint = std::ranges::find(hints, LoadingType::Gorvin, &Hint::Type);
  InfoPicture->Picture = engine::Picture(hint->Picture);
  InfoText->SetTerm(hint->Term);
}

void LoadingScreenDisplayer::ShowHintLater() {
  _hintFade.Kill();
  _readUntil = 0;
  SetHintAlpha(0);
  if (!Info->ActiveSelf()) return;
  const auto setAlpha = [this](float alpha) { SetHintAlpha(alpha); };
  _hintFade = engine::Animate(this, [this] { return _hintAlpha; }, setAlpha, 1, HintFadeDuration);
  _hintFade.SetDelay(FadeDuration + HintDelay).OnStart([this] {
    _readUntil = engine::Loop::Instance()->Now() + double(HintFadeDuration + MinReadingTime);
  });
}

float LoadingScreenDisplayer::ReadingTimeLeft() const {
  return _readUntil > 0 ? std::max(0.0f, float(_readUntil - engine::Loop::Instance()->Now())) : 0;
}

void LoadingScreenDisplayer::FitToScreen() {
  _screen = engine::Camera::WindowSize();
  engine::Camera& camera = *RenderGroup;
  camera.HalfHeight = CameraSizer::RequiredHeight(camera.Aspect(), DesignWidth, StripHeight) / 2;
  const float width = camera.Width(), height = camera.Height();
  CarLoadingBackground->Host().SetScale({width, height, 1});
  BottomLine->SetPosition(engine::Vec2(0, -height / 2));
  // The background is centred above the middle of the screen, so it has to be taller than the screen to reach
  // the lower edge.
  InfoBackground->Size = {width, height + StripHeight};
  InfoStrip->Size = {width, StripHeight};
  InfoStrip->Host().SetPosition(engine::Vec2(0, (StripHeight - height) / 2));
  InfoText->Width = width - 0.7f;
  InfoPicture->Host().SetScale(CameraSizer::IsTablet(camera.Aspect()) ? 0.8f : 1);
}

// Fades the loading screen. `to`: alpha at the end of the fade. Each `onComplete` is called exactly once:
// when its fade has ended, or when another fade replaces it.
engine::Tween LoadingScreenDisplayer::DoFade(float to, float duration, std::function<void()> onComplete,
                                             float delay) {
  _fade.Kill();
  const std::function<void()> onReplacedFade = std::exchange(_onFaded, std::move(onComplete));
  if (duration == 0 && delay == 0) SetAlpha(to);  // now, because the fade only starts in the next frame
  const auto setAlpha = [this](float alpha) { SetAlpha(alpha); };
  engine::Tween fade = engine::Animate(this, [this] { return _alpha; }, setAlpha, to, duration);
  fade.SetDelay(delay).OnComplete([this, to] {
    LogManager::Debug(LogTags::LoadingScreenDisplayer,
                      to > 0 ? "Loading Fade In Completed" : "Loading Fade Out Completed");
    if (to == 0) RenderGroup->Host().SetActive(false);
    const std::function<void()> onFaded = std::exchange(_onFaded, {});
    if (onFaded) onFaded();
  });
  _fade = fade;
  if (onReplacedFade) engine::RunGuarded("Replaced fade", *this, onReplacedFade);
  return fade;
}

void LoadingScreenDisplayer::SetAlpha(float alpha) {
  _alpha = alpha;
  ApplyAlpha();
}

void LoadingScreenDisplayer::SetHintAlpha(float alpha) {
  _hintAlpha = alpha;
  ApplyAlpha();
}

void LoadingScreenDisplayer::ApplyAlpha() {
  for (const auto& sprite : _fadingSprites) sprite->Color.A = _alpha;
  for (const auto& label : _fadingLabels) label->Color.A = _alpha;
  InfoPicture->Color.A = InfoStrip->Color.A = _alpha * _hintAlpha;
  InfoText->Color.A = InfoLoadingText->Color.A = _alpha * _hintAlpha;
}

}  // namespace game
