#include "support/full_disk.h"

#include <sqlite3.h>

#include <map>
#include <utility>

namespace support {
namespace {

// Wraps the database library's access to the disk.
sqlite3_vfs* disk = nullptr;
sqlite3_vfs stand_in;
int (*disk_write)(sqlite3_file*, const void*, int, sqlite3_int64) = nullptr;
std::map<const sqlite3_io_methods*, sqlite3_io_methods> stand_in_files;  // by the original methods

int Write(sqlite3_file* file, const void* bytes, int count, sqlite3_int64 place) {
  return FullDisk::IsFull ? SQLITE_FULL : disk_write(file, bytes, count, place);
}

int Open(sqlite3_vfs*, const char* name, sqlite3_file* file, int flags, int* gotFlags) {
  const int result = disk->xOpen(disk, name, file, flags, gotFlags);
  if (result != SQLITE_OK || !file->pMethods) return result;
  sqlite3_io_methods& methods = stand_in_files.try_emplace(file->pMethods, *file->pMethods).first->second;
  if (methods.xWrite != Write) disk_write = std::exchange(methods.xWrite, Write);
  file->pMethods = &methods;
  return result;
}

}  // namespace

FullDisk::FullDisk() {
  disk = sqlite3_vfs_find(nullptr);
  stand_in = *disk;
  stand_in.zName = "full disk";
  stand_in.xOpen = Open;
  sqlite3_vfs_register(&stand_in, 1);
  IsFull = false;
}

FullDisk::~FullDisk() {
  IsFull = false;
  sqlite3_vfs_register(disk, 1);
  sqlite3_vfs_unregister(&stand_in);
}

}  // namespace support
