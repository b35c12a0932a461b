#include "engine/archive.h"

#include <sys/stat.h>
#include <zip.h>

#include <algorithm>
#include <optional>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "engine/files.h"
#include "engine/log.h"

namespace engine {
namespace fs = std::filesystem;
namespace {

constexpr uint64_t MaxUnpackedBytes = 256 * 1024 * 1024;
constexpr int64_t MaxEntries = 10000;

bool LogFailure(const fs::path& archive, std::string_view reason) {
  Log(LogLevel::Error, "Archive", archive.filename().string().append(": ").append(reason));
  return false;
}

// The bytes of an archive in memory. They stay valid when libzip closes the archive.
struct ZipBuffer {
  explicit ZipBuffer(std::string_view bytes = {})
      : Handle(zip_source_buffer_create(bytes.data(), bytes.size(), 0, nullptr)) {}
  ~ZipBuffer() { zip_source_free(Handle); }
  ZipBuffer(const ZipBuffer&) = delete;
  ZipBuffer& operator=(const ZipBuffer&) = delete;

  std::optional<std::string> Bytes() const {
    zip_stat_t info;
    if (zip_source_stat(Handle, &info) != 0 || zip_source_open(Handle) != 0) return {};
    std::string bytes(info.size, '\0');
    const bool isComplete = zip_source_read(Handle, bytes.data(), bytes.size()) == int64_t(bytes.size());
    zip_source_close(Handle);
    return isComplete ? std::optional(std::move(bytes)) : std::nullopt;
  }

  zip_source_t* Handle;
};

// An open archive. Changes are lost unless Close is called.
struct ZipArchive {
  ZipArchive(const ZipBuffer& source, int flags)
      : Handle(zip_open_from_source(source.Handle, flags, nullptr)) {
    if (Handle) zip_source_keep(source.Handle);
  }
  ~ZipArchive() {
    if (Handle) zip_discard(Handle);
  }
  ZipArchive(const ZipArchive&) = delete;
  ZipArchive& operator=(const ZipArchive&) = delete;

  bool Close() {
    if (zip_close(Handle) != 0) return false;
    Handle = nullptr;
    return true;
  }

