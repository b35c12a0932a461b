// The end of a won level: what it brought is stored and shown.
#pragma once

#include <array>
#include <vector>

#include "analytics/json_level_end_data.h"
#include "dialogs/simple_dialog.h"
#include "engine/routine.h"

namespace engine {
class Effect;
class Label;
class Sprite;
}  // namespace engine

namespace game {

class Goal;
class Level;
struct LevelEntity;

// Stays on the screen until the next scene is there.
class WinDialog : public SimpleDialog {
 public:
  void Describe(engine::Fields& fields) override;
  void DialogCreated() override;

  // Stores the result and shows it. Called by the opener right after the dialog is shown.
  void Win(Level& level);
  // Leads to the map, or from the very first level into the second one.
  void ContinueButton();
  void Close() override;
  bool CanCloseOnBlackPanelTouch() const override { return false; }
  bool ShouldBeClosedOnSceneChange() const override { return false; }

  engine::Link<engine::Label> TitleLabel, Score;
  // A place for each goal, from left to right, and its picture.
  std::vector<engine::Link<engine::Node>> Goals;
  std::vector<engine::Link<engine::Sprite>> GoalIcons;
  // The stars, and what sparks when they land.
  std::vector<engine::Link<engine::Node>> Stars;
  std::vector<engine::Link<engine::Effect>> StarParticles;

 private:
  void PrepareGoals(const std::vector<Goal>& goals);
  void Record(const Level& level, int score, int stars);
  void StoreStars(const LevelEntity& before, int highest, int score, int stars);
  void FillStarChest(int stars);
  void ShowStars(int count);
  engine::Tween LandStar(int index);
  void StartShines();
  engine::Routine WaitForReward();

  int _levelNo = 0;
  JsonLevelEndData _levelEndData;
  engine::Tween _winSequence;
  bool _continued = false, _closed = false;
};

}  // namespace game
