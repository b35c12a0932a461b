#include "engine/sound.h"

#include "engine/per_run.h"

namespace engine {
namespace {

Sound* current = nullptr;
PerRun<int> sourceCount;

const Register<AudioSource> registered{"AudioSource"};

}  // namespace

Sound& Sound::Current() {
  if (current) return *current;
  static Sound silent;
  return silent;
}

Sound::Sound() : _previous(current) { current = this; }

Sound::~Sound() { current = _previous; }

AudioSource::AudioSource() : Number(++*sourceCount) {}

}  // namespace engine
