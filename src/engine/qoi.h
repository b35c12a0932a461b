// Reads pictures in the QOI format (qoiformat.org): lossless, and quicker to read than any other.
#pragma once

#include <optional>
#include <string_view>

#include "engine/image.h"

namespace engine {

bool IsQoi(std::string_view file);
// Straight into the image's own memory. None for a file that is broken or cut off.
std::optional<Image> DecodeQoi(std::string_view file);

}  // namespace engine
