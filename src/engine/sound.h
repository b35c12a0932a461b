// What is heard: one song, and many short sounds over it.
#pragma once

#include <filesystem>
#include <memory>

#include "engine/audio_clip.h"
#include "engine/component.h"

namespace engine {

// The loudspeaker. This base is silent; the newest one made is the current one as long as it lives.
class Sound {
 public:
  static Sound& Current();
  // One that is heard. While this machine has no sound, which is logged, it stays silent and tries again each
  // time the player comes back.
  static std::unique_ptr<Sound> Open();

  Sound();
  virtual ~Sound();
  Sound(const Sound&) = delete;
  Sound& operator=(const Sound&) = delete;

  // Loads a clip's samples, which takes 1 to 20 ms: a few a frame while nothing moves. What was not loaded
  // before is loaded at its first play.
  virtual void Load(const AudioClip& clip) {}
  // Plays a clip once, over everything else. `source` is the number of an AudioSource, 0 when it belongs to
  // nobody in particular. Volumes reach from 0 to 1.
  virtual void Play(const AudioClip& clip, float volume = 1, int source = 0) {}
  // Cuts off what plays on that source.
  virtual void Stop(int source = 0) {}
  // Whether something is still heard from that source.
  virtual bool Plays(int source) { return false; }

  // Plays a song at full volume, again and again, in place of the one before. False when it is missing or
  // broken: then there is none.
  virtual bool StartSong(const std::filesystem::path& path) { return true; }
  virtual void SetSongVolume(float volume) {}
  virtual void StopSong() {}

  // Everything stands still while the game is put away.
  virtual void Pause(bool paused) {}

 private:
  Sound* _previous;
};

// Sounds that belong to one thing: they are cut off when it goes.
class AudioSource : public Component {
 public:
  AudioSource();
  const int Number;
  void OnDisabled() override { Sound::Current().Stop(Number); }
};

}  // namespace engine
