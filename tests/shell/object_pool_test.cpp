#include "shell/object_pool.h"

#include <gtest/gtest.h>

#include "engine/loop.h"

namespace game {
namespace {

TEST(ObjectPool, ReusesCopiesAndClearsOldReferences) {
  engine::Loop loop;
  auto kind = engine::Template::FromText("piece", R"({"name":"piece","children":[{"name":"face"}]})");
  auto other = engine::Template::FromText("other", R"({"name":"other"})");
  ObjectPool& pool = ObjectPool::Current();
  pool.CreatePool(*kind, 2);
  pool.CreatePool(*kind, 5);
  EXPECT_EQ(pool.CountPooled(*kind), 2);

  engine::Node& first = pool.Spawn(*kind, {1, 2, 0});
  pool.Spawn(*kind);
  pool.Spawn(*kind);  // the pool grows
  EXPECT_TRUE(first.Active());
  EXPECT_EQ(pool.CountSpawned(*kind), 3);
  engine::Ref<engine::Node> face = first.Child(0);
  pool.Recycle(first);
  pool.Recycle(first);
  EXPECT_FALSE(face);
  EXPECT_EQ(pool.CountPooled(*kind), 1);
  EXPECT_EQ(&pool.Spawn(*kind), &first);

  // Destroyed copies are never reused, even if they are recycled. Recycling a copy without a pool destroys
  // it.
  pool.RecycleAll();
  engine::Node& doomed = pool.Spawn(*kind);
  doomed.Destroy();
  pool.Recycle(doomed);
  engine::Ref<engine::Node> plain = pool.Spawn(*other);
  pool.Recycle(*plain);
  loop.Step();
  EXPECT_FALSE(plain);
  EXPECT_EQ(pool.CountPooled(*kind), 3);
  for (int i = 0; i < 3; ++i) EXPECT_FALSE(pool.Spawn(*kind).Destroyed());
  EXPECT_EQ(pool.CountSpawned(*kind), 3);
}

}  // namespace
}  // namespace game
