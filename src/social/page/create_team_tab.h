// The form for a new team.
#pragma once

#include <string>
#include <vector>

#include "map/tab_page.h"

namespace engine {
class Label;
class Sprite;
}  // namespace engine

namespace game {

class CreateTeamLevelSlider;
class CreateTeamTypeSlider;
class DescriptionInput;
class EventBasedSpriteButton;
class NameInput;

class CreateTeamTab : public TabPage {
 public:
  void Describe(engine::Fields& fields) override;
  void Activate() override;
  void ResetView() override { ClearContent(); }

  void ClearContent();
  void BrowseBadge();
  void CreateTeam();
  // Called when the player taps the grey button, which is shown while the name is too short or the team is
  // being created.
  void CreateTeamDisabled();

  // Disable the form while a request is in progress, and enable it again afterwards.
  void LockFields() { EnableFields(false); }
  void UnLockFields() { EnableFields(true); }

  engine::Link<engine::Sprite> BadgeIcon;
  engine::Link<NameInput> TeamNameInput;
  engine::Link<game::DescriptionInput> DescriptionInput;
  engine::Link<CreateTeamLevelSlider> LevelSlider;
  engine::Link<CreateTeamTypeSlider> TypeSlider;
  std::vector<engine::Link<EventBasedSpriteButton>> Buttons;  // all other buttons of the form
  engine::Link<engine::Label> CoinsText, CoinsTextPasive;     // the price, on the active and the grey button

 private:
  bool UpdatePrice();
  void EnableFields(bool enabled);
};

}  // namespace game
