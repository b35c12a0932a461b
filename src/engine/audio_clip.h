// A short sound that can be played.
#pragma once

#include <filesystem>
#include <string>
#include <string_view>

namespace engine {

class Value;

// One sound file, looked at once and known until the run ends. Its samples are loaded when it is first
// played, or before with Sound::Load.
class AudioClip {
 public:
  // The clip at assets/sounds/<name>.ogg. None when it is missing or no sound, which is logged.
  static const AudioClip* Find(std::string_view name);
  // The same for a file anywhere else, for example a downloaded one.
  static const AudioClip* FromFile(const std::filesystem::path& path);

  const std::filesystem::path& Path() const { return _path; }
  // Seconds.
  float Length() const { return _length; }

 private:
  std::filesystem::path _path;
  float _length = 0;
};

// For templates: by name.
bool ReadField(const Value& value, const AudioClip*& field);

}  // namespace engine
