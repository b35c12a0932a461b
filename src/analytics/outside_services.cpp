#include "analytics/outside_services.h"

#include "data/database_manager.h"
#include "engine/guard.h"
#include "shell/addresses.h"
#include "shell/log_manager.h"

namespace game {

void SendToService(std::string_view service, std::string_view event, const Parameters& parameters) {
  if (Key(service).empty()) return;
  std::string text;
  for (const auto& [name, value] : parameters) text += " " + name + ":" + value;
  LogManager::Debug(LogTags::Attribution, "{0} > {1}{2}", service, event, text);
  if (!*SendToLibrary) return;
  const auto send = [service = std::string(service), event = std::string(event), parameters] {
    engine::RunGuarded(service, [&] { (*SendToLibrary)(service, event, parameters); });
  };
  DatabaseManager::Instance()->AfterCommit(send);  // drops it if the reported change can't be stored
}

}  // namespace game
