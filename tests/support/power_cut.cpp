#include "support/power_cut.h"

#include <sys/syscall.h>
#include <unistd.h>

#include <fstream>
#include <iterator>
#include <map>
#include <optional>
#include <string>

namespace {

namespace fs = std::filesystem;

struct Disk {
  std::map<fs::path, std::string> Files;
  int SyncCount = 0;
};
std::optional<Disk> disk;

void RecordSync(int file) {
  if (!disk) return;
  ++disk->SyncCount;
  const fs::path path = fs::read_symlink("/proc/self/fd/" + std::to_string(file));
  if (!fs::is_regular_file(path)) return;
  std::ifstream now(path, std::ios::binary);
  disk->Files[path] = std::string(std::istreambuf_iterator<char>(now), {});
}

}  // namespace

// Override the system's functions, so that calls from libraries such as SQLite are recorded, too.
extern "C" int fdatasync(int file) {
  RecordSync(file);
  return int(syscall(SYS_fdatasync, file));
}

extern "C" int fsync(int file) {
  RecordSync(file);
  return int(syscall(SYS_fsync, file));
}

namespace support {

PowerCut::PowerCut() { disk.emplace(); }
PowerCut::~PowerCut() { disk.reset(); }

int PowerCut::SyncCount() const { return disk->SyncCount; }

void PowerCut::CopySyncedFiles(const fs::path& folder, const fs::path& other) const {
  for (const auto& file : fs::directory_iterator(folder))
    std::ofstream(other / file.path().filename(), std::ios::binary) << disk->Files[file.path()];
}

}  // namespace support
