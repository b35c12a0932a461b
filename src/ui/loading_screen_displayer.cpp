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
// Delay before the hint appears, duration of its fade-in, and minimum time that it stays, in seconds.
constexpr float HintDelay = 0.4f, HintFadeDuration = 0.2f, MinReadingTime = 1.2f;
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
LoadingType ChooseCharacter(const std::string& bottomLineKey) {
  constexpr LoadingType all[] = {LoadingType::Gorvin, LoadingType::Pelto, LoadingType::Dusko};
  constexpr LoadingType first[] = {LoadingType::Pelto, LoadingType::Gorvin, LoadingType::Pelto,
                                   LoadingType::Dusko, LoadingType::RandomRocket};
  if (bottomLineKey == "Refreshing") return LoadingType::Gorvin;
  const int level = SceneChangeListener::CurrentLevel();
  if (level >= 1 && level <= int(std::size(first))) return first[level - 1];
  return all[engine::Random::Visuals().Range(0, int(std::size(all)))];
}

}  // namespace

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
                                                  const std::string& bottomLineKey) {
  LogManager::Debug(LogTags::LoadingScreenDisplayer, "Loading screen with (1) type {0}", type);
  if (!std::exchange(_isShown, true)) _frameShown = engine::Loop::CurrentFrame();
  Prepare(type, bottomLineKey);
  ShowHintLater();
  return DoFade(1, InstantFade || type == LoadingType::Initial, std::move(onComplete));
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
    _isShown = false;
  }
  return DoFade(0, InstantFade, std::move(onComplete), delay).OnStart([this] { _isShown = false; });
}

// Shows the pictures of this type and hides those of the previous one.
void LoadingScreenDisplayer::Prepare(LoadingType type, const std::string& bottomLineKey) {
  const bool splash = type == LoadingType::Initial, car = ShowsCar(type);
  const bool showsText = splash || !bottomLineKey.empty();
  Splash->SetActive(splash);
  CarLoading->SetActive(car);
  Info->SetActive(!splash && !car);
  for (const auto& text : {LoadingText, InfoLoadingText})
    text->SetTerm(bottomLineKey.empty() ? "Loading" : bottomLineKey);
  LoadingText->Host().SetActive(showsText && !Info->ActiveSelf());
  CarLoadingBackground->Color = type == LoadingType::FacebookLoading ? red : black;
  if (Info->ActiveSelf()) {
    const bool isDefault = type == LoadingType::None || type == LoadingType::Default;
    InfoLoadingText->Host().SetActive(showsText || !isDefault);
    SetHint(type == LoadingType::ToMap ? ChooseCharacter(bottomLineKey) : type);
  }
  FitToScreen();
  RenderGroup->Host().SetActive(true);
}

void LoadingScreenDisplayer::SetHint(LoadingType type) {
  const Hint* hint = std::ranges::find(hints, type, &Hint::Type);
  if (hint == std::end(hints)) hint = std::ranges::find(hints, LoadingType::Gorvin, &Hint::Type);
  InfoPicture->Picture = engine::Picture(hint->Picture);
  InfoText->SetTerm(hint->Term);
}

void LoadingScreenDisplayer::ShowHintLater() {
  _hintFade.Kill();
  _hintAlpha = 0;
  _readUntil = 0;
  SetAlpha(_alpha);
  if (!Info->ActiveSelf()) return;
  const auto show = [this](float alpha) {
    _hintAlpha = alpha;
    SetAlpha(_alpha);
  };
  _hintFade = engine::Animate(this, [this] { return _hintAlpha; }, show, 1, HintFadeDuration);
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
engine::Tween LoadingScreenDisplayer::DoFade(float to, bool instant, std::function<void()> onComplete,
                                             float delay) {
  _fade.Kill();
  const std::function<void()> onReplacedFade = std::exchange(_onFaded, std::move(onComplete));
  if (instant && delay == 0) SetAlpha(to);
  engine::Tween fade = engine::Animate(
      this, [this] { return _alpha; }, [this](float alpha) { SetAlpha(alpha); }, to,
      instant ? 0 : FadeDuration);
  fade.SetDelay(delay).OnComplete([this, to] {
    LogManager::Debug(LogTags::LoadingScreenDisplayer,
                      to > 0 ? "Loading Fade In Completed" : "Loading Fade Out Completed");
    if (to == 0) RenderGroup->Host().SetActive(false);
    if (const auto done = std::exchange(_onFaded, {})) done();
  });
  _fade = fade;
  if (onReplacedFade) engine::RunGuarded("Replaced fade", *this, onReplacedFade);
  return fade;
}

void LoadingScreenDisplayer::SetAlpha(float alpha) {
  _alpha = alpha;
  for (const auto& sprite : _fadingSprites) sprite->Color.A = alpha;
  for (const auto& label : _fadingLabels) label->Color.A = alpha;
  InfoPicture->Color.A = InfoStrip->Color.A = alpha * _hintAlpha;
  InfoText->Color.A = InfoLoadingText->Color.A = alpha * _hintAlpha;
}

}  // namespace game
