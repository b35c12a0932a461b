// Decodes pictures in the QOI format (qoiformat.org), which is lossless and very fast to read.
#pragma once

#include <optional>
#include <string_view>

#include "engine/image.h"

namespace engine {

// Returns the decoded image, or nothing if this isn't a QOI file or if it is truncated.
std::optional<Image> DecodeQoi(std::string_view file);

}  // namespace engine
