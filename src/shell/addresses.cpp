#include "shell/addresses.h"

#include <algorithm>
#include <map>

#include "engine/assets.h"
#include "engine/guard.h"
#include "engine/per_run.h"
#include "engine/value.h"
#include "shell/log_manager.h"

namespace game {
namespace {

// Contents of addresses.json or keys.json, read on first use.
class ServiceFile {
 public:
  explicit ServiceFile(const char* file) : _file(file) {}

  // Returns the address or key of a service. If the file doesn't list the service, logs an error and returns
  // an empty string.
  std::string& operator[](std::string_view service) {
    if (_values->empty()) engine::RunGuarded(_file, [this] { Read(); });
    const auto found = _values->find(service);
    if (found != _values->end()) return found->second;
    engine::ReportFailure(_file, "no entry for " + std::string(service));
    return (*_values)[std::string(service)];
  }

 private:
  void Read() {
    const auto file = engine::ReadAsset(_file);
    if (!file) throw std::runtime_error("the file is missing");
    for (const auto& [service, value] : engine::Value::Parse(*file).Members())
      _values->emplace(service, LoadsServiceFiles ? value.AsString() : "");
  }

  const char* _file;
  engine::PerRun<std::map<std::string, std::string, std::less<>>> _values;
};

ServiceFile addresses("addresses.json"), keys("keys.json");

// Whether the address belongs to this server. Only a port or a path may follow the server's name, because
// "http://localhost:80@example.com" is another machine.
bool IsOnServer(std::string_view address, std::string_view server) {
  if (!address.starts_with(server)) return false;
  const std::string_view rest = address.substr(server.size());
  const std::string_view port = rest.substr(0, rest.find('/'));
  return port.empty() || (port[0] == ':' && port.find_first_not_of("0123456789", 1) == port.npos);
}

}  // namespace

bool IsSafeAddress(std::string_view address) {
  return address.starts_with("https://") || IsOnServer(address, "http://127.0.0.1") ||
         IsOnServer(address, "http://localhost");
}

std::string Address(std::string_view service) {
  const std::string& address = addresses[service];
  if (address.empty() || IsSafeAddress(address)) return address;
  LogManager::Error(LogTags::NetworkHelper, "The address of {0} is not safe.", service);
  return {};
}

std::string Address(std::string_view service, std::string_view path) {
  std::string address = Address(service);
  if (address.empty()) return address;
  if (address.ends_with('/')) address.pop_back();
  return address.append(path.starts_with('/') ? "" : "/").append(path);
}

std::string Key(std::string_view service) { return keys[service]; }

void SetAddress(std::string_view service, std::string address) { addresses[service] = std::move(address); }
void SetKey(std::string_view service, std::string key) { keys[service] = std::move(key); }

}  // namespace game
