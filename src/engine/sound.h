// Sound output: background music (one song at a time) and short sounds.
#pragma once

#include <filesystem>
#include <memory>

#include "engine/audio_clip.h"
#include "engine/component.h"

namespace engine {

// Interface for playing sounds. This base class plays nothing. Sound::Current() returns the newest object
// that still exists.
class Sound {
 public:
  static Sound& Current();
  // Opens the real sound output. If this machine has none, logs that, stays silent, and tries again each time
  // the game returns to the foreground.
  static std::unique_ptr<Sound> Open();

  Sound();
  virtual ~Sound();
  Sound(const Sound&) = delete;
  Sound& operator=(const Sound&) = delete;

  static constexpr float ShortestFade = 0.045f;  // in seconds; shorter ones click

  // Loads a clip's samples in advance. Otherwise, they are loaded when the clip is first played. That takes
  // about 1 ms for a short sound, but up to 20 ms for a jingle, and the sound output can't continue
  // meanwhile.
  virtual void Load(const AudioClip& clip) {}
  // Plays a clip once, over everything else. `volume`: from 0 to 1; `source`: the number of an AudioSource,
  // or 0 if the sound doesn't belong to any.
  virtual void Play(const AudioClip& clip, float volume = 1, int source = 0) {}
  // Fades out all sounds of this source.
  virtual void Stop(int source = 0, float fadeSeconds = ShortestFade) {}
  // Whether any sound of this source is still playing.
  virtual bool IsPlaying(int source) { return false; }

  // Plays a song in a loop and at full volume, instead of the previous one. Returns false if the file is
  // missing or broken; then no song is playing.
  virtual bool StartSong(const std::filesystem::path& path) { return true; }
  virtual void SetSongVolume(float volume) {}
  virtual void StopSong() {}

  // Pauses the song and stops all other sounds, for example while the game is in the background.
  virtual void Pause(bool paused) {}

 private:
  Sound* _previous;
};

// Source of sounds that belong to a node. The sounds stop when the node is deactivated or removed.
class AudioSource : public Component {
 public:
  AudioSource();
  const int Number;
  void OnDisabled() override { Sound::Current().Stop(Number); }
};

}  // namespace engine
