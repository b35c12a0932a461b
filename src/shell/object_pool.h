// Reuse of template copies that come and go during play: board pieces, particles, map pieces.
#pragma once

#include <deque>
#include <unordered_map>
#include <vector>

#include "engine/component.h"
#include "engine/node.h"
#include "engine/per_run.h"
#include "engine/template.h"

namespace game {

// One per scene, made on first use. A copy is either idle (switched off, below the pool) or in use.
class ObjectPool : public engine::Component, public engine::SingleInstance<ObjectPool> {
 public:
  // The pool of the current scene.
  static ObjectPool& Current();

  // Makes a pool with that many idle copies. An existing pool stays as it is.
  void CreatePool(const engine::Template& kind, int size = 0);
  // An idle copy, or a new one when none is left: placed below the parent (or below the pool) and switched
  // on. Copies of a template without a pool are plain copies.
  engine::Node& Spawn(const engine::Template& kind, engine::Vec3 position = {0, 0, 0},
                      engine::Node* parent = nullptr);
  // Takes a copy back: it is switched off, its routines end, and every Ref to it or its components reads
  // none. Taking it back twice is harmless; what never came from a pool is destroyed.
  void Recycle(engine::Node& copy);
  void RecycleAll(const engine::Template& kind);
  void RecycleAll();

  int CountPooled(const engine::Template& kind) const;
  int CountSpawned(const engine::Template& kind) const;
  // Destroys the idle copies.
  void DestroyPooled(const engine::Template& kind);

 private:
  struct Pool {
    engine::Link<engine::Node> Home;  // of the idle ones; switched off, so that nothing wakes in it
    std::deque<engine::Link<engine::Node>> Idle;
    std::vector<engine::Link<engine::Node>> Spawned;
  };
  struct Place {
    engine::Link<engine::Node> Copy;  // tells a copy from a later node at the same address
    Pool* Owner;
    size_t Index;  // in Spawned, or NotSpawned while idle
  };
  static constexpr size_t NotSpawned = size_t(-1);

  Place* Find(const engine::Node& copy);
  const Pool* Find(const engine::Template& kind) const;
  void TakeBackAll(Pool& pool);

  std::unordered_map<const engine::Template*, Pool> _pools;
  std::vector<const engine::Template*> _order;  // of creation, so that every run goes the same way
  std::unordered_map<const engine::Node*, Place> _places;
};

}  // namespace game
