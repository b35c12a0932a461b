#include "engine/guard.h"

#include <string>

#include "engine/log.h"
#include "engine/node.h"
#include "engine/type_name.h"

namespace engine {
namespace {

int failureCount = 0;

std::string Name(const Object& object) {
  if (const auto* node = dynamic_cast<const Node*>(&object)) return node->Path();
  const auto* component = dynamic_cast<const Component*>(&object);
  return TypeName(typeid(object)) + (component ? " at " + component->Host().Path() : "");
}

}  // namespace

void ReportFailure(std::string_view context, std::string_view message) {
  ++failureCount;
  Log(LogLevel::Error, context, message);
}

void ReportFailure(std::string_view context, Ref<const Object> owner, std::string_view message) {
  const Object* object = owner.Get();
  ReportFailure(object ? std::string(context) + " of " + Name(*object) : std::string(context), message);
}

int ReportedFailureCount() { return failureCount; }

}  // namespace engine
