// MD5 digests, used as short names and checksums. They aren't secure.
#pragma once

#include <string>
#include <string_view>

namespace engine {

// Returns the digest of the bytes as 32 lower-case hexadecimal digits.
std::string Md5(std::string_view bytes);

}  // namespace engine
