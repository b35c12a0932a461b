#include "levels/level_pack.h"

#include <algorithm>
#include <cassert>
#include <cstdint>
#include <limits>

#include "engine/md5.h"
#include "shell/constants.h"

namespace game {
namespace {

// A pack starts with this header and the number of files. Next comes the directory with a name and a size for
// each file, then the files themselves in the same order. Numbers are little-endian.
constexpr std::string_view Header = "Brisklet";
constexpr int FileCountBytes = 2;
constexpr int FileSizeBytes = 4;

// Reads the pack's directory. Beyond the end of the data, returns zeros and sets IsTruncated.
struct DirectoryReader {
  std::string_view Remaining;
  bool IsTruncated = false;

  std::string_view ReadBytes(size_t size) {
    IsTruncated |= size > Remaining.size();
    const std::string_view taken = Remaining.substr(0, size);
    Remaining.remove_prefix(taken.size());
    return taken;
  }
  uint32_t ReadNumber(int size) {
    const std::string_view bytes = ReadBytes(size_t(size));
    uint32_t number = 0;
    for (size_t i = 0; i < bytes.size(); ++i) number |= uint32_t(uint8_t(bytes[i])) << (8 * i);
    return number;
  }
  // Reads a name. Its length comes first, with seven bits in each byte. All bytes of the length but the last
  // have the highest bit set.
  std::string_view ReadName() {
    size_t length = 0;
    for (int shift = 0; shift < 35; shift += 7) {
      const uint32_t byte = ReadNumber(1);
      length |= size_t(byte & 0x7F) << shift;
      if (byte < 0x80) break;
    }
    return ReadBytes(length);
  }
};

void AppendNumber(std::string& bytes, uint64_t number, int size) {
  for (int i = 0; i < size; ++i) bytes += char(number >> (8 * i));
}

void AppendName(std::string& bytes, std::string_view name) {
  size_t length = name.size();
  for (; length >= 0x80; length >>= 7) bytes += char(length | 0x80);
  bytes += char(length);
  bytes += name;
}

}  // namespace

int LevelReader::getFileCount(std::string_view pack) {
  DirectoryReader directory{pack};
  directory.ReadBytes(Header.size());
  return std::max<int>(int16_t(directory.ReadNumber(FileCountBytes)), 0);
}

std::optional<LevelReader::FileRange> LevelReader::findFile(std::string_view pack,
                                                            std::string_view fileName) {
  DirectoryReader directory{pack};
  directory.ReadBytes(Header.size() + FileCountBytes);
  const int count = getFileCount(pack);

  size_t sizeOfEarlierFiles = 0;
  std::optional<FileRange> found;
  for (int i = 0; i < count; ++i) {
    const std::string_view name = directory.ReadName();
    const auto size = int32_t(directory.ReadNumber(FileSizeBytes));
    if (directory.IsTruncated || size < 0) return {};
    if (!found && name == fileName) found = FileRange{sizeOfEarlierFiles, size_t(size)};
    sizeOfEarlierFiles += size_t(size);
  }
  // The first file begins where the directory ends, so the whole directory had to be read.
  const size_t directorySize = pack.size() - directory.Remaining.size();
  if (found) found->Begin += directorySize;
  return found;
}

std::optional<std::string_view> LevelReader::getFile(std::string_view pack, std::string_view fileName) {
  const std::optional<FileRange> range = findFile(pack, fileName);
  if (!range) return {};
  return pack.substr(std::min(range->Begin, pack.size()), range->Size);
}

std::string MakeLevelPack(std::span<const LevelFile> files) {
  assert(files.size() <= size_t(std::numeric_limits<int16_t>::max()));
  std::string pack(Header);
  AppendNumber(pack, files.size(), FileCountBytes);
  for (const LevelFile& file : files) {
    AppendName(pack, file.Name);
    AppendNumber(pack, file.Content.size(), FileSizeBytes);
  }
  for (const LevelFile& file : files) pack += file.Content;
  return pack;
}

std::string LevelFileName(int levelNo) {
  return engine::Md5(std::string(Constants::LevelSalt) + std::to_string(levelNo)) + ".bin";
}

}  // namespace game
