#include "engine/preferences.h"

#include <memory>
#include <nlohmann/json.hpp>

#include "engine/files.h"
#include "engine/log.h"

namespace engine {
namespace {
Files::Path File() { return Files::Current().DataFolder() / "preferences.json"; }
}  // namespace

Preferences& Preferences::Current() {
  static std::unique_ptr<Preferences> current;
  if (!current || current->_files != Files::Current().Number()) current.reset(new Preferences);
  return *current;
}

Preferences::Preferences() : _files(Files::Current().Number()) {
  const auto text = Files::Current().Read(File());
  if (!text) return;
  const auto stored = nlohmann::json::parse(*text, nullptr, false);
  if (!stored.is_object()) {
    // Kept for whoever wants to find out what happened; the game goes on with none.
    Log(LogLevel::Error, "Preferences", "the stored preferences can't be read");
    Files::Current().Move(File(), File().replace_extension(".broken"));
    return;
  }
  for (const auto& [key, value] : stored.items()) {
    if (value.is_string()) _values[key] = value.get<std::string>();
    if (value.is_number_float()) _values[key] = value.get<float>();
    if (value.is_number_integer()) _values[key] = value.get<int>();
  }
}

int Preferences::GetInt(std::string_view key, int otherwise) const {
  const auto found = _values.find(key);
  const int* value = found == _values.end() ? nullptr : std::get_if<int>(&found->second);
  return value ? *value : otherwise;
}

float Preferences::GetFloat(std::string_view key, float otherwise) const {
  const auto found = _values.find(key);
  const float* value = found == _values.end() ? nullptr : std::get_if<float>(&found->second);
  return value ? *value : otherwise;
}

std::string Preferences::GetString(std::string_view key, std::string_view otherwise) const {
  const auto found = _values.find(key);
  const auto* value = found == _values.end() ? nullptr : std::get_if<std::string>(&found->second);
  return value ? *value : std::string(otherwise);
}

void Preferences::Set(std::string_view key, Value value) {
  const auto found = _values.find(key);
  if (found != _values.end() && found->second == value) return;
  _values.insert_or_assign(std::string(key), std::move(value));
  _changed = true;
}

void Preferences::DeleteKey(std::string_view key) {
  const auto found = _values.find(key);
  if (found == _values.end()) return;
  _values.erase(found);
  _changed = true;
}

bool Preferences::Save() {
  if (!_changed) return true;
  nlohmann::json stored = nlohmann::json::object();
  for (const auto& [key, value] : _values) std::visit([&](const auto& v) { stored[key] = v; }, value);
  const std::string text = stored.dump(1, ' ', false, nlohmann::json::error_handler_t::replace);
  _changed = !Files::Current().Write(File(), text, FileAccess::OwnerOnly);
  return !_changed;
}

}  // namespace engine
