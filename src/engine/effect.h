// Plays sparks, chips, smoke and confetti.
#pragma once

#include <string_view>
#include <vector>

#include "engine/component.h"
#include "engine/effect_kind.h"

namespace engine {

// In templates: "effect": { "Kind": "BombExplodeParticle" }. What is drawn lies at the order of the node plus
// that of the part. Nothing of it decides how the game goes.
class Effect : public Component {
 public:
  const EffectKind* Kind = nullptr;
  // Plays by itself whenever the node is switched on.
  bool Plays = false;

  // The colour that painted parts take in addition to their own.
  engine::Color Color = White;
  // Bursts have that many times their sparks.
  float Count = 1;
  // Which of its pictures a framed part shows.
  int Frame = 0;

  // Begins anew, and the first sparks are there at once; what is in the air stays.
  void Play();
  // Soft: no new sparks come, the others live to their end.
  void Stop() { _stopped = true; }
  // Everything is gone at once.
  void Clear();
  // From Play until the last spark is gone.
  bool Playing() const { return _playing; }
  // Leaves a part out from now on, or brings it back.
  void SetPart(std::string_view name, bool shown);

  void Describe(Fields& fields) override;
  void OnEnabled() override;
  void OnDisabled() override { Clear(); }
  void OnLateFrame() override;
  void OnDraw(Painter& painter) override;

  // What one spark looks like right now, in the world.
  struct Look {
    engine::Picture Picture;
    Vec2 Center, Right, Up;  // from the centre to the middle of two edges
    engine::Color Color;
  };
  // All sparks, part after part, the oldest first.
  std::vector<Look> Sparks() const;

 private:
  // The place of the node: where it is, and its axes.
  struct Place {
    Vec2 Origin, Right, Up;
  };
  // A spark is what chance made of it: everything but its birth follows from its seed and its age.
  struct Spark {
    uint64_t Seed;
    double Born;
    float Life;
    Place Birth;
  };
  struct Emitter {
    const EffectPart* Part;
    std::vector<Spark> Sparks;
    uint64_t Next = 0;  // seed of the next spark
    bool Shown = true;
  };

  void Prepare();
  void Advance();
  bool IsEndless() const;
  Place Here() const;
  void Emit(Emitter& emitter, double from, double to, Place here);
  Look LookOf(const EffectPart& part, const Spark& spark) const;
  engine::Color ColorOf(const EffectPart& part, float chance, float age) const;

  std::vector<Emitter> _emitters;
  bool _playing = false;
  bool _stopped = false;
  double _time = 0;     // since all was clear
  double _age = 0;      // since Play; less than 0 before its first step
  uint64_t _frame = 0;  // in which it was advanced last
  Place _last;          // of the frame before
};

}  // namespace engine
