// Pools of objects that are often created and removed during play: board pieces, particles, list rows.
#pragma once

#include <deque>
#include <unordered_map>
#include <vector>

#include "engine/component.h"
#include "engine/node.h"
#include "engine/per_run.h"
#include "engine/template.h"

namespace game {

// Reuses copies of templates. Each scene has one ObjectPool, created on first use. Copies that aren't in use
// are inactive descendants of the pool's node.
class ObjectPool : public engine::Component, public engine::SingleInstance<ObjectPool> {
 public:
  // The pool of the current scene.
  static ObjectPool& Current();

  // Creates a pool with `size` idle copies, unless the template already has a pool.
  void CreatePool(const engine::Template& kind, int size = 0);
  // Returns an active copy as a child of `parent`, or of the pool's node if `parent` is null. An idle copy is
  // reused with its last scale. If there is none, or if the template has no pool, creates a new copy.
  engine::Node& Spawn(const engine::Template& kind, engine::Vec3 position = {0, 0, 0},
                      engine::Node* parent = nullptr);
  // Returns a copy to its pool: deactivates it and ends its routines. Every Ref to the copy or to its
  // components becomes null. A second call is harmless. A node that isn't from a pool is destroyed.
  void Recycle(engine::Node& copy);
  void RecycleAll(const engine::Template& kind);
  void RecycleAll();

  int CountPooled(const engine::Template& kind) const;
  int CountSpawned(const engine::Template& kind) const;
  // Destroys the idle copies.
  void DestroyPooled(const engine::Template& kind);

 private:
  struct Pool {
    // Parent of the idle copies. Inactive, so that none of them starts.
    engine::Link<engine::Node> IdleParent;
    std::deque<engine::Link<engine::Node>> Idle;
    std::vector<engine::Link<engine::Node>> Spawned;
  };
  struct PooledCopy {
    engine::Link<engine::Node> Node;  // distinguishes this copy from a later node at the same address
    Pool* Owner;
    size_t Index;  // in Spawned, or NotSpawned while idle
  };
  static constexpr size_t NotSpawned = size_t(-1);

  PooledCopy* Find(const engine::Node& copy);
  const Pool* Find(const engine::Template& kind) const;
  static engine::Node* TakeIdle(Pool& pool);
  void RemoveSpawned(Pool& pool, size_t index);
  void RecyclePool(Pool& pool);

  std::unordered_map<const engine::Template*, Pool> _pools;
  std::vector<const engine::Template*> _order;  // in order of creation, so that all runs behave the same
  std::unordered_map<const engine::Node*, PooledCopy> _copies;
};

}  // namespace game
