// Settings that decide who can join a team: the required level, and whether the leader has to accept new
// members.
#pragma once

#include "engine/component.h"
#include "engine/object.h"

namespace engine {
class Label;
}

namespace game {

// Slider for the required level, in steps of 50 up to the player's own level.
class CreateTeamLevelSlider : public engine::Component {
 public:
  void Describe(engine::Fields& fields) override;
  void OnStart() override { Force(_level); }

  int Level() const { return _level; }
  void Force(int level);
  void IncreaseLevelUp();
  void DecreaseLevelUp();

  engine::Link<engine::Label> LevelText;

 private:
  int _level = 0;
};

class CreateTeamTypeSlider : public engine::Component {
 public:
  void Describe(engine::Fields& fields) override;
  void OnStart() override { Force(_isClosed); }

  bool IsClosed() const { return _isClosed; }
  void Force(bool isClosed);
  void Switch() { Force(!_isClosed); }

  engine::Link<engine::Label> TypeText;

 private:
  bool _isClosed = false;
};

}  // namespace game
