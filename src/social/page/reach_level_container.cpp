#include "social/page/reach_level_container.h"

#include "engine/fields.h"
#include "engine/format.h"
#include "engine/label.h"
#include "engine/texts.h"
#include "social/social_helper.h"

namespace game {
namespace {
const engine::Register<ReachLevelContainer> registered{"ReachLevelContainer"};
}

void ReachLevelContainer::Describe(engine::Fields& fields) { fields("LevelText", LevelText); }

void ReachLevelContainer::OnEnabled() {
  LevelText->SetText(engine::Format(engine::Term("Page_Team_UnlockMessage"), SocialHelper::UnlockLevel));
}

}  // namespace game
