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
  auto [entry, isNew] = _pools.try_emplace(&kind);
  if (!isNew) return;
  _order.push_back(&kind);
  Node& idleParent = Node::Make("Idle", &Host());
  idleParent.SetActive(false);
  entry->second.IdleParent = idleParent;
  for (int i = 0; i < size; ++i) {
    Node& copy = kind.Instantiate(&idleParent);
    copy.SetActive(false);
    entry->second.Idle.emplace_back(copy);
    _entries[&copy] = {copy, &entry->second, NotSpawned};
  }
}

Node& ObjectPool::Spawn(const Template& kind, Vec3 position, Node* parent) {
  const auto found = _pools.find(&kind);
  if (!parent) parent = &Host();
  if (found == _pools.end()) return kind.Instantiate(parent, position);
  Pool& pool = found->second;
  Node* copy = nullptr;
  while (!copy && !pool.Idle.empty()) {
    copy = pool.Idle.front().Get();
    pool.Idle.pop_front();
    if (copy && copy->Destroyed()) copy = nullptr;
  }
  const bool isNew = !copy;
  if (isNew) copy = &kind.Instantiate(parent, position);
  _entries[copy] = {*copy, &pool, pool.Spawned.size()};
  pool.Spawned.emplace_back(*copy);
  if (isNew) return *copy;
  copy->SetParent(parent, Keep::Local);
  copy->SetPosition(position);
  copy->SetRotation({0, 0, 0});
  copy->SetActive(true);
  return *copy;
}

void ObjectPool::Recycle(Node& copy) {
  Entry* entry = Find(copy);
  if (!entry) return copy.Destroy();
  if (entry->Index == NotSpawned) return;
  auto& spawned = entry->Owner->Spawned;
  const size_t index = std::exchange(entry->Index, NotSpawned);
  if (index + 1 != spawned.size()) {
    spawned[index] = spawned.back();
    if (Node* moved = spawned[index].Get()) _entries[moved].Index = index;
  }
  spawned.pop_back();
  Pool& pool = *entry->Owner;
  copy.SetActive(false);
  copy.InvalidateAllRefs();
  // Makes the copy a child of the pool's node for idle copies, so that it isn't destroyed together with its
  // previous parent.
  copy.SetParent(pool.IdleParent.Get(), Keep::Local);
  pool.Idle.emplace_back(copy);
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

ObjectPool::Entry* ObjectPool::Find(const Node& copy) {
  const auto found = _entries.find(&copy);
  if (found == _entries.end()) return nullptr;
  if (found->second.Copy == &copy) return &found->second;
  _entries.erase(found);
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
