#include "map/static_map_star_collect_animation.h"

#include <algorithm>
#include <utility>

#include "board/level_builder.h"
#include "data/chest_helper.h"
#include "engine/effect.h"
#include "engine/format.h"
#include "engine/sprite.h"
#include "engine/template.h"
#include "engine/texts.h"
#include "map/level_star.h"
#include "map/map_display_controller.h"
#include "map/map_manager.h"
#include "map/new_map_animation_controller.h"
#include "map/new_map_page.h"
#include "map/star_chest_display.h"
#include "play/map_tutorial.h"
#include "shell/stay_beside.h"
#include "ui/audio_manager.h"

namespace game {
namespace {

constexpr int MaxStars = 3;
// Seconds until the first star starts, between two stars, and from a star's first stop to the chest.
constexpr float FlightDelay = 0.7f, StarInterval = 0.2f, FlightToChest = 0.6f;

// The place where a star pauses on its way to the chest: its position, the star's angles on arrival and on
// departure, and the star's size.
struct FirstStop {
  engine::Vec2 Position;
  float ArrivalAngle, DepartureAngle, Scale;
};
// Y position where the stars start on a 16:9 screen. If they start higher or lower, the positions in
// firstStops are shifted by the same distance.
constexpr float DesignStartY = -5.062f;
// Places where the stars pause on their way to the chest, for a 16:9 screen. Indexed by the number of stars
// minus 1, and by the star's index.
constexpr FirstStop firstStops[MaxStars][MaxStars] = {
    {{{0, -2.474f}, 0, -4, 1.7f}},
    {{{1.59f, -3.36f}, -9.63f, -8, 1.68f}, {{-1.2f, -3.4f}, 5.86f, 6.8f, 1.68f}},
    {{{2.608f, -2.474f}, 20, 8.5f, 1.7f},
     {{0.13f, -3.42f}, 7.6f, 3, 2},
     {{-2.776f, -3.41f}, 0, -5.73f, 1.72f}}};

// Sounds of the stars landing in the chest. With fewer than three stars, the first sounds are left out, so
// the last star always plays the highest one.
constexpr AudioTag landingSounds[] = {AudioTag::StarChestOpen1, AudioTag::StarChestOpen2,
                                      AudioTag::StarChestOpen3};

// Positions relative to the chest.
constexpr engine::Vec3 MessageOffset{-3.64f, 4.57f, 0}, ArrowOffset{-1.15f, 2, 0};
constexpr float ArrowAngle = 202.5f, ArrowSwing = -0.46f;
constexpr float OpenTutorialDelay = 0.33f;  // seconds

// Makes the star invisible and puts it where its flight starts.
void PrepareStar(LevelStar& star, engine::Vec3 position) {
  engine::Node& node = star.Host();
  node.SetActive(true);
  node.SetScale(0);
  node.SetAngle(22.5f);
  node.SetWorldPosition(position);
  star.StarSpriteRenderer->Picture = star.BlurSprite;
  star.ShadowSpriteRenderer->Host().SetActive(false);
}

// Adds the first part of a star's flight: it grows and shoots up to its first stop. `startY`: y position of
// the place where all stars start.
void AddFlightToFirstStop(engine::Sequence& flight, engine::Ref<LevelStar> star, const FirstStop& firstStop,
                          float startY) {
  engine::Node& node = star->Host();
  const engine::Vec3 position(firstStop.Position.x, firstStop.Position.y + startY - DesignStartY, 0);
  const engine::Curve& ease = star->StartScaleCurve;
  flight.Insert(0, engine::ScaleTo(node, firstStop.Scale, 0.7f).SetEase(ease));
  flight.Insert(0, engine::MoveToWorld(node, position, 0.7f).SetEase(ease));
  flight.Insert(0, engine::RotateTo(node, firstStop.ArrivalAngle, 0.5f).SetEase(engine::Ease::OutSine));
  flight.InsertCallback(0.25f, [] { AudioManager::Play(AudioTag::ChestCardTurn, PlayMode::Frame); });
  flight.InsertCallback(0.38f, [star] {
    star->StarSpriteRenderer->Picture = star->StarSprite;
    star->ShadowSpriteRenderer->Host().SetActive(true);
  });
}

// Adds the second part of a star's flight: it leaves its first stop at `departsAt` and flies to the chest.
void AddFlightToChest(engine::Sequence& flight, engine::Ref<LevelStar> star, float departsAt,
                      float departureAngle, engine::Vec3 chestPosition) {
  engine::Node& node = star->Host();
  flight.InsertCallback(departsAt, [star] { star->TrailParticle->Play(); });
  flight.Insert(departsAt, engine::RotateTo(node, departureAngle, 0.15f).SetEase(engine::Ease::OutSine));
  flight.Insert(departsAt, engine::ScaleTo(node, 1, FlightToChest).SetEase(engine::Ease::InSine));
  flight.Insert(departsAt,
                engine::MoveToWorld(node, chestPosition, FlightToChest).SetEase(star->EndMoveCurve));
  flight.Insert(departsAt + 0.1f, engine::RotateTo(node, 16.5f, 0.45f).SetEase(engine::Ease::InSine));
}

}  // namespace

void StaticMapStarCollectAnimation::Process(bool, bool, Completion onComplete) {
  ChestHelper& chests = *ChestHelper::Instance();
  // Plays the star animations of the event icons. Events count all stars of the level, not only new ones.
  const auto notifyEvents = [map = _animationController, stars = LevelBuilder::LastLevel->StarCount] {
    map->CurrentMapManager->NewMapContent->MapDisplayController->PlayStarCollectAnimations(stars);
  };
  if (!chests.StarChestAvailable() || chests.StarCollectCount <= 0) {
    notifyEvents();
    return onComplete(false);
  }
  const bool areFirstStars = MapTutorial::ShouldDisplayStarChestStarTutorial();
  const bool isFirstFullChest = MapTutorial::ShouldDisplayStarChestOpenTutorial();
  const int newStars = std::min(chests.StarCollectCount, MaxStars);
  chests.StarCollectCount = 0;
  engine::Sequence sequence(*_animationController);
  CreateStarCollectAnimation(sequence, newStars);
  sequence.AppendCallback(notifyEvents);
  if (areFirstStars)
    ExplainStarChest(sequence, std::move(onComplete));
  else if (isFirstFullChest)
    sequence.OnComplete(
        [map = _animationController, onComplete] { ShowStarChestTutorial(*map, onComplete); });
  else
    sequence.OnComplete([onComplete] { onComplete(false); });
}

// Points at the full chest. Calls `onComplete` when the player has opened the chest and closed its dialog.
void StaticMapStarCollectAnimation::ShowStarChestTutorial(NewMapAnimationController& map,
                                                          Completion onComplete) {
  map.StarChestDisplay->ShowTutorial(*map.MapTutorialReference, OpenTutorialDelay,
                                     EnableTapsUntilDialogsClose(std::move(onComplete)));
}

void StaticMapStarCollectAnimation::CreateStarCollectAnimation(engine::Sequence& sequence,
                                                               int starCollectCount) const {
  for (int i = 0; i < starCollectCount; ++i)
    sequence.Insert(FlightDelay + StarInterval * float(i), FlyStar(i, starCollectCount));
}

// Returns the flight of a star that shoots up to its place, pauses there and then flies into the chest.
engine::Sequence StaticMapStarCollectAnimation::FlyStar(int index, int starCollectCount) const {
  const NewMapAnimationController& map = *_animationController;
  const engine::Ref<LevelStar> star = map.LevelStars[size_t(index)];
  const FirstStop& firstStop = firstStops[starCollectCount - 1][index];
  const engine::Vec3 start = map.StarCollectStartPosition->WorldPosition();
  PrepareStar(*star, start + engine::Vec3(0, 0.5f * float(index + 1), 0));
  const float departsAt = 1 + 0.1f * float(index);
  engine::Sequence flight;
  AddFlightToFirstStop(flight, star, firstStop, start.y);
  AddFlightToChest(flight, star, departsAt, firstStop.DepartureAngle, map.LevelStarTarget->WorldPosition());
  const bool isLast = index == starCollectCount - 1;
  const AudioTag sound = landingSounds[index + MaxStars - starCollectCount];
  flight.InsertCallback(departsAt + FlightToChest, [star, isLast, sound, chest = map.StarChestDisplay] {
    star->TrailParticle->Stop();
    star->Host().SetScale(0);
    chest->IncreaseStarCount(isLast);
    AudioManager::Play(sound, PlayMode::Frame);
  });
  return flight;
}

// Explains the star chest and draws it in front of the dark overlay. Tapping the chest ends the tutorial.
void StaticMapStarCollectAnimation::ExplainStarChest(engine::Sequence& sequence,
                                                     Completion onComplete) const {
  MapTutorial::CompleteStarChestStartTutorial();  // even if the player closes the game before the end
  const engine::Ref<StarChestDisplay> chest = _animationController->StarChestDisplay;
  const engine::Ref<MapTutorial> tutorial =
      _animationController->MapTutorialReference->Instantiate().Get<MapTutorial>();
  tutorial->Init(engine::Format(engine::Term("starChestStartTutorial"), ChestHelper::StarChestCollectCount),
                 [chest, onComplete] {
                   MapTutorial::BringToFront(chest->Host(), false);
                   onComplete(true);
                 });
  StayBeside::Put(*tutorial->Content, chest->Host(), MessageOffset);
  MapTutorial::BringToFront(chest->Host(), true);
  sequence.InsertCallback(FlightDelay, [tutorial] { tutorial->FadeInBackground(); });
  sequence.AppendInterval(0.3f);
  sequence.OnComplete([tutorial, chest] {
    // Taps are still disabled, so the player can't have closed the tutorial yet.
    tutorial->ShowDialog(true);
    tutorial->ShowArrow(chest->Host(), ArrowOffset, ArrowAngle, ArrowSwing);
    chest->SetClickOnceCallback([tutorial] {
      if (tutorial) tutorial->Remove(false);
    });
    EnableTaps();
  });
}

}  // namespace game
