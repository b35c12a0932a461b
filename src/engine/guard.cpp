#include "engine/guard.h"

#include <string>

#include "engine/log.h"
#include "engine/node.h"
#include "engine/type_name.h"

namespace engine {
namespace {

int failures = 0;

std::string Name(const Object& object) {
  if (const auto* node = dynamic_cast<const Node*>(&object)) return node->Path();
  const auto* component = dynamic_cast<const Component*>(&object);
  return TypeName(typeid(object)) + (component ? " at " + component->Host().Path() : "");
}

}  // namespace

void ReportFailure(std::string_view where, std::string_view what) {
  ++failures;
  Log(LogLevel::Error, where, what);
}

void ReportFailure(std::string_view where, Ref<const Object> owner, std::string_view what) {
  const Object* object = owner.Get();
  ReportFailure(object ? std::string(where) + " of " + Name(*object) : std::string(where), what);
}

int ReportedFailures() { return failures; }

}  // namespace engine
