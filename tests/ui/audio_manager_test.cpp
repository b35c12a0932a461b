// Tests the playback of short sounds, songs and jingles.
#include <gtest/gtest.h>

#include "data/player_data.h"
#include "data/user_settings.h"
#include "engine/log.h"
#include "engine/loop.h"
#include "support/recording_sound.h"
#include "ui/audio_manager.h"
#include "ui/tessary_scene_manager.h"

namespace game {
namespace {

using enum AudioTag;
using enum PlayMode;

// Jingles play on a source of their own, number -1, so the log shows them as "stinger_logo@-1".
class AudioManagerTest : public testing::Test {
 protected:
  AudioManagerTest() {
    engine::Node::Make("AudioManager").Add<AudioManager>();
    AudioManager::FxEnabled = true;
    AudioManager::SetMusicEnabled(true);
    Steps(1);
  }
  std::string Steps(int count) {
    for (int i = 0; i < count; ++i) loop.Step();
    return sound.Log();
  }
  // Returns the sounds of a frame in which `action` runs.
  std::string Frame(const std::function<void()>& action) {
    const uint64_t number = loop.BeforeFrame.Subscribe(action);
    loop.Step();
    loop.BeforeFrame.Unsubscribe(number);
    return sound.Log();
  }
  std::string Seconds(float seconds) { return Steps(int(seconds * 60 + 0.5f)); }
  // Steps until this jingle, which has just started, has ended and a song could have followed it.
  std::string PlayFor(Stingers jingle) { return Seconds(AudioLibrary::Find(jingle)->Length() + 0.5f); }

  void StartSongOfTheMap() {
    TessarySceneManager::CurrentScene = Scenes::Map;
    AudioManager::PlaySong();
    EXPECT_EQ(Seconds(0.1f), "song map1");
  }

