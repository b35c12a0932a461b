// Finds the sound file for a tag or jingle.
#pragma once

#include "engine/audio_clip.h"
#include "ui/audio_tag.h"

namespace game {

// Jingles, which play over the song or instead of it. The last ones are loaded first, so keep those of a win
// at the end.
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
  // Number of different clips for bursting cubes.
  static constexpr int ExplosionClipCount = 8;
  // Returns the clip for a tag. If there are several, `variant` selects one. Returns null for sounds whose
  // clips are set in the templates of pieces.
  static const engine::AudioClip* Find(AudioTag tag, int variant = 0);
  static const engine::AudioClip* Find(Stingers stinger);
};

}  // namespace game
