// What a class is called in the code, for logs.
#pragma once

#include <string>
#include <typeinfo>

namespace engine {

// Without the namespaces that it stands in: "Level".
std::string TypeName(const std::type_info& type);

}  // namespace engine
