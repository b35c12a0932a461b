// A name of a host that leads wherever a test wants.
#pragma once

#include <string>

namespace support {

// One at a time; all other names are looked up as always.
struct HostName {
  HostName(std::string name, std::string address);
  ~HostName();
  void MoveTo(std::string address);
};

}  // namespace support
