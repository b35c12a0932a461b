#include "engine/voices.h"

#include <algorithm>
#include <cmath>

namespace engine {
namespace {

constexpr float FullScale = 32768;  // magnitude of the largest stored sample
// Samples up to this level stay as they are. Louder ones are compressed, so that they never exceed the
// maximum.
constexpr float Knee = 0.6f;

float SoftClip(float sample) {
  const float loudness = std::abs(sample), headroom = 1 - Knee;
  return loudness <= Knee ? sample
                          : std::copysign(Knee + headroom * std::tanh((loudness - Knee) / headroom), sample);
}

}  // namespace

void Voices::Play(const Samples& samples, float volume, int source) {
  const std::lock_guard lock(_mutex);
  _voices.push_back({samples, volume, source});
}

void Voices::Stop(int source, float fadeSeconds) {
  const std::lock_guard lock(_mutex);
  for (Voice& voice : _voices)
    if (voice.Source == source) voice.Fade = std::max(voice.Fade, voice.Volume / (fadeSeconds * SampleRate));
}

bool Voices::IsPlaying(int source) {
  const std::lock_guard lock(_mutex);
  return std::ranges::any_of(_voices, [=](const Voice& v) { return v.Source == source && v.Fade == 0; });
}

void Voices::Clear() {
  const std::lock_guard lock(_mutex);
  _voices.clear();
}

void Voices::MixInto(std::span<float> song) {
  {
    const std::lock_guard lock(_mutex);
    std::erase_if(_voices, [&](Voice& voice) { return !Add(voice, song); });
  }
  std::ranges::transform(song, song.begin(), SoftClip);
}

bool Voices::Add(Voice& voice, std::span<float> sum) {
  const size_t size = std::min(voice.Remaining.size(), sum.size());
  for (size_t i = 0; i + 1 < size; i += 2) {
    sum[i] += float(voice.Remaining[i]) * (voice.Volume / FullScale);
    sum[i + 1] += float(voice.Remaining[i + 1]) * (voice.Volume / FullScale);
    voice.Volume = std::max(voice.Volume - voice.Fade, 0.0f);
  }
  voice.Remaining = voice.Remaining.subspan(size);
  const bool hasEnded = voice.Remaining.empty() || voice.Volume <= 0;
  return !hasEnded;
}

}  // namespace engine
