// Everything that is heard goes through here.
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
#include "shell/audio_library.h"
#include "shell/survivor.h"

namespace game {

// When a short sound is refused: never, while the last one of its tag still plays, or when one of its tag was
// taken in this frame.
enum class PlayMode { Multiple, Single, Frame };

// A clip under a tag: what pieces bring along.
struct AudioProps {
  game::AudioTag AudioTag = game::AudioTag::None;
  const engine::AudioClip* AudioClip = nullptr;
  void Describe(engine::Fields& fields);
};

// Plays the song of the scene, jingles over or in place of it, and short sounds. Switched off by the player,
// or without a manager, nothing is heard and nothing fails.
class AudioManager : public Survivor<AudioManager> {
 public:
  // Plays a short sound at the end of this frame.
  static void Play(AudioTag tag, PlayMode mode, engine::AudioSource* source = nullptr, float volume = 1);
  static void PlayAudioProps(const AudioProps& props, PlayMode mode, engine::AudioSource* source = nullptr,
                             float volume = 1);
  static void PlayAudioPropsLater(float seconds, const AudioProps& props, PlayMode mode);
  // Drops what was taken under that tag in this frame.
  static void FilterQueue(AudioTag tag);
  // Whether cubes burst silently while a sound of that tag plays.
  static bool IsBlocking(AudioTag tag);
  // Cuts off all short sounds and jingles.
  static void ForceStopAll();

  // Plays the song of the current scene; scenes without one leave the music as it is.
  static void PlaySong();
  // Replaces the song. Of several requests the newest one counts.
  static void PlaySongWithName(const std::string& name);
  // Fades the song out and then runs the action, also when there was no song.
  static void StopSong(std::function<void()> afterStop = {}, bool fastStop = false);
  // The next level gets the next song.
  static void IncreaseSongCounter();

  // Plays a jingle in place of the song, which comes back after it when told.
  static void PlayStinger(Stingers stinger, bool shouldPlaySong);
  // Plays one over the song, which is soft meanwhile.
  static void PlayStingerWithoutStopingSong(Stingers stinger);
  // Ends the jingle that plays now, as the next one and the next song do; no song comes back after it.
  static void EndStinger();

  // No short sound is heard while the hold is kept.
  [[nodiscard]] static engine::Hold HoldFx();

  // The player's switches.
  static bool MusicEnabled();
  static void SetMusicEnabled(bool enabled);
  static inline engine::PerRun<bool> FxEnabled{false};

  // Loads the clips that were unpacked to "temp_audio" in the data folder, a folder for each tag.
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
  struct Accepted {
    double Time = -1e9;
    uint64_t Frame = 0;
  };

  static AudioManager* Ready();
  bool PlaysFx() const { return FxEnabled && Live() && _fxHolds.Free(); }
  void Accept(const AudioRequest& request, PlayMode mode);
  void PlayQueue();
  void FadeSong(std::function<void()> afterStop, bool fast);
  void ClearSong();
  void LoadSong(const std::string& name);
  void MakeRoomForStinger();
  void ShowSongVolume() const;
  engine::Routine LoadLibrary();
  static engine::Routine PlaySongAfter(float seconds);
  static engine::Routine LoadDownloadedFiles();

  engine::HoldCounter _fxHolds{"short sounds"};
  std::array<Accepted, AudioTagCount> _accepted;
  std::vector<AudioRequest> _queue;
  uint64_t _playedOut = 0;     // the last frame whose queue was played
  double _muteWillAppear = 0;  // cubes burst silently until then
  int _cubeSoundNo = 0;

  bool _musicEnabled = false;
  bool _hasSong = false;
  float _songVolume = 1;
  float _besideStinger = 1;  // so much of that volume is left to the song
  int _songCounter = -1;
  int _songRequest = 0;  // the newest one
  engine::Tween _fade;
  std::vector<std::function<void()>> _afterStop;
  engine::RoutineHandle _afterStinger, _loadAudioTask;
};

}  // namespace game
