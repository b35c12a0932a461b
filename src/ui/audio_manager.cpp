#include "ui/audio_manager.h"

#include <filesystem>
#include <optional>
#include <utility>

#include "data/user_settings.h"
#include "engine/assets.h"
#include "engine/fields.h"
#include "engine/files.h"
#include "engine/make_enum_names.h"
#include "shell/log_manager.h"
#include "shell/task.h"
#include "ui/loading_screen_displayer.h"
#include "ui/tessary_scene_manager.h"

namespace game {
namespace {

const engine::Register<AudioManager> registered{"AudioManager"};

constexpr std::array gameplaySongs{"gameplay2", "gameplay1", "gameplay3", "gameplay4", "gameplay5"};
constexpr const char* mapSong = "map1";

constexpr float FadeSeconds = 0.4f, FastFadeSeconds = 0.24f;

// Source number of short sounds that don't belong to an AudioSource.
constexpr int NoSource = 0;
// All jingles play on one source, so that there are never two at once.
constexpr int StingerSource = -1;
// Volume of the song while a jingle plays over it, and duration of the fade to and from that volume.
constexpr float DuckedVolume = 0.2f, DuckingSeconds = 0.2f;

// Stops the current jingle, and all short sounds that don't belong to an AudioSource.
void StopSounds() {
  for (const int source : {NoSource, StingerSource}) engine::Sound::Current().Stop(source);
}

void StartStinger(const engine::AudioClip& clip) {
  engine::Sound::Current().Stop(StingerSource);
  engine::Sound::Current().Play(clip, 1, StingerSource);
}

using enum AudioTag;
constexpr AudioTag blockingTags[] = {
    ComboBombBomb,
    ComboDiscoDisco,
    ComboMerge,
    ComboRocketBombExplode,
    ComboRocketBombSpin,
    ComboRocketRocket,
    EasterEggExplode,
    EasterEggTransform,
    ItemBalloon,
    ItemBubble,
    ItemBalloonGenerator1,
    ItemBubblePlace,
    ItemCan1,
    ItemCan2,
    ItemCan3,
    ItemCanClear,
    ItemCrate1,
    ItemCrate23,
    ItemFish,
    ItemFrame,
    ItemGiantDuck,
    ItemGiantPinata_1_2,
    ItemGiantPinata_3,
    ItemLightbulb1,
    ItemLightbulb2,
    ItemMagichat,
    ItemSpecialBomb,
    ItemSpecialCreate,
    ItemSpecialDiscoExplode,
    ItemSpecialDiscoRay,
    ItemSpecialRocket,
    ItemWaterMelon1,
    ItemWaterMelon2,
};

double Now() { return engine::Loop::Instance()->Now(); }

int SourceNumber(const engine::AudioSource* source) { return source ? source->Number : NoSource; }

// Returns the tag with this name. Empty if there is none.
std::optional<AudioTag> FindTag(const std::string& name) {
  const auto names = engine::Names<AudioTag, AudioTagCount>();
  const auto found = std::ranges::find(names, name);
  if (found != names.end()) return AudioTag(found - names.begin());
  LogManager::Warning(LogTags::AudioManager, "Unknown sound: {0}", name);
  return {};
}

// Returns null if the file isn't a valid clip.
const engine::AudioClip* LoadClip(const std::filesystem::path& file) {
  const engine::AudioClip* clip = engine::AudioClip::FromFile(file);
  if (clip)
    engine::Sound::Current().Load(*clip);
  else
    LogManager::Warning(LogTags::AudioManager, "Error loading downloaded sounds");
  return clip;
}

}  // namespace

void AudioProps::Describe(engine::Fields& fields) {
  fields("AudioTag", AudioTag);
  fields("AudioClip", AudioClip);
}

AudioManager* AudioManager::Ready() {
  AudioManager* manager = Instance();
  if (!manager) LogManager::Warning(LogTags::AudioManager, "Audio Manager is not ready yet!");
  return manager;
}

void AudioManager::OnCreated() {
  PersistentSingleton::OnCreated();
  UserSettings* settings = UserSettings::Instance();
  FxEnabled = settings->IsFxEnabled();
  SetMusicEnabled(settings->IsMusicEnabled());
  settings->FxSwitched.Subscribe(*this, [](bool on) {
    FxEnabled = on;
    if (!on) StopSounds();
  });
  settings->MusicSwitched.Subscribe(*this, [](bool on) { SetMusicEnabled(on); });
}

void AudioManager::OnStart() {
  StartRoutine(LoadJingles());
  StartRoutine(LoadShortSounds());
}

// Loads the jingles, a few per frame, and only while a loading screen is visible, because some take longer
// than a frame. Starts with the last ones, because the first win needs them.
engine::Routine AudioManager::LoadJingles() {
  constexpr int perFrame = 3;
  for (int stinger = StingerCount - 1; stinger >= 0; --stinger) {
    if (stinger % perFrame == 0) co_await engine::NextFrame();
    co_await engine::Until([] { return LoadingScreenDisplayer::IsLoadingBeingDiplayed(); });
    if (const engine::AudioClip* clip = AudioLibrary::Find(Stingers(stinger)))
      engine::Sound::Current().Load(*clip);
  }
}

// Loads one short sound per frame, even while a level is played: the first one may begin before all of them
// have been loaded.
engine::Routine AudioManager::LoadShortSounds() {
  for (int tag = 0; tag < AudioTagCount; ++tag) {
    const int variants = AudioTag(tag) == ClassicExplode ? AudioLibrary::ExplosionClipCount : 1;
    for (int variant = 0; variant < variants; ++variant) {
      const engine::AudioClip* clip = AudioLibrary::Find(AudioTag(tag), variant);
      if (!clip) continue;
      engine::Sound::Current().Load(*clip);
      co_await engine::NextFrame();
    }
  }
}

// --- Short sounds ---

engine::Hold AudioManager::MuteFx() { return Instance() ? Instance()->_fxMutes.Take() : engine::Hold(); }

void AudioManager::Play(AudioTag tag, PlayMode mode, engine::AudioSource* source, float volume) {
  AudioManager* manager = Ready();
  if (!manager || !manager->CanPlayFx()) return;
  // Bursting cubes play different clips in turn. The next cube gets the next clip even if this sound is
  // dropped.
  const int variant = tag == ClassicExplode ? manager->_cubeSoundNo++ : 0;
  manager->Enqueue({AudioLibrary::Find(tag, variant), SourceNumber(source), tag, volume}, mode);
}

void AudioManager::PlayAudioProps(const AudioProps& props, PlayMode mode, engine::AudioSource* source,
                                  float volume) {
  AudioManager* manager = Ready();
  if (!manager || !manager->CanPlayFx()) return;
  manager->Enqueue({props.AudioClip, SourceNumber(source), props.AudioTag, volume}, mode);
}

void AudioManager::PlayAudioPropsLater(float seconds, const AudioProps& props, PlayMode mode) {
  engine::CallLater(nullptr, seconds, [props, mode] { PlayAudioProps(props, mode); });
}

void AudioManager::Enqueue(const AudioRequest& request, PlayMode mode) {
  if (!request.Clip) return;
  const uint64_t frame = engine::Loop::Instance()->FrameNumber();
  const double now = Now();
  LastPlayed& last = _lastPlayed[size_t(request.Tag)];
  if (mode == PlayMode::Frame && last.Frame == frame) return;
  if (mode == PlayMode::Single && now - last.Time < request.Clip->Length()) return;
  last = {now, frame};
  if (IsBlocking(request.Tag)) _cubesSilentUntil = now + request.Clip->Length();
  _queue.push_back(request);
  if (_lastQueueFrame == frame) PlayQueue();  // the queue of this frame has already been played
}

void AudioManager::OnLateFrame() {
  _lastQueueFrame = engine::Loop::Instance()->FrameNumber();
  PlayQueue();
  UpdateDucking();
}

void AudioManager::PlayQueue() {
  const bool areCubesSilent = _cubesSilentUntil >= Now();
  for (const AudioRequest& request : std::exchange(_queue, {}))
    if (request.Tag != ClassicExplode || !areCubesSilent)
      engine::Sound::Current().Play(*request.Clip, request.Volume, request.Source);
}

void AudioManager::FilterQueue(AudioTag tag) {
  if (Instance()) std::erase_if(Instance()->_queue, [&](const AudioRequest& r) { return r.Tag == tag; });
}

bool AudioManager::IsBlocking(AudioTag tag) {
  return std::ranges::find(blockingTags, tag) != std::end(blockingTags);
}

void AudioManager::ForceStopAll() {
  StopSounds();
  StopStinger();
}

// --- Songs ---

bool AudioManager::MusicEnabled() { return Instance() && Instance()->_musicEnabled; }

void AudioManager::SetMusicEnabled(bool enabled) {
  if (!Instance()) return;
  Instance()->_musicEnabled = enabled;
  PlaySong();
}

void AudioManager::IncreaseSongCounter() {
  if (AudioManager* manager = Instance())
    manager->_songCounter = (manager->_songCounter + 1) % int(gameplaySongs.size());
}

void AudioManager::PlaySong() {
  AudioManager* manager = Ready();
  if (!manager) return;
  manager->_afterStinger.Stop();
  if (!manager->_musicEnabled) return StopSong();
  switch (TessarySceneManager::CurrentScene) {
    case Scenes::GamePlay:
      manager->_songCounter = std::max(manager->_songCounter, 0);  // −1 before the first IncreaseSongCounter
      return PlaySongWithName(gameplaySongs[size_t(manager->_songCounter)]);
    case Scenes::Map:
    case Scenes::MapForCash:
      return PlaySongWithName(mapSong);
    default:
      return;
  }
}

void AudioManager::PlaySongWithName(const std::string& name) {
  AudioManager* manager = Ready();
  if (!manager || !manager->IsLive() || !manager->_musicEnabled) return;
  LogManager::Debug(LogTags::AudioManager, "Will play music: {0}", name);
  const int request = ++manager->_lastSongRequest;
  const auto startSong = [manager, request, name] {
    if (request == manager->_lastSongRequest) manager->StartSong(name);
  };
  manager->FadeOutSong(startSong, FadeSeconds);
}

void AudioManager::StartSong(const std::string& name) {
  engine::Sound::Current().Stop(StingerSource, FadeSeconds);
  _hasSong = engine::Sound::Current().StartSong(engine::AssetsFolder() / "sounds" / (name + ".ogg"));
  _songVolume = _duckingVolume = 1;
  if (_hasSong) LogManager::Debug(LogTags::AudioManager, "Play music: {0}", name);
}

void AudioManager::StopSong(std::function<void()> afterStop, bool fastStop) {
  if (AudioManager* manager = Ready()) {
    ++manager->_lastSongRequest;
    manager->FadeOutSong(std::move(afterStop), fastStop ? FastFadeSeconds : FadeSeconds);
  } else if (afterStop) {
    afterStop();
  }
}

// Fades the song out and then calls `afterStop`. If the song is already fading out, that fade continues.
void AudioManager::FadeOutSong(std::function<void()> afterStop, float seconds) {
  if (afterStop) _afterStop.push_back(std::move(afterStop));
  if (!_hasSong) return ClearSong();
  if (_fade.IsAlive()) return;
  const auto setVolume = [this](float volume) {
    _songVolume = volume;
    ApplySongVolume();
  };
  _fade = engine::Animate(this, [this] { return _songVolume; }, setVolume, 0, seconds);
  _fade.OnComplete([this] { ClearSong(); });
}

void AudioManager::ClearSong() {
  if (_hasSong) engine::Sound::Current().StopSong();
  _hasSong = false;
  for (const auto& action : std::exchange(_afterStop, {})) action();
}

// --- Jingles ---

void AudioManager::PlayStinger(Stingers stinger, bool shouldPlaySong) {
  StopStinger();
  AudioManager* manager = Ready();
  if (!manager || !manager->CanPlayFx()) return;
  const int request = ++manager->_lastSongRequest;
  const auto startStinger = [manager, request, stinger, shouldPlaySong] {
    if (request != manager->_lastSongRequest) return;
    const engine::AudioClip* clip = AudioLibrary::Find(stinger);
    if (clip) StartStinger(*clip);
    if (shouldPlaySong) manager->_afterStinger = StartTask(PlaySongLater(clip ? clip->Length() : 0));
  };
  manager->FadeOutSong(startStinger, FastFadeSeconds);
}

engine::Routine AudioManager::PlaySongLater(float seconds) {
  co_await engine::Seconds(seconds);
  PlaySong();
}

void AudioManager::PlayStingerWithoutStopingSong(Stingers stinger) {
  AudioManager* manager = Ready();
  if (!manager || !manager->CanPlayFx()) return;
  if (const engine::AudioClip* clip = AudioLibrary::Find(stinger)) StartStinger(*clip);
}

void AudioManager::UpdateDucking() {
  const float targetVolume = engine::Sound::Current().IsPlaying(StingerSource) ? DuckedVolume : 1;
  if (_duckingVolume == targetVolume) return;
  constexpr float step = (1 - DuckedVolume) * engine::StepSeconds / DuckingSeconds;
  _duckingVolume = std::clamp(targetVolume, _duckingVolume - step, _duckingVolume + step);
  ApplySongVolume();
}

void AudioManager::ApplySongVolume() const {
  engine::Sound::Current().SetSongVolume(_songVolume * _duckingVolume);
}

void AudioManager::StopStinger() {
  engine::Sound::Current().Stop(StingerSource, FadeSeconds);
  AudioManager* manager = Instance();
  if (!manager) return;
  manager->_afterStinger.Stop();
  ++manager->_lastSongRequest;
}

// --- Downloaded clips ---

void AudioManager::ProcessDownloadedAudioFiles() {
  if (!Instance()) return;
  Instance()->_loadAudioTask.Stop();
  Instance()->_loadAudioTask = StartTask(LoadDownloadedFiles());
}

// Loads one clip per frame.
engine::Routine AudioManager::LoadDownloadedFiles() {
  auto& downloads = Instance()->DownloadedAudioFiles;
  downloads.clear();
  const std::filesystem::path root = engine::Files::Current().DataFolder() / "temp_audio";
  std::error_code error;  // without this folder, there is nothing to load
  for (const auto& folder : std::filesystem::directory_iterator(root, error)) {
    const std::string folderName = folder.path().filename().string();
    const std::optional<AudioTag> tag = folder.is_directory() ? FindTag(folderName) : std::nullopt;
    if (!tag) continue;
    std::vector<const engine::AudioClip*>& clips = downloads[*tag];
    for (const std::string& name : engine::Files::Current().List(folder.path())) {
      if (name.find(".ogg") == name.npos) continue;
      co_await engine::NextFrame();
      if (const engine::AudioClip* clip = LoadClip(folder.path() / name)) clips.push_back(clip);
    }
  }
}

}  // namespace game
