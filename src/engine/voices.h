// Short sounds that play at once, and the sum of all that is heard.
#pragma once

#include <cstdint>
#include <mutex>
#include <span>
#include <vector>

namespace engine {

// Both ears in turn, as in all of this: a left sample, a right one.
using Samples = std::vector<int16_t>;

// The main thread begins and ends sounds, the loudspeaker's own thread takes them.
class Voices {
 public:
  static constexpr int Rate = 44100;  // of all our sounds, in pairs a second

  // The samples have to stay until they are played or Clear is called.
  void Play(const Samples& samples, float volume, int source);
  // What plays on that source fades away: cut off at once it would click.
  void Stop(int source);
  bool Plays(int source);
  void Clear();

  // Adds the sounds to the song that is there, and rounds what would be louder than the loudspeaker can play.
  void MixInto(std::span<float> song);

 private:
  struct Voice {
    std::span<const int16_t> Rest;
    float Volume;
    int Source;
    float Fade = 0;  // what each pair takes away of the volume
  };
  // What it still has to play; false when that is nothing.
  static bool Add(Voice& voice, std::span<float> sum);

  std::mutex _mutex;
  std::vector<Voice> _voices;
};

}  // namespace engine
