#include "play/shuffle_animation.h"

#include "board/cell.h"
#include "board/fall_manager.h"
#include "engine/node.h"
#include "engine/tween.h"
#include "items/item.h"
#include "ui/audio_manager.h"

namespace game {
namespace {

// Blocks falls and taps while a shuffled piece flies. Attached to the piece during the flight.
class ShuffleAnimation : public engine::Component {
 public:
  void Start() {
    if (_tapBlocker) return;
    _tapBlocker = FallManager::IncreaseMechanicAnimation();
    _fallBlocker = FallManager::IncreaseWaitingFallBlocker();
  }
  void OnDisabled() override {
    _tapBlocker.Release();
    _fallBlocker.Release();
  }

 private:
  engine::Hold _tapBlocker, _fallBlocker;
};

}  // namespace

// Flies the piece to the cell that it has got in the shuffle.
void ShuffleWith(Item& item, Cell& target, Sorting targetSorting) {
  auto& animation = item.Host().GetOrAdd<ShuffleAnimation>();
  animation.Start();
  engine::Sequence flight;
  flight.SetOwner(item);
  flight.Insert(0.3f, engine::MoveTo(item.Host(), target.GetFrozenLocalPosition(), 1)
                          .SetEase(engine::Ease::InOutBack, 1.56f));
  flight.InsertCallback(0.5f, [&item, targetSorting] {
    AudioManager::Play(AudioTag::BoosterDice, PlayMode::Frame);
    item.ChangeSorting(targetSorting);
  });
  flight.OnComplete([&animation] { engine::Node::Destroy(animation); });
}

}  // namespace game
