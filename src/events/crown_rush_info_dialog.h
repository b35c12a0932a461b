// Dialog with the player's progress in the crown rush.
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

// Row for a stage of the crown rush. Shows the stage's crowns, and the pieces that these crowns add to a
// level.
class CrownRushInfoDialogStage : public engine::Component {
 public:
  void Describe(engine::Fields& fields) override;

  // Turns the stage's highlight on or off. `fade`: whether the highlight changes gradually.
  void Select(bool selected, bool fade);
  // Bounces the crowns after the player has won the last of them.
  void PlayUnlock();

  engine::Link<engine::Node> Crown;
  engine::Picture ArrowNormal, ArrowSelected;
  std::vector<engine::Link<engine::Sprite>> Arrows, Glows, Highlights;
};

// Shows the player's stage in the crown rush, marked by a crown on a bar. If the player has just reached a
// new stage, the crown climbs to it.
class CrownRushInfoDialog : public OnCloseCallbackDialog {
 public:
  void Describe(engine::Fields& fields) override;
  void DialogCreated() override;
  void PlayedIn() override;

  std::vector<engine::Link<CrownRushInfoDialogStage>> Stages;  // by number of crowns, starting with one
  engine::Link<engine::Node> Handle;
  engine::Link<engine::Sprite> BarBottom, BarUp;  // filled part up to the handle, and above the last stage
  engine::Curve AnimationCurve;
  std::vector<engine::Link<engine::Effect>> UnlockParticles, CrownParticles;
  engine::Link<game::Countdown> Countdown;

 private:
  void SetStage(int current, int next);
  void SelectStage(int stage, bool fade);
  void UpdateBar();
  void AnimateHandle();
  void PlayStageEffects(const std::vector<engine::Link<engine::Effect>>& effects) const;

  int _currentStage = 0, _nextStage = 0;
};

}  // namespace game
