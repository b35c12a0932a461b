#include "items/soda_item.h"

#include <algorithm>

#include "board/item_description.h"
#include "board/level.h"
#include "engine/animator.h"
#include "engine/random.h"
#include "items/item_resources.h"
#include "items/soda_bottle.h"
#include "levels/item_catalogue.h"
#include "play/score_manager.h"

namespace game {
namespace {

const engine::Register<SodaItem> registered{"SodaItem"};
const engine::Register<ColoredSodaItem> registeredColored{"ColoredSodaItem"};

// Positions of the bottles if the stand has four of them: blue, green, red, yellow. The template contains the
// positions of five bottles.
constexpr engine::Vec2 fourBottlePositions[] = {
    {0.573f, -0.102f}, {0.232f, -0.236f}, {-0.546f, -0.099f}, {-0.213f, -0.226f}};

}  // namespace

void SodaItem::Describe(engine::Fields& fields) {
  TwoByTwo::Describe(fields);
  fields("SodaBottles", SodaBottles);
  fields("ExplodePosition", ExplodePosition);
  fields("CurrentAnimator", CurrentAnimator);
}

void SodaItem::Configure(const ItemDescription& description) {
  if (description.TiledEditorId != TiledEditorId::Soda4) return;
  SodaBottles.back()->Host().Destroy();
  SodaBottles.pop_back();
  for (size_t i = 0; i < SodaBottles.size(); ++i) SodaBottles[i]->Host().SetPosition(fourBottlePositions[i]);
}

// --- Hits ---

bool SodaItem::HasBottle(MatchType color) const {
  return std::ranges::any_of(SodaBottles, [&](const auto& bottle) { return bottle->Color == color; });
}

void SodaItem::InformToBeExplodedByMatch(MatchType color) {
  _removedType = color;
  _isRepeatedHit = false;
}

void SodaItem::InformToBeExplodedBySpecialItem(SpecialItem* source, Direction from) {
  _removedType = MatchType::None;
  _isRepeatedHit = _sources.RecordAndCheckRepeat(source);
}

// Removes one bottle. Returns true if it was the last one, so that the caller removes the stand.
bool SodaItem::TryExplode(bool forceSameFrame) {
  const ExplodeReason reason = std::exchange(ToBeExplodedBy, ExplodeReason::None);
  // An explosion that reaches several of the stand's cells counts as one hit.
  const bool isSameExplosion = _isRepeatedHit && !forceSameFrame;
  if (isSameExplosion || AlreadyHit(forceSameFrame)) return false;
  const int picked = engine::Random::Gameplay().Range(0, GetLayerCount());
  const MatchType randomColor = SodaBottles[size_t(picked)]->Color;
  RemoveBottle(HasBottle(_removedType) ? _removedType : randomColor);
  if (SodaBottles.empty()) return true;  // the caller counts the last bottle and adds its points

  CurrentAnimator->Play("SodaItemShakeAnimation1");
  for (const engine::Link<SodaBottle>& bottle : SodaBottles) bottle->PlayShakeAnimation();
  CurrentLevel->DecreaseGoal(ItemType::Soda);
  if (IsBooster(reason)) ScoreManager::RaiseScore(GetScore());
  return false;
}

void SodaItem::RemoveBottle(MatchType color) {
  const auto taken = std::find_if(SodaBottles.rbegin(), SodaBottles.rend(),
                                  [&](const auto& bottle) { return bottle->Color == color; });
  engine::Node& bottle = (*taken)->Host();
  PlayAudio(0);
  if (Resources) Resources->PlayParticle(0, bottle.WorldPosition(), color);
  bottle.Destroy();
  SodaBottles.erase(std::next(taken).base());
}

// Removes all bottles. The blaster adds the points for one bottle, this function adds those for the others.
void SodaItem::ExplodeByBlasterItem() {
  if (SodaBottles.empty()) return;
  ScoreManager::RaiseScore((GetLayerCount() - 1) * GetScore());
  while (!SodaBottles.empty()) {
    RemoveBottle(SodaBottles.back()->Color);
    CurrentLevel->DecreaseGoal(ItemType::Soda);
  }
  StartExplode();
}

void SodaItem::PlayOnExplodeStartedAnimation() {
  if (Resources) Resources->PlayParticle(1, ExplodePosition->WorldPosition());
}

// --- Soda stands of one colour ---

void ColoredSodaItem::Configure(const ItemDescription& description) {
  const auto color = MatchType(std::max(VariantOf(ItemType::ColoredSoda, description.TiledEditorId), 0));
  for (const engine::Link<SodaBottle>& bottle : SodaBottles) bottle->Paint(color);
}

bool ColoredSodaItem::TryExplode(bool forceSameFrame) {
  const size_t before = SodaBottles.size();
  const bool isGone = SodaItem::TryExplode(forceSameFrame);
  _canGenerateScoreThisTurn = SodaBottles.size() < before;
  return isGone;
}

}  // namespace game
