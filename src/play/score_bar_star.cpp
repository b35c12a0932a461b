#include "play/score_bar_star.h"

#include "engine/effect.h"
#include "engine/fields.h"
#include "engine/node.h"
#include "engine/sprite.h"
#include "engine/tween.h"
#include "engine/visual_tweens.h"
#include "shell/log_manager.h"
#include "ui/audio_manager.h"

namespace game {
namespace {
const engine::Register<ScoreBarStar> registered{"ScoreBarStar"};
}

void ScoreBarStar::Describe(engine::Fields& fields) {
  fields("WinStar", WinStar);
  fields("Particle", Particle);
}

void ScoreBarStar::ResetStar() {
  engine::KillTweens(*WinStar);
  WinStar->Host().SetActive(false);
  Particle->Clear();
}

void ScoreBarStar::PlayWinAnimation(int currentStarIndex) {
  LogManager::Debug(LogTags::ScoreBarStar, "Playing star {0}", currentStarIndex);
  constexpr AudioTag sounds[] = {AudioTag::UiGameplayStar1, AudioTag::UiGameplayStar2,
                                 AudioTag::UiGameplayStar3};
  AudioManager::Play(sounds[currentStarIndex], PlayMode::Frame);
  engine::Node& star = WinStar->Host();
  star.SetActive(true);
  star.SetScale(0.25f);
  WinStar->Color = engine::White.WithAlpha(0);
  engine::Sequence light(*WinStar);
  light.Append(engine::FadeTo(*WinStar, 1, 0.045f)).Join(engine::ScaleTo(star, 1.5f, 0.18f));
  light.Append(engine::ScaleTo(star, 0.5f, 0.18f));
  light.InsertCallback(0.225f, [this] { Particle->Play(); });
}

}  // namespace game
