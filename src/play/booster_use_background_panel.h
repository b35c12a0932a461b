// Dims the screen around the board while a booster is selected, and explains the booster.
#pragma once

#include <vector>

#include "engine/component.h"
#include "engine/tween.h"

namespace engine {
class Label;
class Sprite;
}  // namespace engine

namespace game {

enum class InventoryItemType : int;
class CameraSizer;

class BoosterUseBackgroundPanel : public engine::Component {
 public:
  void Describe(engine::Fields& fields) override;
  void OnStart() override;

  void Show(InventoryItemType itemType);
  void Hide();

  // Dark overlays of the panel above the board, the board's background, and the panel below the board.
  engine::Link<engine::Sprite> TopPanel, CenterPanel, BottomPanel;
  std::vector<engine::Link<engine::Sprite>> Edges;  // dark edges of the screen, above and below the panels
  engine::Link<engine::Node> InfoPanel;
  engine::Link<engine::Sprite> BoosterImage;
  engine::Link<engine::Label> BoosterName, BoosterDescription;
  engine::Link<CameraSizer> CurrentCameraSizer;

 private:
  void MoveIn();
  void Fade(float alpha);
  void SetAlpha(float alpha);

  bool _isVisible = false;
  float _alpha = 0;
  engine::Tween _alphaTween, _infoTween;
};

}  // namespace game
