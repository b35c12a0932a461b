#include "play/particle_pool.h"

#include <gtest/gtest.h>

#include "engine/effect.h"
#include "engine/node.h"
#include "items/item.h"
#include "play/particle_player.h"
#include "shell/object_pool.h"
#include "support/board_fixture.h"

namespace game {
namespace {

struct ParticlePoolTest : testing::Test {
  static constexpr ParticlePool::Effect Burst = &ParticlePool::SolidColorExplosion;
  int CountPlaying() const { return ObjectPool::Current().CountSpawned(*(ParticlePool::Instance()->*Burst)); }

  BoardFixture Bench{{.Board = "r b\nb r"}};
};

TEST_F(ParticlePoolTest, ResetsEffectsWhenTheyReturn) {
  constexpr int effectCount = 60;  // more effects than were created in advance
  for (int i = 0; i < effectCount; ++i) {
    ParticlePlayer& burst = *ParticlePool::PlayParticle(Burst, {0, 0, 0}, false);
    burst.SetColor(MatchType::Blue);
    burst.SetParticleCount(2);
    burst.HidePart("Smoke");
    burst.Sort({engine::Layer::Dialogs, 900});
    burst.Play();
  }
  EXPECT_EQ(CountPlaying(), effectCount);
  Bench.Step(120);
  EXPECT_EQ(CountPlaying(), 0);

  ParticlePlayer& burst = *ParticlePool::PlayParticle(Burst, {0, 0, 0});
  EXPECT_EQ(burst.MainParticle->Color, engine::White);
  EXPECT_EQ(burst.MainParticle->Count, 1);
  EXPECT_EQ(burst.Host().Layer, engine::Layer::Mechanics);
  const auto count = [&] { return burst.MainParticle->Sparks().size(); };
  Bench.Step();
  const size_t all = count();
  burst.HidePart("Smoke");
  Bench.Step();
  EXPECT_EQ(count(), all) << "sparks in flight must stay";
}

TEST_F(ParticlePoolTest, EndsAnEffectOnlyWithItsOwnPiece) {
  Item &first = *Bench.ItemAt(0, 0), &second = *Bench.ItemAt(1, 0), &third = *Bench.ItemAt(0, 1);
  const engine::Ref<ParticlePlayer> burst = ParticlePool::PlayParticle(Burst, first);
  ParticlePool::PlayParticle(Burst, second)->PlayWithoutParent();
  EXPECT_EQ(burst->Host().Parent(), &first.Host());
  Bench.Step(120);
  EXPECT_FALSE(burst) << "the effect must have ended by itself";

  // Plays so many effects on the third piece that the pool has to reuse those of the first two.
  while (CountPlaying() < 50) ParticlePool::PlayParticle(Burst, third);
  first.RemoveSelf();
  second.RemoveSelf();
  EXPECT_EQ(CountPlaying(), 50);
  third.RemoveSelf();
  EXPECT_EQ(CountPlaying(), 0);
}

}  // namespace
}  // namespace game
