// Short sounds from Ogg files. Songs are played by Sound::StartSong instead.
#pragma once

#include <filesystem>
#include <string>
#include <string_view>

namespace engine {

class Value;

// A sound file. Each clip exists until the end of the run. Its length is read at once, its samples when it is
// first played, or earlier by Sound::Load.
class AudioClip {
 public:
  // Returns the clip at assets/sounds/<name>.ogg. If the file is missing or isn't a sound, logs a warning and
  // returns null.
  static const AudioClip* Find(std::string_view name);
  // Returns the clip stored in this file, for example a download. If the file is missing or isn't a sound,
  // logs a warning and returns null.
  static const AudioClip* FromFile(const std::filesystem::path& path);

  const std::filesystem::path& Path() const { return _path; }
  // Length in seconds.
  float Length() const { return _length; }

 private:
  std::filesystem::path _path;
  float _length = 0;
};

// Finds the clip that a template refers to by name.
bool ReadField(const Value& value, const AudioClip*& field);

}  // namespace engine
