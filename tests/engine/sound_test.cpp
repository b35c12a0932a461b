// Sound files and sound output.
#include <SDL.h>
#include <SDL_mixer.h>
#include <gtest/gtest.h>

#include <cstdlib>
#include <filesystem>
#include <fstream>

#include "engine/assets.h"
#include "engine/loop.h"
#include "engine/sound.h"
#include "engine/voices.h"
#include "support/recording_sound.h"
#include "support/temporary_folder.h"

namespace engine {
namespace {

// Creates a sound file that claims to last 1.5 seconds, but contains no sound.
std::filesystem::path CreateEmptySound(const support::TemporaryFolder& folder) {
  std::string file = "OggS" + std::string(24, '\0') + "\x01vorbis" + std::string(5, '\0');
  file += std::string("\x44\xAC\0\0", 4) + std::string(20, '\0');  // 44100 samples per second
  file += "OggS" + std::string(2, '\0') + std::string("\x66\x02\x01\0\0\0\0\0", 8) + "rest";  // 66150 samples
  const std::filesystem::path path = folder.Path() / "hollow.ogg";
  std::ofstream(path, std::ios::binary) << file;
  return path;
}

TEST(SoundTest, ClipsHaveALengthAndBrokenFilesAreRejected) {
  const support::TemporaryFolder folder;
  const AudioClip* clip = AudioClip::FromFile(CreateEmptySound(folder));
  ASSERT_TRUE(clip);
  EXPECT_FLOAT_EQ(clip->Length(), 1.5f);
  EXPECT_EQ(AudioClip::FromFile(clip->Path()), clip);
  EXPECT_FALSE(AudioClip::Find("no_such_sound"));
  const std::filesystem::path text = folder.Path() / "text.ogg";
  std::ofstream(text) << "\x01vorbis OggS";
  EXPECT_FALSE(AudioClip::FromFile(text));
}

struct VoicesTest : testing::Test {
  static constexpr int16_t Sample = 15000;
  static constexpr float Volume = Sample / 32768.0f;  // of a single sound
  static constexpr float FadeSeconds = Sound::ShortestFade, LongerThanFading = 0.06f;
  const Samples Steady = Samples(2 * Voices::SampleRate, Sample);  // lasts a second
  Voices Sounds;

