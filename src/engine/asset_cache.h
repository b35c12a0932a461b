// Files of one kind, each read when it is first asked for and kept until the run ends.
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

// T is made by T::FromText(text), which throws ValueError for what is wrong.
template <class T>
class AssetCache {
 public:
  explicit AssetCache(std::string folder) : _folder(std::move(folder)) {}

  // What assets/<folder>/<name>.json says; none when it is missing or broken, which is reported once.
  const T* Find(std::string_view name) {
    auto known = _read->find(name);
    if (known == _read->end()) known = _read->emplace(name, Read(name)).first;
    return known->second ? &*known->second : nullptr;
  }

 private:
  std::optional<T> Read(std::string_view name) const {
    const std::string path = _folder + "/" + std::string(name) + ".json";
    std::optional<T> made;
    Guarded(path, [&] {
      const std::optional<std::string> text = ReadAsset(path);
      if (!text) throw ValueError("there is no such file");
      made = T::FromText(*text);
    });
    return made;
  }

  std::string _folder;
  PerRun<std::map<std::string, std::optional<T>, std::less<>>> _read;
};

}  // namespace engine
