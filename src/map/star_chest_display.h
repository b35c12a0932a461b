// The chest on the map that fills with the stars of won levels.
#pragma once

#include "map/map_chest_display.h"

namespace engine {
class Label;
}

namespace game {

class StarChestDisplay : public MapChestDisplay {
 public:
  void Describe(engine::Fields& fields) override;
  void OnStart() override;
  void UpdateDisplay() override;
  void OnClick() override;

  // Called before new stars fly to the chest: excludes them from the displayed count until they land.
  // `starCollectCount`: number of new stars that fit into the chest.
  void DecreaseStarCount(int starCollectCount);
  // Called when a flying star has landed in the chest. `shouldUpdateState`: true for the last star, which may
  // open the chest.
  void IncreaseStarCount(bool shouldUpdateState);

  engine::Link<engine::Label> CollectedStarCount;
  engine::Link<engine::Sprite> StarBar;  // the fill of the bar, which grows from the left end
  engine::Link<engine::Sprite> FlashSprite;
  engine::Link<engine::Effect> StarHitParticle;
  float StarBarWidth = 2.34f;  // width of the full bar

 private:
  void ShowStars(int count);
  void PlayHitEffect();

  int _starCount = 0;    // stars in the chest, including those that are still flying
  int _flyingStars = 0;  // stars that still have to fly into the chest
};

}  // namespace game
