// Component that plays a single particle effect and then returns it to its pool.
#pragma once

#include <string_view>
#include <vector>

#include "board/sorting.h"
#include "engine/component.h"
#include "engine/math.h"
#include "levels/match_type.h"

namespace engine {
class Effect;
}

namespace game {

// Plays a particle effect. Attached to the effect's template. After the last spark, the effect returns to its
// pool, or is destroyed if it has none, so the caller needn't keep track of it. Its colour, number of sparks
// and drawing order are reset at that point.
class ParticlePlayer : public engine::Component {
 public:
  void Describe(engine::Fields& fields) override;
  void OnCreated() override;
  void OnFrame() override;
  void OnDisabled() override;

  void Play();
  // Stops emitting sparks. Sparks in flight last as long as usual.
  void SoftStop();
  // Stops the effect immediately, including sparks in flight, and returns it to its pool.
  void HardStop();
  // Returns the effect to its pool, even if it was never played.
  void DoRecycle();
  // Plays the effect independently of its piece: the effect stays where it is if the piece moves or
  // disappears.
  void PlayWithoutParent();
  // True from Play until the effect returns to its pool.
  bool Acting = false;

  // Sets the colour and frame of the sparks to match pieces of the given colour.
  void SetColor(MatchType color);
  // Sets the drawing order.
  void Sort(Sorting sorting);
  // Multiplies the number of sparks per burst.
  void SetParticleCount(float multiplier);
  // Hides a part of the effect, such as "Smoke".
  void HidePart(std::string_view part);

  engine::Link<engine::Effect> MainParticle;
  // Colours and frames of the sparks, from which SetColor chooses: one entry for each MatchType, then one for
  // None.
  std::vector<engine::Color> Colors;
  std::vector<int> Frames;

 private:
  // Values of the template, which are restored after each use.
  engine::Color _color;
  float _count = 1;
  int _frame = 0;
  Sorting _sorting;
};

}  // namespace game
