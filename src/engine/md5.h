// The MD5 digest: short fixed names for texts. It protects nothing.
#pragma once

#include <string>
#include <string_view>

namespace engine {

// The digest of the bytes as 32 lower-case hexadecimal digits.
std::string Md5(std::string_view bytes);

}  // namespace engine
