// What a kind of piece is made of, plays and shows.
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

// Sits in the kind's bundle (assets/templates/Items/DuckItemResources), of which the scene has one copy. The
// kinds refer to the entries of the lists by their index.
class ItemResources : public engine::Component {
 public:
  ItemResources();
  ~ItemResources() override;
  void Describe(engine::Fields& fields) override;

  // Plays the sound, or the effect at a place of the world, with that number; nothing when there is none.
  void PlayAudio(size_t index) const;
  ParticlePlayer* PlayParticle(size_t index, engine::Vec3 position, bool playAuto = true) const;
  // The same effect, painted for a colour.
  void PlayParticle(size_t index, engine::Vec3 position, MatchType color) const;

  // The piece itself.
  const engine::Template* Prefab = nullptr;
  // Effects, each with a ParticlePlayer.
  std::vector<const engine::Template*> Particles;
  // Whatever else comes and goes with it: a throw, a flight to the goal.
  std::vector<const engine::Template*> Animators;
  std::vector<AudioProps> AudioClips;
  std::vector<engine::Picture> Sprites;
};

}  // namespace game
