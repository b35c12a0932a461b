#include "store/string_helper.h"

#include <algorithm>
#include <stdexcept>

#include "engine/base64.h"
#include "engine/format.h"
#include "shell/string_extensions.h"

namespace game {
namespace {
constexpr char SplitChar = '|';
constexpr std::string_view NullMarker = "__null__";
}  // namespace

std::string StringHelper::ToStringRepresentation(const Fields& fields) {
  std::string text;
  for (const auto& field : fields) {
    if (&field != &fields.front()) text += SplitChar;
    text += engine::ToBase64(field ? *field : NullMarker);
  }
  return text;
}

StringHelper::Fields StringHelper::ToObjectsFromStringRepresentation(std::string_view text) {
  Fields fields;
  for (size_t from = 0; from <= text.size();) {
    const size_t end = std::min(text.find(SplitChar, from), text.size());
    auto field = engine::FromBase64(text.substr(from, end - from));
    if (!field) throw std::invalid_argument("a field is not Base64");
    if (field == NullMarker) field.reset();
    fields.push_back(std::move(field));
    from = end + 1;
  }
  return fields;
}

bool StringHelper::IsTrue(const std::optional<std::string>& field) {
  return engine::LowerCaseAscii(StringExtensions::Trim(field.value_or(""))) == "true";
}

}  // namespace game
