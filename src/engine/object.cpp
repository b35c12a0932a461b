#include "engine/object.h"

#include <vector>

#include "engine/type_name.h"

namespace engine {
namespace {

// Slots of all objects. The table is never destroyed, because static objects may still need it after the end
// of main.
struct Table {
  std::vector<detail::ObjectSlot> Slots{1};
  std::vector<uint32_t> FreeSlots;
};

Table& Objects() {
  static Table* table = new Table;
  return *table;
}

}  // namespace

Object::Object() {
  Table& table = Objects();
  if (table.FreeSlots.empty()) {
    _slot = static_cast<uint32_t>(table.Slots.size());
    table.Slots.emplace_back();
    detail::objectSlots = table.Slots.data();  // Ref and Link read the slots directly, for speed
  } else {
    _slot = table.FreeSlots.back();
    table.FreeSlots.pop_back();
  }
  table.Slots[_slot].Target = this;
}

Object::~Object() {
  detail::ObjectSlot& slot = detail::objectSlots[_slot];
  slot.Target = nullptr;
  ++slot.RefGeneration;
  ++slot.LinkGeneration;
  Objects().FreeSlots.push_back(_slot);
}

void Object::InvalidateRefs() { ++detail::objectSlots[_slot].RefGeneration; }

namespace detail {
void ThrowEmptyReference(const std::type_info& to) {
  throw EmptyReferenceError("an empty reference to " + TypeName(to) + " was used");
}
}  // namespace detail

}  // namespace engine
