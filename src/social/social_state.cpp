#include "social/social_state.h"

#include "engine/make_enum_names.h"

namespace game {

engine::ValueNames EnumNames(SocialState) { return engine::Names<SocialState, 7>(); }

}  // namespace game
