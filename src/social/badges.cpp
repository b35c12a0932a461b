#include "social/badges.h"

#include <algorithm>

#include "engine/fields.h"
#include "engine/random.h"

namespace game {
namespace {
const engine::Register<Badges> registered{"Badges"};
}

void Badges::Describe(engine::Fields& fields) {
  fields("BadgeSprites", BadgeSprites);
  fields("RandomBadges", RandomBadges);
  fields("DefaultSprite", DefaultSprite);
  fields("BlankSprite", BlankSprite);
}

engine::Picture Badges::GetBadge(std::string_view name) const {
  const auto badge = std::ranges::find(BadgeSprites, name, &engine::Picture::Name);
  return badge == BadgeSprites.end() ? DefaultSprite : *badge;
}

engine::Picture Badges::GetRandomBadge() const {
  if (RandomBadges.empty()) return DefaultSprite;
  return RandomBadges[size_t(engine::Random::Visuals().Range(0, int(RandomBadges.size())))];
}

}  // namespace game
