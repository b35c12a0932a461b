// The chest that the stars of won levels fill.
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

  // Takes back so many stars, which are about to fly in.
  void DecreaseStarCount(int starCollectCount);
  // One of them has landed. The last one may open the chest.
  void IncreaseStarCount(bool shouldUpdateState);

  engine::Link<engine::Label> CollectedStarCount;
  engine::Link<engine::Sprite> StarBar;  // the fill of the bar, which grows from the left end
  engine::Link<engine::Sprite> FlashSprite;
  engine::Link<engine::Effect> StarHitParticle;
  float StarBarWidth = 2.34f;  // when it is full

 private:
  void ShowStars(int count);

  int _currentStarCount = 0;
  int _tempCount = 0;  // stars that still have to fly in
};

}  // namespace game
