#include "engine/audio_clip.h"

#include <map>

#include "engine/assets.h"
#include "engine/log.h"
#include "engine/per_run.h"
#include "engine/read_file.h"
#include "engine/value.h"

namespace engine {
namespace {

PerRun<std::map<std::string, AudioClip>> clips;  // by path; broken files have a length of 0

uint64_t ReadLittleEndian(std::string_view file, size_t at, int bytes) {
  uint64_t number = 0;
  for (int i = bytes; i-- > 0;) number = number << 8 | uint8_t(file[at + size_t(i)]);
  return number;
}

// Returns the length of an Ogg file, or 0 for any other file. The first page contains the sample rate, and
// the last one the total number of samples.
float ReadOggLength(std::string_view file) {
  const size_t head = file.substr(0, 64).find("\x01vorbis");
  const size_t lastPage = file.rfind("OggS");
  if (head == file.npos || lastPage == file.npos || std::max(head + 16, lastPage + 14) > file.size())
    return 0;
  const uint64_t rate = ReadLittleEndian(file, head + 12, 4);
  return rate ? float(double(ReadLittleEndian(file, lastPage + 6, 8)) / double(rate)) : 0;
}

}  // namespace

const AudioClip* AudioClip::Find(std::string_view name) {
  return FromFile(AssetsFolder() / "sounds" / (std::string(name) + ".ogg"));
}

const AudioClip* AudioClip::FromFile(const std::filesystem::path& path) {
  auto [entry, isNew] = clips->try_emplace(path.string());
  AudioClip& clip = entry->second;
  if (isNew) {
    clip._path = path;
    clip._length = ReadOggLength(ReadFile(path).value_or(""));
    if (clip._length <= 0)
      Log(LogLevel::Warning, "AudioClip", path.string() + " is missing or not a sound file");
  }
  return clip._length > 0 ? &clip : nullptr;
}

bool ReadField(const Value& value, const AudioClip*& field) {
  field = value.IsString() ? AudioClip::Find(value.AsString()) : nullptr;
  return field != nullptr;
}

}  // namespace engine
