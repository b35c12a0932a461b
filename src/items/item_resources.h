// Template, effects, sounds and pictures of one type of piece.
#pragma once

#include <vector>

#include "engine/component.h"
#include "engine/math.h"
#include "levels/match_type.h"

namespace engine {
class Picture;
class Template;
}  // namespace engine

namespace game {

class ParticlePlayer;
struct AudioProps;

// Resources that all pieces of a type share. Attached to the type's resource template, such as
// assets/templates/Items/DuckItemResources. Pieces refer to the entries of the lists by index.
class ItemResources : public engine::Component {
 public:
  ItemResources();
  ~ItemResources() override;
  void Describe(engine::Fields& fields) override;
  void OnCreated() override;

  // Plays the sound with this index, or the effect with this index at a world position. Does nothing if there
  // is no such sound or effect.
  void PlayAudio(size_t index) const;
  ParticlePlayer* PlayParticle(size_t index, engine::Vec3 position, bool playAuto = true) const;
  void PlayParticle(size_t index, engine::Vec3 position, MatchType color) const;

  // Template from which pieces of this type are created.
  const engine::Template* Prefab = nullptr;
  // Effects, each with a ParticlePlayer.
  std::vector<const engine::Template*> Particles;
  // Templates of animations that are separate from the piece, such as a throw or a flight to the goal.
  // Rockets are an exception: `Prefab` is the horizontal rocket, and the first entry of this list is the
  // vertical one.
  std::vector<const engine::Template*> Animators;
  std::vector<AudioProps> AudioClips;
  std::vector<engine::Picture> Sprites;
};

}  // namespace game
