#include "events/crown_rush_info_dialog.h"

#include <algorithm>

#include "engine/effect.h"
#include "engine/fields.h"
#include "engine/sprite.h"
#include "engine/visual_tweens.h"
#include "events/crown_rush_event_manager.h"
#include "events/general_event_manager.h"
#include "ui/audio_manager.h"
#include "ui/countdown.h"

namespace game {
namespace {

const engine::Register<CrownRushInfoDialog> registered{"CrownRushInfoDialog"};
const engine::Register<CrownRushInfoDialogStage> registeredStage{"CrownRushInfoDialogStage"};

constexpr int LastStage = CrownRushEventManager::MaxRushLevel;
constexpr float AnimationDuration = 0.7f, FadeDelay = 0.2f;

// Vertical positions of the bar's handle and of the effects on the bar, indexed by the player's number of
// crowns.
constexpr float HandleY[] = {-1.1f, -0.445f, 1.003f, 2.417f};
constexpr float ParticleY[] = {0, -0.65f, 0.895f, 2.455f};
constexpr float MinBarLength = 0.71f, BarStart = -1.02f;

// Fades the highlight of a stage in or out. After fading out, it stays active but invisible. It never has to
// fade in again, because the crown climbs only once while the dialog is open.
void FadeHighlight(engine::Sprite& highlight, bool in) {
  highlight.Host().SetActive(true);
  if (in) highlight.Color.A = 0;
  engine::FadeTo(highlight, in ? 1 : 0, in ? 1.2f : 0.5f);
}

}  // namespace

// --- Row for a stage ---

void CrownRushInfoDialogStage::Describe(engine::Fields& fields) {
  fields("Crown", Crown);
  fields("ArrowNormal", ArrowNormal);
  fields("ArrowSelected", ArrowSelected);
  fields("Arrows", Arrows);
  fields("Glows", Glows);
  fields("Highlights", Highlights);
}

void CrownRushInfoDialogStage::Select(bool selected, bool fade) {
  for (const auto& arrow : Arrows) arrow->Picture = selected ? ArrowSelected : ArrowNormal;
  for (const auto& glow : Glows) glow->Host().SetActive(selected);
  for (const auto& highlight : Highlights) {
    if (fade && highlight->Host().ActiveSelf() != selected)
      FadeHighlight(*highlight, selected);
    else
      highlight->Host().SetActive(selected);
  }
}

void CrownRushInfoDialogStage::PlayUnlock() {
  const float scale = Crown->Scale().x;
  engine::Sequence leap(*Crown);
  leap.Append(engine::ScaleTo(*Crown, 1, 0.1f).SetEase(engine::Ease::OutCubic));
  leap.Append(engine::ScaleTo(*Crown, 0.6f, 0.1f).SetEase(engine::Ease::OutSine));
  leap.Append(engine::ScaleTo(*Crown, scale, 0.8f).SetEase(engine::Ease::OutElastic));
}

// --- Dialog with the player's progress ---

void CrownRushInfoDialog::Describe(engine::Fields& fields) {
  OnCloseCallbackDialog::Describe(fields);
  fields("Stages", Stages);
  fields("Handle", Handle);
  fields("BarBottom", BarBottom);
  fields("BarUp", BarUp);
  fields("AnimationCurve", AnimationCurve);
  fields("UnlockParticles", UnlockParticles);
  fields("CrownParticles", CrownParticles);
  fields("Countdown", Countdown);
}

void CrownRushInfoDialog::DialogCreated() {
  OnCloseCallbackDialog::DialogCreated();
  CrownRushEventManager* event = GeneralEventManager::CrownRush();
  Countdown->Start(event ? event->Duration() : 0);
  if (!event) return SetStage(0, 0);
  const bool hasNews = event->ShouldShowInfoPopupAutomatically;
  SetStage(hasNews ? event->PreviousCrownStage() : event->CrownStage(), event->CrownStage());
  if (hasNews) event->InfoPopupDisplayedAutomatically();
}

// Shows the stage `current`. Once the dialog is open, the crown climbs from there to the stage `next`.
void CrownRushInfoDialog::SetStage(int current, int next) {
  _currentStage = std::clamp(current, 0, LastStage);
  _nextStage = std::clamp(next, 0, LastStage);
  Handle->SetActive(_nextStage > 0);
  BarBottom->Host().SetActive(_nextStage > 0);
  SelectStage(_currentStage, false);
  BarUp->Host().SetActive(_currentStage == LastStage);
  Handle->SetPosition({0, HandleY[_currentStage], Handle->Position().z});
  UpdateBar();
}

void CrownRushInfoDialog::SelectStage(int stage, bool fade) {
  for (int i = 0; i < int(Stages.size()); ++i) Stages[size_t(i)]->Select(i == stage - 1, fade);
}

// Fills the bar up to the handle. The picture of the filled part is rotated, so its width is the length of
// that part.
void CrownRushInfoDialog::UpdateBar() {
  const float length = std::max(0.0f, Handle->Position().y - HandleY[1] + MinBarLength);
  BarBottom->Size.x = length;
  BarBottom->Host().SetPosition({0, length / 2 + BarStart, BarBottom->Host().Position().z});
}

void CrownRushInfoDialog::PlayedIn() {
  if (_nextStage == 0) return;
  if (_nextStage == _currentStage) return PlayStageEffects(CrownParticles);
  AnimateHandle();
}

void CrownRushInfoDialog::AnimateHandle() {
  AudioManager::Play(AudioTag::CrownInfoDialogFill, PlayMode::Frame);
  engine::Sequence climb(*this);
  climb.Insert(0, engine::MoveToY(*Handle, HandleY[_nextStage], AnimationDuration)
                      .SetEase(AnimationCurve)
                      .OnUpdate([this] { UpdateBar(); }));
  climb.InsertCallback(FadeDelay, [this] { SelectStage(_nextStage, true); });
  climb.InsertCallback(0.75f * AnimationDuration, [this] {
    BarUp->Host().SetActive(_nextStage == LastStage);
    AudioManager::Play(AudioTag::CrownInfoDialogParticle, PlayMode::Frame);
    PlayStageEffects(UnlockParticles);
    Stages[size_t(_nextStage - 1)]->PlayUnlock();
    PlayStageEffects(CrownParticles);
  });
}

void CrownRushInfoDialog::PlayStageEffects(const std::vector<engine::Link<engine::Effect>>& effects) const {
  for (const auto& effect : effects) {
    engine::Vec3 position = effect->Host().Position();
    position.y = ParticleY[_nextStage];
    effect->Host().SetPosition(position);
    effect->Play();
  }
}

}  // namespace game
