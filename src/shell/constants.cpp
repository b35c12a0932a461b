#include "shell/constants.h"

#include "engine/fields.h"
#include "engine/value.h"

namespace game {

BriskletConfig BriskletConfig::Parse(std::string_view document) {
  const engine::Value value = engine::Value::Parse(document);
  if (!value.IsObject()) throw engine::ValueError("the configuration is no object");
  BriskletConfig config;
  const engine::Value* maxLevel = value.Find("MaxLevel");
  if (maxLevel && !engine::ReadField(*maxLevel, config.MaxLevel))
    throw engine::ValueError("MaxLevel has another type");
  return config;
}

}  // namespace game
