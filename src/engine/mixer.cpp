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
  Mixer() { OpenDevice(); }

  ~Mixer() override {
    CloseDevice();
    for (auto& [path, samples] : _samples) Mix_FreeChunk(samples.Chunk);
    Mix_Quit();
    if (SDL_WasInit(SDL_INIT_AUDIO)) SDL_QuitSubSystem(SDL_INIT_AUDIO);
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
    _song.Path = path;
    if (!_isOpen) return std::filesystem::exists(path);
    if (PlaySong()) return true;
    StopSong();
    return false;
  }

  void SetSongVolume(float volume) override { Mix_VolumeMusic(_song.Volume = Volume(volume)); }

  // The mixer's own fades are not used anywhere: they would block whatever comes next until they end.
  void StopSong() override {
    Silence();
    _song = {};
  }

  // While the game is away the device is closed: it would go on asking for samples. The song goes on where it
  // was.
  void Pause(bool paused) override {
    if (paused)
      CloseDevice();
    else if (OpenDevice() && !_song.Path.empty())
      PlaySong();
  }

 private:
  // Tells whether there is a loudspeaker.
  bool OpenDevice() {
    if (_isOpen) return true;
    _isOpen = (SDL_WasInit(SDL_INIT_AUDIO) || SDL_InitSubSystem(SDL_INIT_AUDIO) == 0) &&
              Mix_OpenAudioDevice(Rate, AUDIO_S16SYS, 2, BufferSize, nullptr, 0) == 0;
    _isOpen ? void(Mix_AllocateChannels(Channels)) : Warn("no sound here");
    return _isOpen;
  }

  void CloseDevice() {
    if (_music) _song.Place = Mix_GetMusicPosition(_music);
    Silence();
    if (std::exchange(_isOpen, false)) Mix_CloseAudio();
  }

  bool PlaySong() {
    _music = Mix_LoadMUS(_song.Path.c_str());
    Mix_VolumeMusic(_song.Volume);
    if (!_music || Mix_PlayMusic(_music, -1) != 0) return Warn(_song.Path.string()), false;
    if (_song.Place > 0) Mix_SetMusicPosition(_song.Place);
    return true;
  }

  void Silence() {
    if (!_music) return;
    Mix_HaltMusic();
    Mix_FreeMusic(std::exchange(_music, nullptr));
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
  bool _isOpen = false;
  // What is to be heard as soon as there is a loudspeaker; none without a path.
  struct {
    std::filesystem::path Path;
    double Place = 0;
    int Volume = MIX_MAX_VOLUME;
  } _song;
  Mix_Music* _music = nullptr;  // that plays
};

}  // namespace

std::unique_ptr<Sound> Sound::Open() { return std::make_unique<Mixer>(); }

}  // namespace engine
