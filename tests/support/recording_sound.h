// Sound output that records what the game plays.
#pragma once

#include <map>
#include <string>
#include <utility>

#include "engine/loop.h"
#include "engine/sound.h"

namespace support {

// While it exists, the game plays all sounds here.
class RecordingSound : public engine::Sound {
 public:
  // Returns everything that was played since the last call: "ui_click", "ui_click@2" for a sound on source 2,
  // "stop@2" if that source was in use, "song map1", "silence".
  std::string Log() { return std::exchange(_log, {}); }

  float SongVolume = 1;

  void Play(const engine::AudioClip& clip, float volume, int source) override {
    _endFrames[source] = engine::Loop::CurrentFrame() + uint64_t(60 * clip.Length());
    Record(clip.Path().stem().string() + (source ? "@" + std::to_string(source) : ""));
  }
  void Stop(int source, float fadeSeconds) override {
    if (_endFrames.erase(source)) Record("stop@" + std::to_string(source));
  }
  bool IsPlaying(int source) override {
    const auto end = _endFrames.find(source);
    return end != _endFrames.end() && engine::Loop::CurrentFrame() < end->second;
  }
  bool StartSong(const std::filesystem::path& path) override {
    SongVolume = 1;
    Record("song " + path.stem().string());
    return true;
  }
  void SetSongVolume(float volume) override { SongVolume = volume; }
  void StopSong() override { Record("silence"); }
  void Pause(bool paused) override {
    _endFrames.clear();
    Record(paused ? "pause" : "resume");
  }

 private:
  void Record(const std::string& text) { _log += _log.empty() ? text : " " + text; }
  std::string _log;
  std::map<int, uint64_t> _endFrames;  // the last frame of the sound on each source
};

}  // namespace support
