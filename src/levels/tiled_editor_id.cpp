#include "levels/tiled_editor_id.h"

#include "engine/format.h"
#include "engine/make_enum_names.h"

namespace game {

engine::ValueNames EnumNames(TiledEditorId) { return engine::Names<TiledEditorId, TiledEditorIdCount>(); }
std::string_view Name(TiledEditorId id) { return engine::NameOf<TiledEditorId, TiledEditorIdCount>(id); }

GroupId AsGroupId(std::string_view groupName) {
  constexpr size_t letters = std::string_view("group").size();
  if (groupName.size() <= letters) return GroupId::None;
  const std::optional<int> number = engine::ToNumber<int>(groupName.substr(letters));
  if (!number || *number < 1 || *number > 11) return GroupId::None;
  return static_cast<GroupId>(Index(GroupId::None) + 1 + *number);
}

}  // namespace game
