#include "items/soap_item.h"

#include "board/cell.h"
#include "board/level.h"
#include "engine/random.h"
#include "engine/sprite.h"
#include "items/bubble_controller.h"
#include "items/item_resources.h"
#include "play/score_manager.h"
#include "shell/object_pool.h"
#include "ui/audio_manager.h"

namespace game {
using engine::Vec3;

namespace {

const engine::Register<SoapItem> registered{"SoapItem"};
const engine::Register<SoapBubbleAnimation> registeredBubble{"SoapBubbleAnimation"};

constexpr float PlopDelay = 0.55f;

}  // namespace

bool SoapItem::TryExplode(bool forceSameFrame) {
  if (++_hits > 1) return false;
  if (CanRaiseScore()) ScoreManager::RaiseScore(GetScore());
  StartRoutine(ExplodeNextFrame());
  return false;
}

engine::Routine SoapItem::ExplodeNextFrame() {
  co_await engine::NextFrame();
  if (Cell* cell = CurrentCell()) {
    // The soap leaves its cell first. An empty cell gets a bubble only if another piece can fall into it.
    SetCurrentCell(nullptr);
    PlayBubbleAnimation(*cell);
  }
  CurrentLevel->DecreaseItemCountOnGrid(ItemType::Soap);
  CurrentLevel->DecreaseGoal(ItemType::Soap);
  StartExplode();
}

// Throws the bubbles and raises the goal for them. Goes clockwise, starting with the cell on the left. The
// soap's own cell comes last.
void SoapItem::PlayBubbleAnimation(Cell& from) {
  std::vector<Cell*> cells(from.GetCachedNeigbours(true).begin(), from.GetCachedNeigbours(true).end());
  cells.push_back(&from);
  int thrown = 0;
  for (Cell* cell : cells) {
    if (!BubbleController::CanTakeBubble(*cell)) continue;
    ++thrown;
    cell->AddBubble(true);
    engine::Node& bubble = ObjectPool::Current().Spawn(*Resources->Animators[0], {0, 0, 0}, Host().Parent());
    bubble.SetWorldPosition(Host().WorldPosition());
    bubble.Get<SoapBubbleAnimation>()->Prepare(*cell);
    CurrentLevel->IncreaseGoal(ItemType::Bubble);
  }
  if (thrown > 0 && !Resources->AudioClips.empty())
    AudioManager::PlayAudioPropsLater(PlopDelay, Resources->AudioClips[0], PlayMode::Frame);
}

void SoapItem::PlayOnExplodeStartedAnimation() {
  PlayParticle(0);
  PlayAudio(1);
}

// Starts the flight to a cell. On arrival, the cell gets its bubble.
void SoapBubbleAnimation::Prepare(Cell& to) {
  const float seconds = engine::Random::Visuals().Range(0.4f, 0.6f);
  engine::MoveToWorld(Host(), to.GetFrozenPosition(), seconds)
      .SetEase(engine::Ease::OutBack)
      .SetOwner(*this)
      .OnComplete([this, target = engine::Ref<Cell>(to)] {
        if (target) target->ApplyReservedBubble(this);
        ObjectPool::Current().Recycle(Host());
      });
}

engine::Tween SoapBubbleAnimation::ShowBubble(engine::Sprite& bubble) {
  engine::Node& shown = bubble.Host();
  shown.SetScale(1);
  engine::Sequence wobble;
  for (const Vec3 scale : {Vec3(1.2f, 0.9f, 1), Vec3(1, 1.2f, 1), Vec3(1.1f, 1, 1), Vec3(1, 1, 1)})
    wobble.Append(engine::ScaleTo(shown, scale, 0.1f).SetEase(engine::Ease::Linear));
  wobble.SetOwner(bubble);
  return wobble;
}

}  // namespace game