  // Returns the next samples of all sounds together. `song`: volume of the song.
  std::vector<float> Mix(float seconds, float song = 0) {
    std::vector<float> sound(2 * size_t(seconds * Voices::SampleRate), song);
    Sounds.MixInto(sound);
    return sound;
  }
};

TEST_F(VoicesTest, ManySoundsDontClip) {
  Sounds.Play(Steady, 1, 1);
  EXPECT_FLOAT_EQ(Mix(0.01f).back(), Volume) << "a single sound must stay unchanged";
  for (int i = 0; i < 3; ++i) Sounds.Play(Steady, 1, 2);
  const float all = Mix(0.01f, 0.5f).back();
  EXPECT_GT(all, 0.9f);
  EXPECT_LE(all, 1);
}

TEST_F(VoicesTest, StoppedSoundsFadeOut) {
  Sounds.Play(Steady, 1, 1);
  Sounds.Play(Steady, 1, 2);
  Mix(0.01f);
  Sounds.Stop(2, FadeSeconds);
  EXPECT_TRUE(Sounds.IsPlaying(1) && !Sounds.IsPlaying(2));
  const std::vector<float> fading = Mix(LongerThanFading);
  EXPECT_FLOAT_EQ(fading.back(), Volume) << "the other source must continue";
  for (size_t i = 2; i < fading.size(); ++i) ASSERT_LT(fading[i - 2] - fading[i], 0.01f) << "must not click";
  Sounds.Stop(1, 10 * FadeSeconds);
  Sounds.Stop(1, FadeSeconds);
  Mix(LongerThanFading);
  EXPECT_EQ(Mix(0.01f).front(), 0) << "the shorter fade must win";
}

TEST(SoundTest, TheMixerPlaysManySoundsAndSkipsBrokenOnes) {
  setenv("SDL_AUDIODRIVER", "dummy", 1);
  const std::unique_ptr<Sound> sound = Sound::Open();
  const support::TemporaryFolder folder;
  const AudioClip* click = AudioClip::Find("ui_click");
  const AudioClip* emptySound = AudioClip::FromFile(CreateEmptySound(folder));
  ASSERT_TRUE(click && emptySound);
  sound->Play(*emptySound);
  for (int i = 0; i < 40; ++i) sound->Play(*click, 0.5f, i % 3);
  sound->Stop(1);
  EXPECT_FALSE(sound->StartSong(emptySound->Path()));
}

TEST(SoundTest, ASongContinuesWhereItWasPaused) {
  setenv("SDL_AUDIODRIVER", "dummy", 1);
  const std::unique_ptr<Sound> sound = Sound::Open();
  const AudioClip* click = AudioClip::Find("ui_click");
  ASSERT_TRUE(click);
  for (const char* song : {"sounds/map1.ogg", "sounds/gameplay2.ogg"})
    EXPECT_TRUE(sound->StartSong(AssetsFolder() / song));
  constexpr double position = 20;  // in seconds
  Mix_SetMusicPosition(position);
  sound->SetSongVolume(0.5f);
  sound->Play(*click);
  sound->Pause(true);
  sound->Play(*click);  // inaudible
  sound->Stop(1);
  EXPECT_FALSE(Mix_PlayingMusic());

  sound->Pause(false);
  sound->Play(*click);
  EXPECT_TRUE(Mix_PlayingMusic());
  EXPECT_GE(Mix_GetMusicPosition(nullptr), position);
  EXPECT_EQ(Mix_VolumeMusic(-1), MIX_MAX_VOLUME / 2);
}

// On a phone, the game may start again in the same process.
TEST(SoundTest, TheAudioThreadNeverUsesTheMixerOfAnEarlierRun) {
  setenv("SDL_AUDIODRIVER", "dummy", 1);
  Sound::Open().reset();
  ASSERT_EQ(Mix_OpenAudioDevice(Voices::SampleRate, AUDIO_F32SYS, 2, 512, nullptr, 0), 0);
  SDL_Delay(50);  // the address sanitizer would report an access to the first mixer
  Mix_CloseAudio();
  SDL_QuitSubSystem(SDL_INIT_AUDIO);
}

TEST(SoundTest, AMissingSoundOutputIsRetriedWhenTheGameReturns) {
  setenv("SDL_AUDIODRIVER", "missing", 1);
  const std::unique_ptr<Sound> sound = Sound::Open();
  EXPECT_TRUE(sound->StartSong(AssetsFolder() / "sounds/map1.ogg")) << "the song must start later";
  sound->SetSongVolume(0.5f);
  const auto returns = [&] {
    sound->Pause(true);
    sound->Pause(false);
    return Mix_PlayingMusic() != 0;
  };
  EXPECT_FALSE(returns());
  setenv("SDL_AUDIODRIVER", "dummy", 1);
  EXPECT_TRUE(returns());
  EXPECT_EQ(Mix_VolumeMusic(-1), MIX_MAX_VOLUME / 2);
  sound->StopSong();
  EXPECT_FALSE(returns());
}

TEST(SoundTest, ASourceStopsWhenItsNodeIsRemoved) {
  Loop loop;
  support::RecordingSound sound;
  AudioSource& first = Node::Make("first").Add<AudioSource>();
  AudioSource& second = Node::Make("second").Add<AudioSource>();
  EXPECT_NE(first.Number, second.Number);
  for (const AudioSource* source : {&first, &second})
    sound.Play(*AudioClip::Find("ui_click"), 1, source->Number);
  second.Host().Destroy();
  loop.Step();
  EXPECT_EQ(sound.Log(), "ui_click@1 ui_click@2 stop@2");
}

}  // namespace
}  // namespace engine
