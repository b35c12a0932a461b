#include "shell/constants.h"

#include "engine/fields.h"
#include "engine/value.h"

namespace game {

BriskletConfig BriskletConfig::Parse(std::string_view document) {
  const engine::Value value = engine::Value::Parse(document);
  if (!value.IsObject()) throw engine::ValueError("the configuration is no object");
  BriskletConfig config;
  const auto read = [&](const char* name, auto& field) {
    const engine::Value* member = value.Find(name);
    if (member && !engine::ReadField(*member, field))
      throw engine::ValueError(std::string(name) + " has another type");
  };
  read("MaxLevel", config.MaxLevel);
  return config;
}

}  // namespace game
