// Files that the game writes: progress, preferences, downloads, logs. (Files that ship with the game are in
// assets.h.)
#pragma once

#include <cstdint>
#include <filesystem>
#include <map>
#include <mutex>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace engine {

// Users of the device who may read a file.
enum class FileAccess : unsigned char { Everyone, OwnerOnly };

// Reads and writes whole files. Any thread may use this class. Failures are logged, and callers learn about
// them from the return values.
class Files {
 public:
  using Path = std::filesystem::path;

  // Returns the object that stores the game's files. Files are kept in memory until the application creates a
  // DiskFiles.
  static Files& Current();

  virtual ~Files() = default;
  Files(const Files&) = delete;
  Files& operator=(const Files&) = delete;

  // Folder for the player's data. If the game had to create it, only the current user can open it.
  const Path& DataFolder() const { return _dataFolder; }
  // Whether the files still exist after the program has ended.
  virtual bool IsOnDisk() const { return false; }
  // Unique number of this object. It shows callers whether `Current` still returns the same object as before.
  uint64_t InstanceId() const { return _instanceId; }

  // Returns the whole content, or nothing if the file is missing or can't be read.
  virtual std::optional<std::string> Read(const Path& path) const = 0;
  // Replaces the whole file in one step: after a crash, it has either the old or the new content. Creates
  // missing folders.
  virtual bool Write(const Path& path, std::string_view content,
                     FileAccess access = FileAccess::Everyone) = 0;
  // Appends to a file, or creates it if it is missing.
  virtual bool Append(const Path& path, std::string_view content) = 0;
  // Shortens a file to `size` bytes. Returns false if the file is missing or can't be changed.
  virtual bool Truncate(const Path& path, uint64_t size) = 0;
  // Returns the size in bytes, or nothing if there is no such file.
  virtual std::optional<uint64_t> Size(const Path& path) const = 0;
  bool Exists(const Path& path) const { return Size(path).has_value(); }
  // Renames a file, replacing an existing one. Also renames a folder, if nothing exists at the new path.
  virtual bool Move(const Path& from, const Path& to) = 0;
  // Removes a file, or a folder with everything in it. Returns true if it no longer exists, or never did.
  virtual bool Remove(const Path& path) = 0;
  // Returns the sorted names of the files in a folder, without those in subfolders.
  virtual std::vector<std::string> List(const Path& folder) const = 0;

 protected:
  explicit Files(Path dataFolder);

 private:
  Path _dataFolder;
  uint64_t _instanceId;
};

// Files on the device's disk. While this object exists, Files::Current() returns it.
class DiskFiles : public Files {
 public:
  // `dataFolder`: empty for the system's usual folder for application data.
  explicit DiskFiles(Path dataFolder = {});
  ~DiskFiles() override;
  bool IsOnDisk() const override { return true; }

  std::optional<std::string> Read(const Path& path) const override;
  bool Write(const Path& path, std::string_view content, FileAccess access) override;
  bool Append(const Path& path, std::string_view content) override;
  bool Truncate(const Path& path, uint64_t size) override;
  std::optional<uint64_t> Size(const Path& path) const override;
  bool Move(const Path& from, const Path& to) override;
  bool Remove(const Path& path) override;
  std::vector<std::string> List(const Path& folder) const override;

 private:
  Files* _previous;
};

// Files in memory, which disappear with this object. While it exists, Files::Current() returns it.
class MemoryFiles : public Files {
 public:
  MemoryFiles();
  ~MemoryFiles() override;

  // Simulates a full disk: while set, Write and Append fail.
  bool IsFull = false;

  std::optional<std::string> Read(const Path& path) const override;
  bool Write(const Path& path, std::string_view content, FileAccess access) override;
  bool Append(const Path& path, std::string_view content) override;
  bool Truncate(const Path& path, uint64_t size) override;
  std::optional<uint64_t> Size(const Path& path) const override;
  bool Move(const Path& from, const Path& to) override;
  bool Remove(const Path& path) override;
  std::vector<std::string> List(const Path& folder) const override;

 private:
  mutable std::mutex _mutex;
  std::map<Path, std::string> _files;
  Files* _previous;
};

}  // namespace engine
