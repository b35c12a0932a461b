// Mixes short sounds with each other and with the background music.
#pragma once

#include <cstdint>
#include <mutex>
#include <span>
#include <vector>

namespace engine {

// Stereo samples of a short sound, alternating between left and right.
using Samples = std::vector<int16_t>;

// Mixer for short sounds. The main thread starts and stops them, and the audio thread mixes them.
class Voices {
 public:
  static constexpr int SampleRate = 44100;  // sample rate of all sounds, in Hz

  // Plays samples, which must exist until they have been played or Clear is called.
  void Play(const Samples& samples, float volume, int source);
  // Fades out the sounds of this source. Stopping them abruptly would cause a click.
  void Stop(int source, float fadeSeconds);
  bool IsPlaying(int source);
  void Clear();

  // Mixes the sounds into the song's samples, and softens peaks that are too loud for the output.
  void MixInto(std::span<float> song);

 private:
  struct Voice {
    std::span<const int16_t> Remaining;
    float Volume;
    int Source;
    float Fade = 0;  // decrease of the volume per pair of samples
  };
  // Adds the next samples of a voice to the sum. Returns false if it has ended.
  static bool Add(Voice& voice, std::span<float> sum);

  std::mutex _mutex;
  std::vector<Voice> _voices;
};

}  // namespace engine
