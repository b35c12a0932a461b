#include "support/host_name.h"

#include <dlfcn.h>
#include <netdb.h>

#include <mutex>
#include <utility>

namespace {

std::mutex one;  // libraries resolve names on other threads
std::string known, leads_to;

std::string Resolved(const char* name) {
  const std::lock_guard lock(one);
  return name && name == known ? leads_to : std::string(name ? name : "");
}

}  // namespace

// Replaces the system's function, also for libraries.
extern "C" int getaddrinfo(const char* name, const char* service, const addrinfo* hints, addrinfo** result) {
  static const auto system = reinterpret_cast<decltype(&getaddrinfo)>(dlsym(RTLD_NEXT, "getaddrinfo"));
  const std::string resolved = Resolved(name);
  return system(name ? resolved.c_str() : nullptr, service, hints, result);
}

namespace support {

HostName::HostName(std::string name, std::string address) {
  const std::lock_guard lock(one);
  known = std::move(name);
  leads_to = std::move(address);
}

HostName::~HostName() {
  const std::lock_guard lock(one);
  known.clear();
}

void HostName::MoveTo(std::string address) {
  const std::lock_guard lock(one);
  leads_to = std::move(address);
}

}  // namespace support
