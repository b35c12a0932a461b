#include "support/power_cut.h"

#include <sys/syscall.h>
#include <unistd.h>

#include <cerrno>
#include <fstream>
#include <iterator>
#include <map>
#include <optional>
#include <string>
#include <utility>

namespace {

namespace fs = std::filesystem;

struct Disk {
  std::map<fs::path, std::string> Files;
  int SyncCount = 0;
  bool FailsNextSync = false;
};
std::optional<Disk> disk;

// Returns false if the sync has to fail.
bool RecordSync(int file) {
  if (!disk) return true;
  ++disk->SyncCount;
  if (std::exchange(disk->FailsNextSync, false)) return false;
  const fs::path path = fs::read_symlink("/proc/self/fd/" + std::to_string(file));
  if (!fs::is_regular_file(path)) return true;
  std::ifstream now(path, std::ios::binary);
  disk->Files[path] = std::string(std::istreambuf_iterator<char>(now), {});
  return true;
}

}  // namespace

// Override the system's functions, so that calls from libraries such as SQLite are recorded, too.
extern "C" int fdatasync(int file) {
  if (RecordSync(file)) return int(syscall(SYS_fdatasync, file));
  errno = EIO;
  return -1;
}

extern "C" int fsync(int file) {
  if (RecordSync(file)) return int(syscall(SYS_fsync, file));
  errno = EIO;
  return -1;
}

namespace support {

PowerCut::PowerCut() { disk.emplace(); }
PowerCut::~PowerCut() { disk.reset(); }

void PowerCut::FailNextSync() { disk->FailsNextSync = true; }
int PowerCut::SyncCount() const { return disk->SyncCount; }

void PowerCut::CopySyncedFiles(const fs::path& folder, const fs::path& other) const {
  for (const auto& file : fs::directory_iterator(folder))
    std::ofstream(other / file.path().filename(), std::ios::binary) << disk->Files[file.path()];
}

}  // namespace support
