// Sound output with SDL_mixer.
#include <SDL.h>
#include <SDL_mixer.h>

#include <algorithm>
#include <limits>
#include <span>
#include <string>
#include <unordered_map>
#include <utility>

#include "engine/clock.h"
#include "engine/log.h"
#include "engine/sound.h"
#include "engine/voices.h"

namespace engine {
namespace {

constexpr int BufferSize = 512;  // in samples; sounds start within 12 ms
// If a sound is repeated within this time, it is played more quietly. Without this, many copies at once would
// add up to a painfully loud sound. Some sounds follow each other every 0.2 s, so the limit must be clearly
// longer: otherwise, tiny delays would decide how loud each of them is.
constexpr double RepeatSeconds = 0.225;
constexpr float RepeatVolume = 0.6f;

void Warn(const std::string& text) { Log(LogLevel::Warning, "Mixer", text + ": " + SDL_GetError()); }

int Volume(float volume) { return int(volume * MIX_MAX_VOLUME); }

// Reads the samples of a file as 16-bit integers. They take half as much memory as the floats that the device
// uses.
Samples ReadSamples(const std::filesystem::path& path) {
  Samples samples;
  Mix_Chunk* chunk = Mix_LoadWAV(path.c_str());
  if (!chunk) {
    Warn(path.string());
    return samples;
  }
  const std::span floats(reinterpret_cast<const float*>(chunk->abuf), chunk->alen / sizeof(float));
  samples.resize(floats.size());
  std::ranges::transform(floats, samples.begin(), [](float sample) {
    return int16_t(std::clamp(sample, -1.0f, 1.0f) * std::numeric_limits<int16_t>::max());
  });
  Mix_FreeChunk(chunk);
  return samples;
}

// Sound output of the device. SDL_mixer only plays the song. Short sounds are added by Voices, because
// SDL_mixer would clip them if they are too loud.
class Mixer : public Sound {
 public:
  Mixer() { OpenDevice(); }

  ~Mixer() override {
    CloseDevice();
    Mix_Quit();
    if (SDL_WasInit(SDL_INIT_AUDIO)) SDL_QuitSubSystem(SDL_INIT_AUDIO);
  }

  void Load(const AudioClip& clip) override { LoadClip(clip); }

  void Play(const AudioClip& clip, float volume, int source) override {
    Clip& loaded = LoadClip(clip);
    if (!_isOpen) return;
    const double now = Clock::Current().SecondsSinceStart();
    if (now - std::exchange(loaded.PlayedAt, now) < RepeatSeconds) volume *= RepeatVolume;
    _voices.Play(loaded.Sound, volume, source);
  }

  void Stop(int source, float fadeSeconds) override { _voices.Stop(source, fadeSeconds); }
  bool IsPlaying(int source) override { return _voices.IsPlaying(source); }

  bool StartSong(const std::filesystem::path& path) override {
    StopSong();
    _song.Path = path;
    if (!_isOpen) return std::filesystem::exists(path);  // the song begins when the device is opened
    if (PlaySong()) return true;
    StopSong();
    return false;
  }

  void SetSongVolume(float volume) override { Mix_VolumeMusic(_song.Volume = Volume(volume)); }

  // Stops the song at once. SDL_mixer could also fade it out, but that would delay the next song.
  void StopSong() override {
    FreeMusic();
    _song = {};
  }

  // Closes the device during the pause, because an open device would continue to request samples. After the
  // pause, the song continues where it stopped.
  void Pause(bool paused) override {
    if (paused)
      CloseDevice();
    else if (OpenDevice() && !_song.Path.empty())
      PlaySong();
  }

 private:
  // Opens the sound output, unless it is open already. Returns false if there is none.
  bool OpenDevice() {
    if (_isOpen) return true;
    _isOpen = (SDL_WasInit(SDL_INIT_AUDIO) || SDL_InitSubSystem(SDL_INIT_AUDIO) == 0) &&
              Mix_OpenAudioDevice(Voices::SampleRate, AUDIO_F32SYS, 2, BufferSize, nullptr, 0) == 0;
    if (!_isOpen) {
      Warn("cannot open a sound device");
      return false;
    }
    Mix_SetPostMix(
        [](void* voices, uint8_t* song, int size) {
          static_cast<Voices*>(voices)->MixInto(
              {reinterpret_cast<float*>(song), size_t(size) / sizeof(float)});
        },
        &_voices);
    return true;
  }

  void CloseDevice() {
    if (_music) _song.Position = Mix_GetMusicPosition(_music);
    FreeMusic();
    if (std::exchange(_isOpen, false)) {
      Mix_SetPostMix(nullptr, nullptr);  // otherwise, the audio thread of a later run would still use _voices
      Mix_CloseAudio();
    }
    _voices.Clear();
  }

  // Loads the song and plays it from the stored position. No other song may be loaded.
  bool PlaySong() {
    _music = Mix_LoadMUS(_song.Path.c_str());
    Mix_VolumeMusic(_song.Volume);
    if (!_music || Mix_PlayMusic(_music, -1) != 0) {
      Warn(_song.Path.string());
      return false;
    }
    if (_song.Position > 0) Mix_SetMusicPosition(_song.Position);
    return true;
  }

  void FreeMusic() {
    if (!_music) return;
    Mix_HaltMusic();
    Mix_FreeMusic(std::exchange(_music, nullptr));
  }

  struct Clip {
    Samples Sound;  // empty if the file can't be loaded, which is tried only once
    bool WasRead = false;
    double PlayedAt = -RepeatSeconds;
  };
  Clip& LoadClip(const AudioClip& clip) {
    Clip& loaded = _clips[clip.Path().string()];
    if (_isOpen && !std::exchange(loaded.WasRead, true)) loaded.Sound = ReadSamples(clip.Path());
    return loaded;
  }

  std::unordered_map<std::string, Clip> _clips;
  Voices _voices;
  bool _isOpen = false;
  // The current song. It is kept while the sound device is closed. The path is empty if there is no song.
  struct {
    std::filesystem::path Path;
    double Position = 0;
    int Volume = MIX_MAX_VOLUME;
  } _song;
  Mix_Music* _music = nullptr;  // the song that is playing, or null
};

}  // namespace

std::unique_ptr<Sound> Sound::Open() { return std::make_unique<Mixer>(); }

}  // namespace engine
