// Which sound file belongs to what is played.
#pragma once

#include "engine/audio_clip.h"
#include "shell/audio_tag.h"

namespace game {

// Jingles.
enum class Stingers {
  StingerBoosterUnlocked,
  StingerEndGameOfferIntro,
  StingerEndGameOfferAccepted,
  StingerLevelComplete,
  StingerLevelFailed,
  StingerCelebration,
  StingerLogo,
};
inline constexpr int StingerCount = 7;

struct AudioLibrary {
  // How many clips a bursting cube has.
  static constexpr int Explosions = 8;
  // The clip of a tag; `turn` chooses among several. None for the tags of board pieces, which bring their own
  // clips along.
  static const engine::AudioClip* Find(AudioTag tag, int turn = 0);
  static const engine::AudioClip* Find(Stingers stinger);
};

}  // namespace game
