#include "items/can_box.h"

#include "engine/animator.h"
#include "engine/fields.h"
#include "engine/format.h"
#include "engine/random.h"
#include "engine/sprite.h"

namespace game {

static const engine::Register<CanBox> registered{"CanBox"};

void CanBox::Describe(engine::Fields& fields) {
  fields("Look", Look);
  fields("CurrentSpriteRenderer", CurrentSpriteRenderer);
  fields("CurrentAnimator", CurrentAnimator);
}

void CanBox::OnCreated() {
  CurrentSpriteRenderer->Picture = engine::Picture(engine::Format("items/can_{0}", Look + 1));
}

void CanBox::PlayShakeAnimation(int totalCount) {
  if (_isRemoved) return;
  const bool isFree = Id < 3 || (totalCount <= 7 && Id < 6) || totalCount <= 4;
  engine::Random& random = engine::Random::Visuals();
  CurrentAnimator->Play(isFree ? engine::Format("CanItemShakeUp{0}", random.Range(1, 4))
                               : engine::Format("CanItemShakeDown{0}", random.Range(1, 6)));
}

void CanBox::Remove() {
  _isRemoved = true;
  CurrentAnimator->Stop();
  CurrentSpriteRenderer->SetEnabled(false);
}

}  // namespace game
