#include "support/host_name.h"

#include <dlfcn.h>
#include <netdb.h>

#include <mutex>
#include <utility>

namespace {

std::mutex nameMutex;  // libraries resolve names on other threads
std::string fakeName, fakeAddress;

std::string ReplaceFakeName(const char* name) {
  const std::lock_guard lock(nameMutex);
  return name && name == fakeName ? fakeAddress : std::string(name ? name : "");
}

}  // namespace

// Replaces the system's function, so that libraries get the fake address, too.
extern "C" int getaddrinfo(const char* name, const char* service, const addrinfo* hints, addrinfo** result) {
  static const auto system = reinterpret_cast<decltype(&getaddrinfo)>(dlsym(RTLD_NEXT, "getaddrinfo"));
  const std::string resolved = ReplaceFakeName(name);
  return system(name ? resolved.c_str() : nullptr, service, hints, result);
}

namespace support {

HostName::HostName(std::string name, std::string address) {
  const std::lock_guard lock(nameMutex);
  fakeName = std::move(name);
  fakeAddress = std::move(address);
}

HostName::~HostName() {
  const std::lock_guard lock(nameMutex);
  fakeName.clear();
}

void HostName::MoveTo(std::string address) {
  const std::lock_guard lock(nameMutex);
  fakeAddress = std::move(address);
}

}  // namespace support
