// Everything that is heard goes through here.
#pragma once

#include "shell/audio_tag.h"

namespace engine {
class AudioClip;
class AudioSource;
class Fields;
}  // namespace engine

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

class AudioManager {
 public:
  // Plays a short sound at the end of this frame.
  static void Play(AudioTag tag, PlayMode mode, engine::AudioSource* source = nullptr, float volume = 1);
  static void PlayAudioProps(const AudioProps& props, PlayMode mode, engine::AudioSource* source = nullptr,
                             float volume = 1);
};

}  // namespace game
