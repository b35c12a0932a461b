#include "counts.h"

#include <sys/syscall.h>
#include <unistd.h>

#include <cstdlib>
#include <new>

// These functions count calls that wait for the disk or allocate memory. They replace the system's functions,
// even for calls from libraries.
extern "C" int fdatasync(int file) {
  ++Counts::DiskWaits;
  return int(syscall(SYS_fdatasync, file));
}

extern "C" int fsync(int file) {
  ++Counts::DiskWaits;
  return int(syscall(SYS_fsync, file));
}

void* operator new(size_t size) {
  ++Counts::Allocations;
  if (void* memory = std::malloc(size)) return memory;
  throw std::bad_alloc();
}

void operator delete(void* memory) noexcept { std::free(memory); }
void operator delete(void* memory, size_t) noexcept { std::free(memory); }
