// An effect that is being played.
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/component.h"
#include "engine/math.h"
#include "levels/match_type.h"

namespace engine {
class Effect;
}

namespace game {

// Sits on every effect's template. Whoever starts one can forget it: when its last spark has gone it goes
// back to its pool, or is destroyed if it never came from one. All that is changed for one use is set back
// then.
class ParticlePlayer : public engine::Component {
 public:
  void Describe(engine::Fields& fields) override;
  void OnCreated() override;
  void OnFrame() override;
  void OnDisabled() override;

  void Play();
  // Gives out no more sparks; those that fly end in peace.
  void SoftStop();
  // Ends everything at once.
  void HardStop();
  // Back to its pool, also when it never played.
  void DoRecycle();
  // Stays where it is when its piece moves or goes.
  void PlayWithoutParent();
  // From Play until it is back in its pool.
  bool Acting = false;

  // Paints it for pieces of that colour.
  void SetColor(MatchType color);
  // Draws it at that order.
  void Sort(int order);
  // Bursts have that many times their sparks.
  void SetParticleCount(float multiplier);
  // Leaves out a part of the effect ("Smoke").
  void HidePart(std::string_view part);

  engine::Link<engine::Effect> MainParticle;
  // What SetColor chooses from, in the order of MatchType and then None: colours, and pictures of framed
  // sparks.
  std::vector<engine::Color> Colors;
  std::vector<int> Frames;

 private:
  // What its template says.
  engine::Color _color;
  float _count = 1;
  int _frame = 0, _order = 0;
  std::vector<std::string> _hiddenParts;
};

}  // namespace game
