#include "ui/audio_tag.h"

#include "engine/make_enum_names.h"

namespace game {

engine::ValueNames EnumNames(AudioTag) { return engine::Names<AudioTag, AudioTagCount>(); }

}  // namespace game
