// How far the player has come in the crown rush.
#pragma once

#include <vector>

#include "engine/ease.h"
#include "engine/node.h"
#include "engine/picture.h"
#include "ui/on_close_callback_dialog.h"

namespace engine {
class Effect;
class Sprite;
}  // namespace engine

namespace game {

class Countdown;

// So many crowns, and what they bring.
class CrownRushInfoDialogStage : public engine::Component {
 public:
  void Describe(engine::Fields& fields) override;

  // Whether the player is here now.
  void Select(bool selected, bool fade);
  // The crowns leap: they were just won.
  void PlayUnlock();

  engine::Link<engine::Node> Crown;
  engine::Picture ArrowNormal, ArrowSelected;
  std::vector<engine::Link<engine::Sprite>> Arrows, Glows, Highlights;
};

// A crown on a bar stands beside the stage that is reached. When a stage is new, it climbs there.
class CrownRushInfoDialog : public OnCloseCallbackDialog {
 public:
  void Describe(engine::Fields& fields) override;
  void DialogCreated() override;
  void PlayedIn() override;

  std::vector<engine::Link<CrownRushInfoDialogStage>> Stages;  // that of one crown first
  engine::Link<engine::Node> Handle;
  engine::Link<engine::Sprite> BarBottom, BarUp;
  engine::Curve AnimationCurve;
  std::vector<engine::Link<engine::Effect>> UnlockParticles, CrownParticles;
  engine::Link<game::Countdown> Countdown;

 private:
  void SetStage(int current, int next);
  void Mark(int stage, bool fade);
  void FitBar();
  void Climb();
  void PlayAtStage(const std::vector<engine::Link<engine::Effect>>& effects) const;

  int _currentStage = 0, _nextStage = 0;
};

}  // namespace game
