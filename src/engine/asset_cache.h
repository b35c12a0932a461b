// Cache for asset files of one type, such as clips. Each file is read on first use and kept until the game
// shuts down.
#pragma once

#include <map>
#include <optional>
#include <string>
#include <string_view>

#include "engine/assets.h"
#include "engine/guard.h"
#include "engine/per_run.h"
#include "engine/value.h"

namespace engine {

// Cache for assets of type T. T::FromText(text) creates an asset, or throws a ValueError if the text is
// invalid.
template <class T>
class AssetCache {
 public:
  explicit AssetCache(std::string folder) : _folder(std::move(folder)) {}

  // Returns the content of assets/<folder>/<name>.json. If the file is missing or invalid, logs an error once
  // and returns null.
  const T* Find(std::string_view name) {
    auto known = _read->find(name);
    if (known == _read->end()) known = _read->emplace(name, Read(name)).first;
    return known->second ? &*known->second : nullptr;
  }

 private:
  // Reads an asset. If that fails, RunGuarded logs the exception, and the result is empty.
  std::optional<T> Read(std::string_view name) const {
    const std::string path = _folder + "/" + std::string(name) + ".json";
    std::optional<T> asset;
    RunGuarded(path, [&] {
      const std::optional<std::string> text = ReadAsset(path);
      if (!text) throw ValueError("no such file");
      asset = T::FromText(*text);
    });
    return asset;
  }

  std::string _folder;
  PerRun<std::map<std::string, std::optional<T>, std::less<>>> _read;
};

}  // namespace engine
