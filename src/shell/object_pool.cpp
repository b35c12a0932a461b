#include "shell/object_pool.h"

#include <utility>

namespace game {
using engine::Keep;
using engine::Link;
using engine::Node;
using engine::Template;
using engine::Vec3;

ObjectPool& ObjectPool::Current() {
  return Instance() ? *Instance() : Node::Make("ObjectPool").Add<ObjectPool>();
}

void ObjectPool::CreatePool(const Template& kind, int size) {
  if (_pools.contains(&kind)) return;
  Pool& pool = _pools[&kind];
  _order.push_back(&kind);
  Node& idleParent = Node::Make("Idle", &Host());
  idleParent.SetActive(false);
  pool.IdleParent = idleParent;
  for (int i = 0; i < size; ++i) {
    Node& copy = kind.Instantiate(&idleParent);
    copy.SetActive(false);
    pool.Idle.emplace_back(copy);
    _copies[&copy] = {copy, &pool, NotSpawned};
  }
}

// Removes a copy from the list of idle ones and returns it, or null if there is none.
Node* ObjectPool::TakeIdle(Pool& pool) {
  while (!pool.Idle.empty()) {
    Node* copy = pool.Idle.front().Get();
    pool.Idle.pop_front();
    if (copy && !copy->Destroyed()) return copy;
  }
  return nullptr;
}

Node& ObjectPool::Spawn(const Template& kind, Vec3 position, Node* parent) {
  const auto found = _pools.find(&kind);
  if (!parent) parent = &Host();
  if (found == _pools.end()) return kind.Instantiate(parent, position);
  Pool& pool = found->second;
  Node* idle = TakeIdle(pool);
  Node& copy = idle ? *idle : kind.Instantiate(parent, position);
  _copies[&copy] = {copy, &pool, pool.Spawned.size()};
  pool.Spawned.emplace_back(copy);
  if (!idle) return copy;
  copy.SetParent(parent, Keep::Local);
  copy.SetPosition(position);
  copy.SetRotation({0, 0, 0});
  copy.SetActive(true);
  return copy;
}

void ObjectPool::Recycle(Node& copy) {
  PooledCopy* pooled = Find(copy);
  if (!pooled) return copy.Destroy();
  if (pooled->Index == NotSpawned) return;
  Pool& pool = *pooled->Owner;
  RemoveSpawned(pool, pooled->Index);
  pooled->Index = NotSpawned;
  copy.SetActive(false);
  copy.InvalidateAllRefs();
  // Makes the copy a child of the pool's node for idle copies, so that it isn't destroyed together with its
  // previous parent.
  copy.SetParent(pool.IdleParent.Get(), Keep::Local);
  pool.Idle.emplace_back(copy);
}

// Replaces the entry with the last one, so that the others needn't move.
void ObjectPool::RemoveSpawned(Pool& pool, size_t index) {
  pool.Spawned[index] = pool.Spawned.back();
  if (Node* moved = pool.Spawned[index].Get()) _copies[moved].Index = index;
  pool.Spawned.pop_back();
}

void ObjectPool::RecyclePool(Pool& pool) {
  const std::vector<Link<Node>> spawned = pool.Spawned;
  for (const Link<Node>& copy : spawned)
    if (copy) Recycle(*copy);
  pool.Spawned.clear();
}

void ObjectPool::RecycleAll(const Template& kind) {
  if (auto found = _pools.find(&kind); found != _pools.end()) RecyclePool(found->second);
}

void ObjectPool::RecycleAll() {
  for (const Template* kind : std::vector(_order)) RecyclePool(_pools[kind]);
}

// Returns null if the node isn't from a pool. Its address may be that of a destroyed copy, which is then
// removed from the list.
ObjectPool::PooledCopy* ObjectPool::Find(const Node& copy) {
  const auto found = _copies.find(&copy);
  if (found == _copies.end()) return nullptr;
  if (found->second.Node == &copy) return &found->second;
  _copies.erase(found);
  return nullptr;
}

const ObjectPool::Pool* ObjectPool::Find(const Template& kind) const {
  const auto found = _pools.find(&kind);
  return found == _pools.end() ? nullptr : &found->second;
}

int ObjectPool::CountPooled(const Template& kind) const {
  const Pool* pool = Find(kind);
  return pool ? int(pool->Idle.size()) : 0;
}

int ObjectPool::CountSpawned(const Template& kind) const {
  const Pool* pool = Find(kind);
  return pool ? int(pool->Spawned.size()) : 0;
}

void ObjectPool::DestroyPooled(const Template& kind) {
  const auto found = _pools.find(&kind);
  if (found == _pools.end()) return;
  for (const Link<Node>& copy : std::exchange(found->second.Idle, {}))
    if (copy) copy->Destroy();
}

}  // namespace game
