#include "shell/play_random_skeleton_animations.h"

#include "engine/animator.h"
#include "engine/backdrop.h"
#include "engine/fields.h"
#include "shell/statistics.h"

namespace game {
namespace {
const engine::Register<PlayRandomSkeletonAnimations> registered{"PlayRandomSkeletonAnimations"};
constexpr int FramesBetweenAnimations = 6;
}  // namespace

void PlayRandomSkeletonAnimations::Describe(engine::Fields& fields) {
  fields("AnimationNames", AnimationNames);
  fields("AnimationWeights", AnimationWeights);
}

void PlayRandomSkeletonAnimations::OnStart() {
  engine::Animator* animator = Host().Get<engine::Animator>();
  if (!animator) return;
  Statistics::ConvertToWeightedArray(AnimationWeights);
  animator->Completed.Subscribe(*this,
                                [this](const engine::Clip&) { _framesLeft = FramesBetweenAnimations; });
}

// Starts the next animation when the pause is over. Counts frames instead of starting a routine, which would
// allocate memory each time, even while the map is idle.
void PlayRandomSkeletonAnimations::OnFrame() {
  if (_framesLeft == 0 || engine::Backdrop::IsPaused(Host()) || --_framesLeft > 0) return;
  const int next = Statistics::GetRandomWeightedIndex(AnimationWeights, engine::Random::Visuals());
  if (next >= 0 && next < int(AnimationNames.size()))
    Host().Get<engine::Animator>()->Play(AnimationNames[size_t(next)]);
}

}  // namespace game
