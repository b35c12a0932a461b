#include "levels/match_type.h"

#include "engine/make_enum_names.h"

namespace game {

engine::ValueNames EnumNames(MatchType) { return engine::Names<MatchType, MatchTypeCount>(); }
std::string_view Name(MatchType type) {
  return IsColor(type) ? engine::NameOf<MatchType, MatchTypeCount>(type) : "None";
}

}  // namespace game
