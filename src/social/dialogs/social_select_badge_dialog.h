// Shows all badges, so that the player can choose one for their new team.
#pragma once

#include <functional>
#include <span>
#include <string>
#include <vector>

#include "engine/picture.h"
#include "ui/event_based_sprite_button.h"
#include "ui/simple_dialog.h"
#include "ui/vertical_scroll_controller.h"

namespace engine {
class Sprite;
}

namespace game {

class SocialSelectBadgeDialog : public SimpleDialog {
 public:
  void Describe(engine::Fields& fields) override;
  void DialogCreated() override;

  // Called with the name of the badge that the player has chosen.
  std::function<void(const std::string& name)> OnBadgeSelected;
  void BadgeSelected(const std::string& name);

  engine::Link<VerticalScrollController> ScrollContoller;
  const engine::Template* RowPrefab = nullptr;
};

// Button for a badge. The name of its picture is the name of the badge.
class BadgeButton : public EventBasedSpriteButton {
 public:
  void Describe(engine::Fields& fields) override;
  void OnCreated() override;
  void Clicked();

  engine::Link<engine::Sprite> BadgeSpriteRenderer;
};

class SelectBadgeRow : public engine::Component {
 public:
  void Describe(engine::Fields& fields) override;
  // Shows as many badges as there are buttons, and hides the buttons that aren't needed.
  void Show(std::span<const engine::Picture> badges);

  std::vector<engine::Link<BadgeButton>> BadgeButtons;
};

}  // namespace game
