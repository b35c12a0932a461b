#include "shell/object_pool.h"

#include <gtest/gtest.h>

#include "engine/loop.h"

namespace game {
namespace {

struct ObjectPoolTest : testing::Test {
  engine::Loop loop;
  std::unique_ptr<engine::Template> kind =
      engine::Template::FromText("piece", R"({"name":"piece","children":[{"name":"face"}]})");
  ObjectPool& pool = ObjectPool::Current();
};

TEST_F(ObjectPoolTest, ReusesCopiesAndClearsOldReferences) {
  pool.CreatePool(*kind, 2);
  pool.CreatePool(*kind, 5);
  EXPECT_EQ(pool.CountPooled(*kind), 2) << "there must be only one pool for each template";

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
  pool.RecycleAll();
  EXPECT_EQ(pool.CountPooled(*kind), 3);
}

TEST_F(ObjectPoolTest, NeverReusesADestroyedCopy) {
  pool.CreatePool(*kind, 3);
  engine::Node& doomed = pool.Spawn(*kind);
  doomed.Destroy();
  pool.Recycle(doomed);
  for (int i = 0; i < 3; ++i) EXPECT_FALSE(pool.Spawn(*kind).Destroyed());
  EXPECT_EQ(pool.CountSpawned(*kind), 3);
}

TEST_F(ObjectPoolTest, DestroysRecycledCopiesWithoutAPool) {
  engine::Ref<engine::Node> copy = pool.Spawn(*kind);
  pool.Recycle(*copy);
  loop.Step();
  EXPECT_FALSE(copy);
}

}  // namespace
}  // namespace game
