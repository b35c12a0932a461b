// Files that the game writes: progress, preferences, downloads, logs. (What ships with the game is in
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

// Who may read a file on a device with several users.
enum class FileAccess : unsigned char { Everyone, OwnerOnly };

// Whole files by path. Any thread may call it. What fails says so by its result and is logged.
class Files {
 public:
  using Path = std::filesystem::path;

  // The files that everything uses. Until the application opens the disk with DiskFiles, they live in memory.
  static Files& Current();

  virtual ~Files() = default;
  Files(const Files&) = delete;
  Files& operator=(const Files&) = delete;

  // The folder that keeps the player's data between runs. Where the game has made it, only the owner can look
  // into it.
  const Path& DataFolder() const { return _dataFolder; }
  // Whether they are still there after the program has ended.
  virtual bool OnDisk() const { return false; }
  // Differs for each object, also after one took the place of another.
  uint64_t Number() const { return _number; }

  // The whole content, or none when there is no such file.
  virtual std::optional<std::string> Read(const Path& path) const = 0;
  // Puts the content in place of the old one in one step: after a crash the file is the old one or the new
  // one. Missing folders are made.
  virtual bool Write(const Path& path, std::string_view content,
                     FileAccess access = FileAccess::Everyone) = 0;
  // Adds to the end of a file, which is made when missing.
  virtual bool Append(const Path& path, std::string_view content) = 0;
  // Cuts the file to that many bytes.
  virtual bool Cut(const Path& path, uint64_t size) = 0;
  // The size in bytes, or none when there is no such file.
  virtual std::optional<uint64_t> Size(const Path& path) const = 0;
  bool Exists(const Path& path) const { return Size(path).has_value(); }
  // Gives a file another name, in place of the one that has it; or a folder one that nothing has.
  virtual bool Move(const Path& from, const Path& to) = 0;
  // Removes a file, or a folder with all that is in it. Tells whether nothing is left of it.
  virtual bool Remove(const Path& path) = 0;
  // The names of the files in a folder, sorted; none of those in its folders.
  virtual std::vector<std::string> List(const Path& folder) const = 0;

 protected:
  explicit Files(Path dataFolder);

 private:
  Path _dataFolder;
  uint64_t _number;
};

// The device's files; the current ones as long as the object lives.
class DiskFiles : public Files {
 public:
  // Without a folder, the place where the system keeps a player's data of this game.
  explicit DiskFiles(Path dataFolder = {});
  ~DiskFiles() override;
  bool OnDisk() const override { return true; }

  std::optional<std::string> Read(const Path& path) const override;
  bool Write(const Path& path, std::string_view content, FileAccess access) override;
  bool Append(const Path& path, std::string_view content) override;
  bool Cut(const Path& path, uint64_t size) override;
  std::optional<uint64_t> Size(const Path& path) const override;
  bool Move(const Path& from, const Path& to) override;
  bool Remove(const Path& path) override;
  std::vector<std::string> List(const Path& folder) const override;

 private:
  Files* _previous;
};

// Files that end with the object; the current ones as long as it lives.
class MemoryFiles : public Files {
 public:
  MemoryFiles();
  ~MemoryFiles() override;

  // While set, everything that would write fails: a full disk.
  bool Full = false;

  std::optional<std::string> Read(const Path& path) const override;
  bool Write(const Path& path, std::string_view content, FileAccess access) override;
  bool Append(const Path& path, std::string_view content) override;
  bool Cut(const Path& path, uint64_t size) override;
  std::optional<uint64_t> Size(const Path& path) const override;
  bool Move(const Path& from, const Path& to) override;
  bool Remove(const Path& path) override;
  std::vector<std::string> List(const Path& folder) const override;

 private:
  mutable std::mutex _guard;
  std::map<Path, std::string> _files;
  Files* _previous;
};

}  // namespace engine
