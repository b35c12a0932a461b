#include "engine/files.h"

#include <fcntl.h>
#include <sys/stat.h>
#include <unistd.h>

#include <algorithm>
#include <atomic>
#include <cstdlib>
#include <cstring>

#include "engine/log.h"
#include "engine/read_file.h"

namespace engine {
namespace fs = std::filesystem;
namespace {

std::atomic<Files*> current = nullptr;
std::atomic<uint64_t> instanceCount = 0;

bool LogFailure(std::string_view action, const Files::Path& path, std::string_view reason) {
  Log(LogLevel::Error, "Files",
      std::string(action).append(" ").append(path.string()).append(": ").append(reason));
  return false;
}

bool WriteAll(int file, std::string_view content) {
  while (!content.empty()) {
    const ssize_t written = ::write(file, content.data(), content.size());
    if (written < 0 && errno == EINTR) continue;
    if (written <= 0) return false;
    content.remove_prefix(size_t(written));
  }
  return true;
}

void CreateParentFolder(const Files::Path& path) {
  std::error_code error;
  fs::create_directories(path.parent_path(), error);
}

Files::Path DefaultDataFolder() {
  const auto from = [](const char* name) { return Files::Path(std::getenv(name) ? std::getenv(name) : ""); };
  const Files::Path data = from("XDG_DATA_HOME");
  if (data.is_absolute()) return data / "brisklet";
  const Files::Path home = from("HOME");
  return (home.is_absolute() ? home / ".local/share" : fs::current_path()) / "brisklet";
}

// Whether the path is the folder or lies somewhere below it.
bool IsInside(const Files::Path& path, const Files::Path& folder) {
  return std::mismatch(folder.begin(), folder.end(), path.begin(), path.end()).first == folder.end();
}

}  // namespace

Files::Files(Path dataFolder) : _dataFolder(std::move(dataFolder)), _instanceId(++instanceCount) {}

Files& Files::Current() {
  if (Files* files = current) return *files;
  static auto* memory = new MemoryFiles;
  current = memory;
  return *memory;
}

DiskFiles::DiskFiles(Path dataFolder)
    : Files(dataFolder.empty() ? DefaultDataFolder() : std::move(dataFolder)),
      _previous(current.exchange(this)) {  // from now on, Files::Current() returns this object
  std::error_code error;
  const bool isNew = fs::create_directories(DataFolder(), error);
  if (isNew) fs::permissions(DataFolder(), fs::perms::owner_all, error);
  if (error) LogFailure("cannot open", DataFolder(), error.message());
}

DiskFiles::~DiskFiles() { current = _previous; }

std::optional<std::string> DiskFiles::Read(const Path& path) const {
  if (!Exists(path)) return {};
  std::optional<std::string> content = ReadFile(path);
  if (!content) LogFailure("cannot read", path, "reading failed");
  return content;
}

bool DiskFiles::Write(const Path& path, std::string_view content, FileAccess access) {
  CreateParentFolder(path);
  std::string temporary = path.string() + ".XXXXXX";
  const int file = ::mkstemp(temporary.data());  // readable by the owner only
  if (file < 0) return LogFailure("cannot write", path, std::strerror(errno));
  bool good = WriteAll(file, content) && ::fsync(file) == 0;
  if (access == FileAccess::Everyone) good = ::fchmod(file, 0644) == 0 && good;
  good = ::close(file) == 0 && good;
  if (good && ::rename(temporary.c_str(), path.c_str()) == 0) return true;
  const std::string reason = std::strerror(errno);
  ::unlink(temporary.c_str());
  return LogFailure("cannot write", path, reason);
}

bool DiskFiles::Append(const Path& path, std::string_view content) {
  CreateParentFolder(path);
  const int file = ::open(path.c_str(), O_WRONLY | O_CREAT | O_APPEND | O_CLOEXEC, 0644);
  if (file < 0) return LogFailure("cannot append to", path, std::strerror(errno));
  const bool good = WriteAll(file, content);
  const std::string reason = std::strerror(errno);
  return (::close(file) == 0 && good) || LogFailure("cannot append to", path, reason);
}

bool DiskFiles::Truncate(const Path& path, uint64_t size) {
  std::error_code error;
  fs::resize_file(path, size, error);
  return !error || LogFailure("cannot truncate", path, error.message());
}

std::optional<uint64_t> DiskFiles::Size(const Path& path) const {
  std::error_code error;
  if (!fs::is_regular_file(path, error)) return {};
  const uint64_t size = fs::file_size(path, error);
  return error ? std::nullopt : std::optional(size);
}

bool DiskFiles::Move(const Path& from, const Path& to) {
  CreateParentFolder(to);
  std::error_code error;
  fs::rename(from, to, error);
  return !error || LogFailure("cannot move", from, error.message());
}

bool DiskFiles::Remove(const Path& path) {
  std::error_code error;
  fs::remove_all(path, error);
  return !error || LogFailure("cannot remove", path, error.message());
}

std::vector<std::string> DiskFiles::List(const Path& folder) const {
  std::vector<std::string> names;
  std::error_code error;
  for (const auto& entry : fs::directory_iterator(folder, error))
    if (entry.is_regular_file(error)) names.push_back(entry.path().filename().string());
  std::sort(names.begin(), names.end());
  return names;
}

MemoryFiles::MemoryFiles() : Files("/memory"), _previous(current.exchange(this)) {}

MemoryFiles::~MemoryFiles() { current = _previous; }

std::optional<std::string> MemoryFiles::Read(const Path& path) const {
  std::scoped_lock lock(_mutex);
  const auto found = _files.find(path);
  return found == _files.end() ? std::nullopt : std::optional(found->second);
}

bool MemoryFiles::Write(const Path& path, std::string_view content, FileAccess) {
  std::scoped_lock lock(_mutex);
  if (IsFull) return false;
  _files[path] = content;
  return true;
}

bool MemoryFiles::Append(const Path& path, std::string_view content) {
  std::scoped_lock lock(_mutex);
  if (IsFull) return false;
  _files[path] += content;
  return true;
}

bool MemoryFiles::Truncate(const Path& path, uint64_t size) {
  std::scoped_lock lock(_mutex);
  const auto found = _files.find(path);
  if (found == _files.end()) return false;
  found->second.resize(size);
  return true;
}

std::optional<uint64_t> MemoryFiles::Size(const Path& path) const {
  std::scoped_lock lock(_mutex);
  const auto found = _files.find(path);
  return found == _files.end() ? std::nullopt : std::optional<uint64_t>(found->second.size());
}

bool MemoryFiles::Move(const Path& from, const Path& to) {
  std::scoped_lock lock(_mutex);
  std::map<Path, std::string> moved;
  for (auto& [path, content] : _files)
    if (IsInside(path, from))
      moved[path == from ? to : to / path.lexically_relative(from)] = std::move(content);
  std::erase_if(_files, [&](const auto& file) { return IsInside(file.first, from); });
  for (auto& [path, content] : moved) _files[path] = std::move(content);
  return !moved.empty();
}

bool MemoryFiles::Remove(const Path& path) {
  std::scoped_lock lock(_mutex);
  std::erase_if(_files, [&](const auto& file) { return IsInside(file.first, path); });
  return true;
}

std::vector<std::string> MemoryFiles::List(const Path& folder) const {
  std::scoped_lock lock(_mutex);
  std::vector<std::string> names;
  for (const auto& [path, content] : _files)
    if (path.parent_path() == folder) names.push_back(path.filename().string());
  return names;
}

}  // namespace engine