  zip_t* Handle;
};

bool Add(zip_t* archive, const std::string& name, const std::string& content, int level) {
  zip_source_t* source = zip_source_buffer(archive, content.data(), content.size(), 0);
  const int64_t index = zip_file_add(archive, name.c_str(), source, ZIP_FL_ENC_UTF_8);
  if (index < 0) {
    zip_source_free(source);
    return false;
  }
  return zip_set_file_compression(archive, uint64_t(index), ZIP_CM_DEFLATE, uint32_t(level)) == 0;
}

struct Entry {
  fs::path Name;
  std::string Content;
};

bool IsLink(zip_t* archive, uint64_t index) {
  zip_uint8_t system = 0;
  zip_uint32_t attributes = 0;
  zip_file_get_external_attributes(archive, index, 0, &system, &attributes);
  return system == ZIP_OPSYS_UNIX && S_ISLNK(attributes >> 16);
}

bool IsInsideFolder(const fs::path& name) {
  if (name.empty() || name.is_absolute() || name.string().find('\\') != std::string::npos) return false;
  for (const fs::path& part : name)
    if (part == "..") return false;
  return true;
}

std::optional<std::string> ReadEntry(zip_t* archive, uint64_t index, uint64_t size) {
  std::string content(size, '\0');
  zip_file_t* file = zip_fopen_index(archive, index, 0);
  if (!file) return {};
  // The entry must have exactly the size given in the archive. Reading to its end also verifies the checksum.
  char more = 0;
  const bool isComplete =
      zip_fread(file, content.data(), size) == int64_t(size) && zip_fread(file, &more, 1) == 0;
  return zip_fclose(file) == 0 && isComplete ? std::optional(std::move(content)) : std::nullopt;
}

// How to handle links, and entries that would land outside the folder.
enum class UnsafeEntries { Reject, Skip };

// Reads all files of the archive. Returns null, or the reason why the archive is rejected.
const char* ReadEntries(zip_t* archive, UnsafeEntries unsafeEntries, std::vector<Entry>& entries) {
  const int64_t count = zip_get_num_entries(archive, 0);
  if (count > MaxEntries) return "too many entries";
  uint64_t left = MaxUnpackedBytes;
  for (uint64_t i = 0; i < uint64_t(count); ++i) {
    zip_stat_t info;
    if (zip_stat_index(archive, i, 0, &info) != 0) return "an entry cannot be read";
    const std::string name = info.name;
    if (!IsInsideFolder(name) || IsLink(archive, i)) {
      if (unsafeEntries == UnsafeEntries::Skip) continue;
      return "an entry points outside the folder";
    }
    if (name.ends_with('/')) continue;
    if (info.size > left) return "too big";
    left -= info.size;
    auto content = ReadEntry(archive, i, info.size);
    if (!content) return "an entry is damaged";
    entries.push_back({name, std::move(*content)});
  }
  return nullptr;
}

std::optional<std::vector<Entry>> ReadArchive(const fs::path& archive, UnsafeEntries unsafeEntries) {
  const auto refuse = [&](std::string_view reason) {
    LogFailure(archive, reason);
    return std::nullopt;
  };
  const auto bytes = Files::Current().Read(archive);
  if (!bytes) return refuse("no such file");
  if (bytes->empty()) return refuse("is empty");  // libzip would treat it as a new archive
  const ZipBuffer source(*bytes);
  const ZipArchive zip(source, ZIP_RDONLY | ZIP_CHECKCONS);
  if (!zip.Handle) return refuse("is not an archive");
  std::vector<Entry> entries;
  if (const char* reason = ReadEntries(zip.Handle, unsafeEntries, entries)) return refuse(reason);
  return entries;
}

bool WriteEntries(const fs::path& folder, const std::vector<Entry>& entries) {
  return std::all_of(entries.begin(), entries.end(), [&](const Entry& entry) {
    return Files::Current().Write(folder / entry.Name, entry.Content);
  });
}

}  // namespace

bool Zip(std::span<const fs::path> files, const fs::path& archive, int level) {
  std::vector<std::string> contents;
  for (const fs::path& file : files) {
    auto content = Files::Current().Read(file);
    if (!content) return LogFailure(archive, "a file to pack is missing");
    contents.push_back(std::move(*content));
  }
  const ZipBuffer source;
  ZipArchive zip(source, ZIP_CREATE | ZIP_TRUNCATE);
  if (!zip.Handle) return LogFailure(archive, "cannot be created");
  for (size_t i = 0; i < files.size(); ++i)
    if (!Add(zip.Handle, files[i].filename().string(), contents[i], level))
      return LogFailure(archive, zip_strerror(zip.Handle));
  if (!zip.Close()) return LogFailure(archive, zip_strerror(zip.Handle));
  const auto bytes = source.Bytes();
  return (bytes && Files::Current().Write(archive, *bytes)) || LogFailure(archive, "cannot be written");
}

bool Unzip(const fs::path& archive, const fs::path& folder) {
  const auto entries = ReadArchive(archive, UnsafeEntries::Reject);
  return entries && WriteEntries(folder, *entries);
}

bool ReplaceFolderFromZip(const fs::path& archive, const fs::path& folder, std::string_view part) {
  auto entries = ReadArchive(archive, UnsafeEntries::Skip);
  if (!entries) return false;
  if (!part.empty()) {
    std::erase_if(*entries, [&](const Entry& entry) { return *entry.Name.begin() != part; });
    for (Entry& entry : *entries) entry.Name = entry.Name.lexically_relative(part);
  }
  if (entries->empty()) return LogFailure(archive, "contains no files");

  Files& files = Files::Current();
  const fs::path newFolder = folder.string() + ".new";
  files.Remove(newFolder);
  if (!WriteEntries(newFolder, *entries)) {
    files.Remove(newFolder);
    return LogFailure(archive, "cannot be unpacked");
  }
  return files.Remove(folder) && files.Move(newFolder, folder);
}

}  // namespace engine
