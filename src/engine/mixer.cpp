// The loudspeaker on SDL_mixer.
#include <SDL.h>
#include <SDL_mixer.h>

#include <string>
#include <unordered_map>
#include <utility>

#include "engine/clock.h"
#include "engine/log.h"
#include "engine/sound.h"

namespace engine {
namespace {

constexpr int Rate = 44100;      // of all our sounds
constexpr int Channels = 32;     // short sounds at once
constexpr int BufferSize = 512;  // samples: a sound starts within 12 ms
// A sound that begins again so soon is quieter: many at once would be no chain of bangs, but one that clips.
constexpr double SoonAgain = 0.2;  // seconds
constexpr float SoftAgain = 0.6f;

void Warn(const std::string& text) { Log(LogLevel::Warning, "Mixer", text + ": " + SDL_GetError()); }

int Volume(float volume) { return int(volume * MIX_MAX_VOLUME); }

class Mixer : public Sound {
 public:
  // Tells whether there is a loudspeaker.
  bool OpenDevice() {
    _isOpen = Mix_OpenAudioDevice(Rate, AUDIO_S16SYS, 2, BufferSize, nullptr, 0) == 0;
    if (_isOpen) Mix_AllocateChannels(Channels);
    return _isOpen;
  }

  ~Mixer() override {
    CloseDevice();
    for (auto& [path, samples] : _samples) Mix_FreeChunk(samples.Chunk);
    Mix_Quit();
    SDL_QuitSubSystem(SDL_INIT_AUDIO);
  }

  void Load(const AudioClip& clip) override { SamplesOf(clip); }

  void Play(const AudioClip& clip, float volume, int source) override {
    Samples& samples = SamplesOf(clip);
    if (!samples.Chunk || !_isOpen) return;
    const double now = Clock::Current().SinceStart();
    if (now - std::exchange(samples.Begun, now) < SoonAgain) volume *= SoftAgain;
    int channel = Mix_GroupAvailable(-1);
    if (channel < 0) channel = Mix_GroupOldest(-1);
    Mix_GroupChannel(channel, source);
    Mix_Volume(channel, Volume(volume));
    Mix_PlayChannel(channel, samples.Chunk, 0);
  }

  void Stop(int source) override {
    if (_isOpen) Mix_HaltGroup(source);
  }

  bool StartSong(const std::filesystem::path& path) override {
    StopSong();
    if (!_isOpen) return false;
    _song = Mix_LoadMUS(path.c_str());
    Mix_VolumeMusic(MIX_MAX_VOLUME);
    if (_song && Mix_PlayMusic(_song, -1) == 0) {
      _songPath = path;
      return true;
    }
    Warn(path.string());
    StopSong();
    return false;
  }

  void SetSongVolume(float volume) override { Mix_VolumeMusic(Volume(volume)); }

  // The mixer's own fades are not used anywhere: they would block whatever comes next until they end.
  void StopSong() override {
    if (!_song) return;
    _songPath.clear();
    Mix_HaltMusic();
    Mix_FreeMusic(std::exchange(_song, nullptr));
  }

  // While the game is away the device is closed: it would go on asking for samples. The song goes on where it
  // was.
  void Pause(bool paused) override {
    if (paused) {
      _away = {_songPath, _song ? Mix_GetMusicPosition(_song) : 0, Mix_VolumeMusic(-1)};
      CloseDevice();
    } else if (!OpenDevice()) {
      Warn("no sound any more");
    } else if (!_away.Song.empty() && StartSong(_away.Song)) {
      Mix_SetMusicPosition(_away.Place);
      Mix_VolumeMusic(_away.Volume);
    }
  }

 private:
  void CloseDevice() {
    StopSong();
    if (std::exchange(_isOpen, false)) Mix_CloseAudio();
  }

  struct Samples {
    Mix_Chunk* Chunk = nullptr;  // none for a file that can't be loaded, which is tried and logged once
    bool WasRead = false;
    double Begun = -SoonAgain;  // the last time
  };
  Samples& SamplesOf(const AudioClip& clip) {
    Samples& samples = _samples[clip.Path().string()];
    if (!_isOpen || std::exchange(samples.WasRead, true)) return samples;
    samples.Chunk = Mix_LoadWAV(clip.Path().c_str());
    if (!samples.Chunk) Warn(clip.Path().string());
    return samples;
  }

  std::unordered_map<std::string, Samples> _samples;
  Mix_Music* _song = nullptr;
  std::filesystem::path _songPath;
  bool _isOpen = false;
  struct {
    std::filesystem::path Song;
    double Place;
    int Volume;
  } _away{};  // what played when the game was put away
};

}  // namespace

std::unique_ptr<Sound> Sound::Open() {
  if (SDL_InitSubSystem(SDL_INIT_AUDIO) == 0) {
    auto mixer = std::make_unique<Mixer>();
    if (mixer->OpenDevice()) return mixer;
  }
  Warn("no sound here");
  return std::make_unique<Sound>();
}

}  // namespace engine
