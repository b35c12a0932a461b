// Makes a host name resolve to an address that the test chooses.
#pragma once

#include <string>

namespace support {

// Only one object may exist at a time. All other names are resolved as usual.
struct HostName {
  HostName(std::string name, std::string address);
  ~HostName();
  void MoveTo(std::string address);
};

}  // namespace support
