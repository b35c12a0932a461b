#include "play/goal_row.h"

#include <algorithm>

#include "board/goal.h"
#include "engine/node.h"
#include "engine/sprite.h"
#include "ui/shared_image_library.h"

namespace game {

void GoalRow::Show(const std::vector<Goal>& goals) const {
  const size_t count = std::min(goals.size(), Slots.size());
  for (size_t i = 0; i < Slots.size(); ++i) {
    engine::Node& slot = *Slots[i];
    slot.SetActive(i < count);
    if (i >= count) continue;
    engine::Sprite& icon = *Icons[i];
    icon.Picture = SharedImageLibrary::GetGoalSpriteByItemType(goals[i].Type);
    const engine::Vec2 size = icon.Picture.Size();
    const float longerSide = std::max(size.x, size.y);  // big pieces aren't shown larger than others
    icon.Size = size / longerSide * SharedImageLibrary::GoalImageScale(goals[i].Type);
    slot.SetPosition(engine::Vec2((float(i) - float(count - 1) / 2) * Distance, slot.Position().y));
  }
}

}  // namespace game
