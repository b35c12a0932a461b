// Decodes pictures in the QOI format (qoiformat.org), which is lossless and very fast to read.
#pragma once

#include <optional>
#include <string_view>

#include "engine/image.h"

namespace engine {

bool IsQoi(std::string_view file);
// Returns the decoded image, or nothing if the header is invalid or the file is truncated.
std::optional<Image> DecodeQoi(std::string_view file);

}  // namespace engine
