#include "engine/preferences.h"

#include <memory>
#include <nlohmann/json.hpp>

#include "engine/files.h"
#include "engine/log.h"
#include "engine/md5.h"

namespace engine {
namespace {

// Key of the digest of all other values.
constexpr const char* digestKey = "Digest";

Files::Path FilePath() { return Files::Current().DataFolder() / "preferences.json"; }
Files::Path BackupPath() { return FilePath().replace_extension(".copy"); }

std::string AsText(const nlohmann::json& values) {
  return values.dump(1, ' ', false, nlohmann::json::error_handler_t::replace);
}

// Returns the digest of the values as it is stored: inside a list, because older versions of the game ignore
// lists.
nlohmann::json DigestOf(const nlohmann::json& values) { return nlohmann::json::array({Md5(AsText(values))}); }

}  // namespace

Preferences& Preferences::Current() {
  static std::unique_ptr<Preferences> current;
  if (!current || current->_filesId != Files::Current().InstanceId()) current.reset(new Preferences);
  return *current;
}

Preferences::Preferences() : _filesId(Files::Current().InstanceId()) {
  Files& files = Files::Current();
  const auto text = files.Read(FilePath());
  if (Load(text)) return;
  if (text) {
    // Keeps the damaged file, so that developers can find the cause.
    Log(LogLevel::Error, "Preferences", "the stored preferences are damaged");
    files.Move(FilePath(), FilePath().replace_extension(".broken"));
  }
  _changed = Load(files.Read(BackupPath()));
}

// Reads the values from the text of a file. Returns false if the file is missing or damaged. A digest of the
// values reveals damage even if the text is still valid JSON.
bool Preferences::Load(const std::optional<std::string>& text) {
  auto stored = nlohmann::json::parse(text.value_or(""), nullptr, false);
  if (!stored.is_object()) return false;
  const nlohmann::json digest = stored.value(digestKey, nlohmann::json());
  stored.erase(digestKey);
  if (!digest.is_null() && digest != DigestOf(stored)) return false;
  for (const auto& [key, value] : stored.items()) {
    if (value.is_string()) _values[key] = value.get<std::string>();
    if (value.is_number_float()) _values[key] = value.get<float>();
    if (value.is_number_integer()) _values[key] = value.get<int>();
  }
  return true;
}

int Preferences::GetInt(std::string_view key, int fallback) const {
  const auto found = _values.find(key);
  const int* value = found == _values.end() ? nullptr : std::get_if<int>(&found->second);
  return value ? *value : fallback;
}

float Preferences::GetFloat(std::string_view key, float fallback) const {
  const auto found = _values.find(key);
  const float* value = found == _values.end() ? nullptr : std::get_if<float>(&found->second);
  return value ? *value : fallback;
}

std::string Preferences::GetString(std::string_view key, std::string_view fallback) const {
  const auto found = _values.find(key);
  const auto* value = found == _values.end() ? nullptr : std::get_if<std::string>(&found->second);
  return value ? *value : std::string(fallback);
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
  stored[digestKey] = DigestOf(stored);
  Files& files = Files::Current();
  _changed = !files.Write(FilePath(), AsText(stored), FileAccess::OwnerOnly) ||
             !files.Write(BackupPath(), AsText(stored), FileAccess::OwnerOnly);
  return !_changed;
}

}  // namespace engine
