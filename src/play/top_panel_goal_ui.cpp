#include "play/top_panel_goal_ui.h"

#include <algorithm>

#include "board/goal.h"
#include "board/hint_manager.h"
#include "engine/effect.h"
#include "engine/fields.h"
#include "engine/label.h"
#include "engine/sprite.h"
#include "ui/audio_manager.h"
#include "ui/shared_image_library.h"

namespace game {
namespace {

const engine::Register<TopPanelGoalUI> registered{"TopPanelGoalUI"};

// Scale and position of the check mark if there are four goals, which leaves less room for each.
constexpr float SmallCheckScale = 0.85f, SmallCheckY = -0.358f;

}  // namespace

void TopPanelGoalUI::Describe(engine::Fields& fields) {
  fields("GoalImage", GoalImage);
  fields("CountText", CountText);
  fields("CheckImage", CheckImage);
  fields("CheckParticle", CheckParticle);
  fields("RingParticle", RingParticle);
  fields("StarParticle", StarParticle);
}

void TopPanelGoalUI::OnCreated() {
  _initialScale = GoalImage->Host().Scale().x;
  _checkY = CheckImage->Position().y;
}

void TopPanelGoalUI::Init(const Goal& source, bool shouldScaleDown) {
  Host().SetActive(true);
  _hitAnimation.Kill();
  _flyingPieceCount = 0;
  _checkScale = shouldScaleDown ? SmallCheckScale : 1;
  CheckImage->SetPosition({CheckImage->Position().x, shouldScaleDown ? SmallCheckY : _checkY});

  GoalImage->Picture = SharedImageLibrary::GetGoalSpriteByItemType(source.Type);
  const engine::Vec2 size = GoalImage->Picture.Size();
  GoalImage->Size = size / std::max(size.x, size.y);
  _goalImageScale = _initialScale * SharedImageLibrary::GoalImageScale(source.Type);
  GoalImage->Host().SetScale(_goalImageScale);

  CountText->SetText(GoalCountText(source.Count));
  ShowCount();
}

float TopPanelGoalUI::WorldScaleOfImage() const {
  return GoalImage->Host().Parent()->WorldScale().x * _goalImageScale;
}

void TopPanelGoalUI::ShowCount() {
  StopRoutines();
  engine::KillTweens(*CheckImage);
  CountText->SetEnabled(true);
  CheckImage->SetActive(false);
  _isChecked = false;
}

void TopPanelGoalUI::UpdateGoalCount(int count, bool skipCheckAnimation) {
  // More pieces may still appear for this goal, so 0 becomes "?" instead of a check mark.
  if (skipCheckAnimation) return CountText->SetText(GoalCountText(count));
  CountText->SetText(std::to_string(count));
  if (count > 0) return ShowCount();  // a goal that was already met can need pieces again
  CountText->SetEnabled(false);
  if (_isChecked) return;
  _isChecked = true;
  StartRoutine(PlayGoalCheckAnimation());
}

void TopPanelGoalUI::PlayGoalCollectHit() {
  --_flyingPieceCount;
  RingParticle->Play();
  engine::Node& image = GoalImage->Host();
  _hitAnimation.Kill();
  image.SetScale(_goalImageScale);
  const float strength = 0.2f * _goalImageScale;
  _hitAnimation = engine::PunchScale(image, {strength, strength, 0}, 0.22f);
  if (_flyingPieceCount <= 0) StarParticle->Play();
}

engine::Routine TopPanelGoalUI::PlayGoalCheckAnimation() {
  while (_flyingPieceCount > 0) co_await engine::NextFrame();
  if (auto* hints = HintManager::Instance()) hints->UpdateGoalHints();
  AudioManager::Play(AudioTag::UiGoalComplete, PlayMode::Frame);
  CountText->SetEnabled(false);
  CheckImage->SetActive(true);
  CheckImage->SetScale(3);
  engine::Sequence pop(*CheckImage);
  pop.Append(engine::ScaleTo(*CheckImage, _checkScale, 0.3f).SetEase(engine::Ease::OutBack, 2));
  pop.InsertCallback(0.1f, [this] { CheckParticle->Play(); });
}

}  // namespace game
