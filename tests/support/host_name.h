// Makes a host name resolve to an address that the test chooses.
#pragma once

#include <string>

namespace support {

// Resolves `name` to `address` while this object exists. All other names are resolved as usual. Only one
// object may exist at a time.
struct HostName {
  HostName(std::string name, std::string address);
  ~HostName();
  // Resolves the name to another address from now on.
  void MoveTo(std::string address);
};

}  // namespace support
