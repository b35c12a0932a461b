// Plays particle effects: sparks, chips, smoke and confetti.
#pragma once

#include <string_view>
#include <vector>

#include "engine/component.h"
#include "engine/effect_kind.h"

namespace engine {

// Plays an EffectKind at its node. In templates: "effect": { "Kind": "BombExplodeParticle" }. The drawing
// order of each part of the effect is relative to that of the node. Effects never influence the course of the
// game.
class Effect : public Component {
 public:
  // Must be set before the effect is first played, usually by the template.
  const EffectKind* Kind = nullptr;
  // Whether the effect starts automatically whenever the node is activated.
  bool Plays = false;

  // Colour that tints parts of the effect that are "painted".
  engine::Color Color = White;
  // Factor for the number of sparks in bursts.
  float Count = 1;
  // Index of the picture that is shown by parts of the effect that are "framed".
  int Frame = 0;

  // Starts or restarts the effect. The first sparks are visible at once, and existing ones stay.
  void Play();
  // Stops emitting sparks. Existing ones stay until the end of their lives.
  void Stop() { _stopped = true; }
  // Removes all sparks immediately.
  void Clear();
  // True from Play until the last spark is gone.
  bool IsPlaying() const { return _playing; }
  // Stops a part from emitting sparks until the effect is deactivated, for example because it returns to its
  // pool.
  void HidePart(std::string_view name);

  void Describe(Fields& fields) override;
  void OnEnabled() override;
  void OnDisabled() override;
  void OnLateFrame() override;
  void OnDraw(Painter& painter) override;

  // Position, size and colour of a spark in the current frame, in world coordinates.
  struct SparkQuad {
    engine::Picture Picture;
    Vec2 Center, Right, Up;  // Right, Up: from the centre to the right and upper edge
    engine::Color Color;
  };
  // Returns all sparks, in the order of the effect's parts. Within a part, the oldest spark comes first.
  std::vector<SparkQuad> Sparks() const;

 private:
  // Position and axes of the node in the world.
  struct Transform {
    Vec2 Origin, Right, Up;
  };
  // A single particle. Everything that isn't stored here is computed from its seed and its age.
  struct Spark {
    uint64_t Seed;
    double SpawnedAt;
    float Life;
    Transform SpawnTransform;
  };
  struct Emitter {
    const EffectPart* Part;
    std::vector<Spark> Sparks;
    uint64_t NextSeed = 0;
    bool IsHidden = false;
  };

  void CreateEmitters();
  void Advance();
  void BeginFrame();
  bool IsEndless() const;
  Transform CurrentTransform() const;
  void Emit(Emitter& emitter, double from, double to, const Transform& currentTransform);
  void AddSpark(Emitter& emitter, const Transform& transform) const;
  SparkQuad ComputeQuad(const EffectPart& part, const Spark& spark) const;
  engine::Color ColorOf(const EffectPart& part, float random, float life) const;

  std::vector<Emitter> _emitters;
  bool _playing = false;
  bool _stopped = false;
  double _time = 0;          // seconds since Clear
  double _age = 0;           // seconds since Play; negative before the first step
  uint64_t _frame = 0;       // frame to which the effect has advanced
  Transform _lastTransform;  // in the previous frame
};

}  // namespace engine
