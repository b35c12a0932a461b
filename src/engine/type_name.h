// Names of classes, as written in the code, for logs.
#pragma once

#include <string>
#include <typeinfo>

namespace engine {

// Returns the name without its namespaces: "Level".
std::string TypeName(const std::type_info& type);

}  // namespace engine
