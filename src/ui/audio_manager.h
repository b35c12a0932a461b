// Plays the music and all sounds of the game.
#pragma once

#include <array>
#include <functional>
#include <map>
#include <string>
#include <vector>

#include "engine/hold.h"
#include "engine/routine.h"
#include "engine/sound.h"
#include "engine/tween.h"
#include "shell/persistent_singleton.h"
#include "ui/audio_library.h"

namespace game {

// Determines when a request for a short sound is ignored. Multiple: never. Single: while the last sound with
// the same tag is still playing. Frame: if a sound with the same tag has already been accepted in this frame.
enum class PlayMode { Multiple, Single, Frame };

// A clip and its tag, as set in the templates of pieces.
struct AudioProps {
  game::AudioTag AudioTag = game::AudioTag::None;
  const engine::AudioClip* AudioClip = nullptr;
  void Describe(engine::Fields& fields);
};

// Plays the scene's song, short sounds and jingles. Jingles play over the song or replace it. Without an
// instance, no sound is played.
class AudioManager : public PersistentSingleton<AudioManager> {
 public:
  // Plays a short sound at the end of this frame.
  static void Play(AudioTag tag, PlayMode mode, engine::AudioSource* source = nullptr, float volume = 1);
  static void PlayAudioProps(const AudioProps& props, PlayMode mode, engine::AudioSource* source = nullptr,
                             float volume = 1);
  static void PlayAudioPropsLater(float seconds, const AudioProps& props, PlayMode mode);
  // Removes the sounds with this tag from the queue of sounds that start at the end of this frame.
  static void FilterQueue(AudioTag tag);
  // Whether cubes burst silently while a sound with this tag is playing.
  static bool IsBlocking(AudioTag tag);
  // Stops all jingles, and all short sounds that were played without a `source`.
  static void ForceStopAll();

  // Plays the song of the current scene. If the scene has none, the music doesn't change.
  static void PlaySong();
  // Replaces the song. If there are several requests, the latest wins.
  static void PlaySongWithName(const std::string& name);
  // Fades the song out and then calls `afterStop`, or calls it at once if no song is playing.
  static void StopSong(std::function<void()> afterStop = {}, bool fastStop = false);
  // Selects the song for the next level. PlaySong starts it.
  static void IncreaseSongCounter();

  // Plays a jingle instead of the song. With `shouldPlaySong`, the scene's song starts after the jingle.
  static void PlayStinger(Stingers stinger, bool shouldPlaySong);
  // Plays a jingle over the song. The song is quieter while the jingle plays.
  static void PlayStingerWithoutStopingSong(Stingers stinger);
  // Fades out the current jingle, and cancels the song that was to follow it.
  static void StopStinger();

  // While the returned hold exists, requests to play short sounds and jingles are ignored.
  [[nodiscard]] static engine::Hold MuteFx();

  // The player's sound settings. To change them, use UserSettings, which also stores them.
  static bool MusicEnabled();
  static void SetMusicEnabled(bool enabled);
  static inline engine::PerRun<bool> FxEnabled{false};

  // Loads downloaded clips from the folder "temp_audio" in the data folder. "temp_audio" contains a subfolder
  // for each tag.
  static void ProcessDownloadedAudioFiles();
  std::map<AudioTag, std::vector<const engine::AudioClip*>> DownloadedAudioFiles;

  void OnCreated() override;
  void OnStart() override;
  void OnLateFrame() override;

 private:
  struct AudioRequest {
    const engine::AudioClip* Clip;
    int Source;
    AudioTag Tag;
    float Volume;
  };
  struct LastPlayed {
    double Time = -1e9;
    uint64_t Frame = 0;
  };

  static AudioManager* Ready();
  bool CanPlayFx() const { return FxEnabled && IsLive() && _fxMutes.IsFree(); }
  void Enqueue(const AudioRequest& request, PlayMode mode);
  void PlayQueue();
  void FadeOutSong(std::function<void()> afterStop, float seconds);
  void ClearSong();
  void StartSong(const std::string& name);
  void UpdateDucking();
  void ApplySongVolume() const;
  engine::Routine LoadJingles();
  engine::Routine LoadShortSounds();
  static engine::Routine PlaySongLater(float seconds);
  static engine::Routine LoadDownloadedFiles();

  engine::HoldCounter _fxMutes{"short sounds"};
  std::array<LastPlayed, AudioTagCount> _lastPlayed;
  std::vector<AudioRequest> _queue;
  uint64_t _lastQueueFrame = 0;  // the last frame whose queue was played
  double _cubesSilentUntil = 0;  // see IsBlocking
  int _cubeSoundNo = 0;

  bool _musicEnabled = false;
  bool _hasSong = false;
  float _songVolume = 1;
  float _duckingVolume = 1;  // volume factor of the song during a jingle
  int _songCounter = -1;     // index of the song for levels; −1 before the first IncreaseSongCounter
  int _lastSongRequest = 0;  // older requests are ignored
  engine::Tween _fade;
  std::vector<std::function<void()>> _afterStop;
  engine::RoutineHandle _afterStinger, _loadAudioTask;
};

}  // namespace game
