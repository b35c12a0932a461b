// The loudspeaker on SDL_mixer.
#include <SDL.h>
#include <SDL_mixer.h>

#include <string>
#include <unordered_map>
#include <utility>

#include "engine/log.h"
#include "engine/sound.h"

namespace engine {
namespace {

constexpr int Rate = 44100;      // of all our sounds
constexpr int Channels = 32;     // short sounds at once
constexpr int BufferSize = 512;  // samples: a sound starts within 12 ms

void Warn(const std::string& text) { Log(LogLevel::Warning, "Mixer", text + ": " + SDL_GetError()); }

int Volume(float volume) { return int(volume * MIX_MAX_VOLUME); }

class Mixer : public Sound {
 public:
  ~Mixer() override {
    StopSong();
    Mix_HaltChannel(-1);
    for (auto& [path, samples] : _samples) Mix_FreeChunk(samples);
    Mix_CloseAudio();
    Mix_Quit();
    SDL_QuitSubSystem(SDL_INIT_AUDIO);
  }

  void Load(const AudioClip& clip) override { Samples(clip); }

  void Play(const AudioClip& clip, float volume, int source) override {
    Mix_Chunk* samples = Samples(clip);
    if (!samples) return;
    int channel = Mix_GroupAvailable(-1);
    if (channel < 0) channel = Mix_GroupOldest(-1);
    Mix_GroupChannel(channel, source);
    Mix_Volume(channel, Volume(volume));
    Mix_PlayChannel(channel, samples, 0);
  }

  void Stop(int source) override { Mix_HaltGroup(source); }

  bool StartSong(const std::filesystem::path& path) override {
    StopSong();
    _song = Mix_LoadMUS(path.c_str());
    Mix_VolumeMusic(MIX_MAX_VOLUME);
    if (_song && Mix_PlayMusic(_song, -1) == 0) return true;
    Warn(path.string());
    StopSong();
    return false;
  }

  void SetSongVolume(float volume) override { Mix_VolumeMusic(Volume(volume)); }

  // The mixer's own fades are not used anywhere: they would block whatever comes next until they end.
  void StopSong() override {
    if (!_song) return;
    Mix_HaltMusic();
    Mix_FreeMusic(std::exchange(_song, nullptr));
  }

  void Pause(bool paused) override {
    if (paused) {
      Mix_Pause(-1);
      Mix_PauseMusic();
    } else {
      Mix_Resume(-1);
      Mix_ResumeMusic();
    }
  }

 private:
  // None for a file that can't be loaded, which is tried and logged once.
  Mix_Chunk* Samples(const AudioClip& clip) {
    auto [entry, isNew] = _samples.try_emplace(clip.Path().string());
    if (isNew) entry->second = Mix_LoadWAV(clip.Path().c_str());
    if (isNew && !entry->second) Warn(clip.Path().string());
    return entry->second;
  }

  std::unordered_map<std::string, Mix_Chunk*> _samples;
  Mix_Music* _song = nullptr;
};

}  // namespace

std::unique_ptr<Sound> Sound::Open() {
  if (SDL_InitSubSystem(SDL_INIT_AUDIO) == 0) {
    if (Mix_OpenAudioDevice(Rate, AUDIO_S16SYS, 2, BufferSize, nullptr, 0) == 0) {
      Mix_AllocateChannels(Channels);
      return std::make_unique<Mixer>();
    }
    SDL_QuitSubSystem(SDL_INIT_AUDIO);
  }
  Warn("no sound here");
  return std::make_unique<Sound>();
}

}  // namespace engine
