#include "items/fish_item.h"

#include "board/cell.h"
#include "board/item_description.h"
#include "board/level.h"
#include "engine/animator.h"
#include "engine/effect.h"
#include "engine/fields.h"
#include "items/bubble_animation.h"
#include "items/bubble_controller.h"
#include "items/item_resources.h"
#include "levels/item_catalogue.h"
#include "shell/object_pool.h"

namespace game {
namespace {
const engine::Register<FishItem> registered{"FishItem"};
}

void FishItem::Describe(engine::Fields& fields) {
  SpriteBasedItem::Describe(fields);
  fields("Container", Container);
  fields("CurrentAnimator", CurrentAnimator);
  fields("ThrowParticle", ThrowParticle);
}

void FishItem::Configure(const ItemDescription& description) {
  _facesLeft = VariantOf(ItemType::Fish, description.TiledEditorId) == 1;
  Container->SetScale({_facesLeft ? -1.0f : 1.0f, 1, 1});
}

void FishItem::OnItemCreated(Level& level) {
  SpriteBasedItem::OnItemCreated(level);
  BubbleController::Instance()->TrySleepGenerators.Subscribe(*this, [this] { Sleep(); });
}

int& FishItem::IncomingFireworksRocketCount() { return BubbleController::Instance()->IncomingRockets; }

int FishItem::GetLayerCount() const { return CurrentLevel->LeftBubbleCount(); }

// Neighbouring fish overlap a little, so the one on the right is drawn in front.
void FishItem::ChangeSorting(Sorting sorting) {
  SpriteBasedItem::ChangeSorting(sorting.Above(50 + (CurrentCell() ? 10 * CurrentCell()->X : 0)));
}

bool FishItem::TryExplode(bool forceSameFrame) {
  if (!AlreadyHit(forceSameFrame)) StartRoutine(GenerateBubbles());
  return false;
}

// Throws one bubble in the next frame, if the goal still needs one and there is a cell for it.
engine::Routine FishItem::GenerateBubbles() {
  co_await engine::NextFrame();
  const int left = CurrentLevel->LeftBubbleCount();
  Cell* target = left > 0 ? BubbleController::Instance()->GetRandomCell() : nullptr;
  if (!target) co_return;
  Throw(*target);
  if (left == 1) BubbleController::Instance()->TrySleepGenerators();
}

void FishItem::Throw(Cell& target) {
  target.AddBubble(true);
  _isPlayingAnimation = true;
  CurrentAnimator->Play("BubbleGeneratorThrow");
  engine::Node& flight = ObjectPool::Current().Spawn(*Resources->Animators[0], {0, 0, 0}, Host().Parent());
  flight.Get<BubbleAnimation>()->Prepare(*CurrentCell(), target, _facesLeft,
                                         [self = engine::Ref<FishItem>(*this)] {
                                           if (self) self->OnThrowAnimationComplete();
                                         });
}

void FishItem::OnThrowAnimationComplete() {
  ThrowParticle->Play();
  _isPlayingAnimation = false;
  if (_isSleeping) CurrentAnimator->Play("BubbleGeneratorSleep");
}

void FishItem::Sleep() {
  if (!std::exchange(_isSleeping, true) && !_isPlayingAnimation)
    CurrentAnimator->Play("BubbleGeneratorSleep");
}

void FishItem::UpdateView() {
  if (_isSleeping) CurrentAnimator->Play("BubbleGeneratorSleep", 1);
}

}  // namespace game
