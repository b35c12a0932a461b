// Downloads new versions of the game's configuration, such as prices and filtered words, from the game
// server.
#pragma once

#include <functional>
#include <optional>
#include <string>
#include <string_view>
#include <utility>

#include "shell/log_manager.h"
#include "wire/codec.h"

namespace game {

struct RemoteConfigChecker {
  // Requests a configuration document that is newer than `version`. `onDataReceived` is called in a later
  // frame. It receives nothing if there is no newer document, or if the document is invalid.
  //   RemoteConfigChecker::FetchData<wire::RemoteConfigData>("badwords", version, [](auto newer) { … });
  template <wire::Message Document>
  static void FetchData(std::string_view name, int version,
                        std::function<void(std::optional<Document>)> onDataReceived) {
    Fetch(name, version,
          [onDataReceived = std::move(onDataReceived)](const std::optional<std::string>& data) {
            onDataReceived(data ? Read<Document>(*data) : std::nullopt);
          });
  }

 private:
  static void Fetch(std::string_view name, int version,
                    std::function<void(const std::optional<std::string>&)> onDone);

  template <wire::Message Document>
  static std::optional<Document> Read(const std::string& data) {
    try {
      return wire::Read<Document>(data);
    } catch (const wire::Error& error) {
      LogManager::Warning(LogTags::RemoteConfigChecker, "Can not read remote data: {0}.", error.what());
      return {};
    }
  }
};

}  // namespace game