  engine::Loop loop;
  PlayerData data;
  support::RecordingSound sound;
};

TEST_F(AudioManagerTest, PlaysShortSoundsByTheirModeAtTheEndOfTheFrame) {
  const auto three = [] {
    for (int i = 0; i < 3; ++i) {
      AudioManager::Play(ClassicExplode, PlayMode::Frame);
      AudioManager::Play(UiClick, Multiple);
      AudioManager::Play(ChestCardLand, Single);
    }
    AudioManager::Play(ItemCrate1, Multiple);  // pieces have their own clips
  };
  EXPECT_EQ(Frame(three), "classic_explode_1 ui_click ui_life_fill ui_click ui_click");
  EXPECT_EQ(Frame(three), "classic_explode_4 ui_click ui_click ui_click")
      << "dropped sounds also advance to the next clip";
  EXPECT_EQ(Steps(1), "");
  EXPECT_EQ(Frame([] {
              AudioManager::Play(UiClick, PlayMode::Frame);
              AudioManager::Play(UiClose, PlayMode::Frame);
              AudioManager::FilterQueue(UiClick);
            }),
            "ui_close");
  AudioManager::FxEnabled = false;
  EXPECT_EQ(Frame(three), "");
}

TEST_F(AudioManagerTest, MutesBurstingCubesWhileABlockingSoundPlays) {
  const auto burst = [] { AudioManager::Play(ClassicExplode, PlayMode::Frame); };
  EXPECT_EQ(Frame([] { AudioManager::Play(InvalidTap, PlayMode::Frame); }), "invalid_tap");
  EXPECT_EQ(Frame(burst), "classic_explode_1") << "the sound of an invalid tap must not mute cubes";

  // Sounds of cans are blocking, whichever clip the can's template sets.
  const AudioProps can{ItemCan1, AudioLibrary::Find(ComboBombBomb)};
  EXPECT_EQ(Frame([&] { AudioManager::PlayAudioProps(can, PlayMode::Frame); }), "combo_bomb_bomb");
  EXPECT_EQ(Frame(burst), "");
  Seconds(can.AudioClip->Length());
  EXPECT_EQ(Frame(burst), "classic_explode_3");
}

TEST_F(AudioManagerTest, PlaysTheSongOfTheSceneOrTheLatestRequest) {
  TessarySceneManager::CurrentScene = Scenes::GamePlay;
  std::string songs;
  for (int level = 0; level < 6; ++level) {
    AudioManager::IncreaseSongCounter();
    AudioManager::PlaySong();
    songs += Seconds(0.5f) + "|";
  }
  EXPECT_EQ(songs,
            "song gameplay2|silence song gameplay1|silence song gameplay3|silence song gameplay4|"
            "silence song gameplay5|silence song gameplay2|");
  TessarySceneManager::CurrentScene = Scenes::Map;
  AudioManager::PlaySongWithName("gameplay4");
  EXPECT_EQ(Seconds(0.2f), "");
  EXPECT_LT(sound.SongVolume, 1);
  AudioManager::PlaySong();
  EXPECT_EQ(Seconds(1), "silence song map1");
}

TEST_F(AudioManagerTest, PlaysNoSongWhileMusicIsSwitchedOff) {
  StartSongOfTheMap();
  AudioManager::SetMusicEnabled(false);
  EXPECT_EQ(Seconds(0.5f), "silence");
  AudioManager::PlaySong();
  EXPECT_EQ(Seconds(0.5f), "");
}

TEST_F(AudioManagerTest, ReplacesTheSongWithAJingleAndThenRestartsIt) {
  StartSongOfTheMap();
  AudioManager::PlayStinger(Stingers::StingerEndGameOfferAccepted, true);
  EXPECT_EQ(Seconds(0.3f), "silence stinger_end_game_offer_accepted@-1");
  EXPECT_EQ(PlayFor(Stingers::StingerEndGameOfferAccepted), "stop@-1 song map1");
}

TEST_F(AudioManagerTest, RestartsTheSongOnlyForTheLatestJingle) {
  StartSongOfTheMap();
  AudioManager::PlayStinger(Stingers::StingerLogo, true);
  EXPECT_EQ(Seconds(0.3f), "silence stinger_logo@-1");
  AudioManager::PlayStinger(Stingers::StingerLevelFailed, false);
  EXPECT_EQ(Seconds(1), "stop@-1 stinger_level_failed@-1") << "a new jingle must stop the last one";
  AudioManager::StopStinger();
  EXPECT_EQ(PlayFor(Stingers::StingerLogo), "stop@-1") << "the first jingle must not restart the song";
}

TEST_F(AudioManagerTest, DoesntPlayAJingleThatWasStoppedBeforeTheSongHadEnded) {
  StartSongOfTheMap();
  AudioManager::PlayStinger(Stingers::StingerLevelFailed, true);
  AudioManager::StopStinger();
  EXPECT_EQ(PlayFor(Stingers::StingerLevelFailed), "silence");
}

TEST_F(AudioManagerTest, DoesntWaitForTheEndOfASongIfNonePlays) {
  int stopped = 0;
  AudioManager::StopSong([&] { ++stopped; });
  EXPECT_EQ(stopped, 1);
}

TEST_F(AudioManagerTest, LowersTheSongWhileAJinglePlaysOverIt) {
  const struct {
    const char* How;
    std::function<void()> End;
    const char* ExpectedLog;
  } ends[] = {
      {"the jingle has ended",
       [&] { Seconds(AudioLibrary::Find(Stingers::StingerBoosterUnlocked)->Length()); }, ""},
      {"the jingle was stopped", [] { AudioManager::StopStinger(); }, "stop@-1"},
      {"sounds were switched off", [] { UserSettings::Instance()->SetFxEnabled(false); }, "stop@-1"},
      {"the game was in the background",
       [&] {
         sound.Pause(true);
         sound.Pause(false);
       },
       "pause resume"},
      {"another song has started", [] { AudioManager::PlaySongWithName("gameplay2"); },
       "silence stop@-1 song gameplay2"},
      {"music was switched off and on",
       [&] {
         AudioManager::SetMusicEnabled(false);
         Seconds(0.5f);
         AudioManager::SetMusicEnabled(true);
       },
       "stop@-1 song map1"},
  };
  TessarySceneManager::CurrentScene = Scenes::Map;
  for (const auto& [how, end, sounds] : ends) {
    SCOPED_TRACE(how);
    AudioManager::FxEnabled = true;
    AudioManager::PlaySong();
    Seconds(0.5f);
    AudioManager::PlayStingerWithoutStopingSong(Stingers::StingerBoosterUnlocked);
    EXPECT_EQ(Seconds(0.25f), "stinger_booster_unlocked@-1");
    EXPECT_FLOAT_EQ(sound.SongVolume, 0.2f);
    end();
    EXPECT_EQ(Seconds(0.5f), sounds);
    EXPECT_FLOAT_EQ(sound.SongVolume, 1);
  }
}

TEST(AudioLibraryTest, FindsAFileForEveryClip) {
  engine::Loop loop;
  std::string missing;
  engine::SetLogSink([&](auto, auto, std::string_view text) { missing.append(text).append("\n"); });
  for (int tag = 0; tag < AudioTagCount; ++tag)
    for (int turn = 0; turn < AudioLibrary::ExplosionClipCount; ++turn)
      AudioLibrary::Find(AudioTag(tag), turn);
  for (int stinger = 0; stinger < StingerCount; ++stinger) EXPECT_TRUE(AudioLibrary::Find(Stingers(stinger)));
  engine::SetLogSink({});
  EXPECT_EQ(missing, "");
}

}  // namespace
}  // namespace game
