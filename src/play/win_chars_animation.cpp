#include "play/win_chars_animation.h"

#include "engine/animator.h"
#include "engine/application.h"
#include "engine/fields.h"
#include "engine/node.h"
#include "ui/audio_manager.h"
#include "ui/dialog_library.h"

namespace game {
namespace {

const engine::Register<WinCharsAnimation> registered{"WinCharsAnimation"};

// A sound, and its delay in seconds after the previous sound.
struct Sound {
  float Delay;
  AudioTag Tag;
};
constexpr Sound fireworks[] = {{0.4f, AudioTag::FireworkUp1},
                               {0.33f, AudioTag::FireworkUp2},
                               {0.37f, AudioTag::FireworkExplode1},
                               {0.33f, AudioTag::FireworkExplode1},
                               {0.33f, AudioTag::FireworkExplode1}};

}  // namespace

void WinCharsAnimation::Describe(engine::Fields& fields) {
  fields("WinAnimation", WinAnimation);
  fields("LevelCompletedTitle", LevelCompletedTitle);
  fields("Particles", Particles);
  fields("Stars", Stars);
  fields("Crown", Crown);
}

// Shows the given number of stars, starting from the left.
void WinCharsAnimation::ShowStars(int count) {
  for (size_t i = 0; i < Stars.size(); ++i) Stars[i]->SetActive(int(i) < count);
  Crown->SetActive(count >= 3);
}

engine::Routine WinCharsAnimation::PlayFireworks() {
  for (const Sound& sound : fireworks) {
    co_await engine::Seconds(sound.Delay);
    AudioManager::Play(sound.Tag, PlayMode::Frame);
  }
}

// Plays the whole celebration. The dancing characters appear one second after the fireworks.
engine::Routine WinCharsAnimation::StartWinChars(int stars) {
  ShowStars(stars);
  AudioManager::PlayStinger(Stingers::StingerCelebration, false);
  StartRoutine(PlayFireworks());
  if (auto* library = DialogLibrary::Instance()) library->ShowDialogBackground(false, 0.5f);
  Particles->SetActive(true);
  engine::Application::Preload(engine::Picture("characters/win_rays"));  // behind the characters
  co_await engine::Seconds(1);
  WinAnimation->Host().SetActive(true);
  LevelCompletedTitle->SetActive(true);
  co_await engine::NextFrame();
  co_await engine::Until([this] { return !WinAnimation->IsPlaying(); });
  HideCharacters();
}

void WinCharsAnimation::HideCharacters() {
  WinAnimation->Host().SetActive(false);
  LevelCompletedTitle->SetActive(false);
}

void WinCharsAnimation::SkipAnimation() {
  StopRoutines();
  HideCharacters();
  Particles->SetActive(false);
}

}  // namespace game
