#include "support/full_disk.h"

#include <sqlite3.h>

#include <map>
#include <utility>

namespace support {
namespace {

// SQLite's interface to the disk, and a copy of it in which writing can fail.
sqlite3_vfs* realDisk = nullptr;
sqlite3_vfs fakeDisk;
int (*writeToRealDisk)(sqlite3_file*, const void*, int, sqlite3_int64) = nullptr;
std::map<const sqlite3_io_methods*, sqlite3_io_methods> fakeFileMethods;  // the keys are the original methods

int Write(sqlite3_file* file, const void* bytes, int count, sqlite3_int64 offset) {
  return FullDisk::IsFull ? SQLITE_FULL : writeToRealDisk(file, bytes, count, offset);
}

int Open(sqlite3_vfs*, const char* name, sqlite3_file* file, int flags, int* gotFlags) {
  const int result = realDisk->xOpen(realDisk, name, file, flags, gotFlags);
  if (result != SQLITE_OK || !file->pMethods) return result;
  sqlite3_io_methods& methods = fakeFileMethods.try_emplace(file->pMethods, *file->pMethods).first->second;
  if (methods.xWrite != Write) writeToRealDisk = std::exchange(methods.xWrite, Write);
  file->pMethods = &methods;
  return result;
}

}  // namespace

FullDisk::FullDisk() {
  realDisk = sqlite3_vfs_find(nullptr);
  fakeDisk = *realDisk;
  fakeDisk.zName = "full disk";
  fakeDisk.xOpen = Open;
  sqlite3_vfs_register(&fakeDisk, 1);
  IsFull = false;
}

FullDisk::~FullDisk() {
  IsFull = false;
  sqlite3_vfs_register(realDisk, 1);
  sqlite3_vfs_unregister(&fakeDisk);
}

}  // namespace support
