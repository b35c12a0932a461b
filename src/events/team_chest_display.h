// The team chest beside the map, and the step of the map that tells of it.
#pragma once

#include <cstdint>

#include "engine/picture.h"
#include "engine/tween.h"
#include "events/event_animation.h"
#include "events/event_display.h"

namespace engine {
class Sprite;
}

namespace game {

// Counts down while the team collects; open and moving when the chest is full. It stays for a while after the
// event.
class TeamChestDisplay : public EventDisplay {
 public:
  void Describe(engine::Fields& fields) override;
  void Prepare() override;
  void OnClick() override;
  bool CanBeSwapped() const override;

  engine::Link<engine::Node> TimeLeft, OpenText;
  engine::Link<engine::Node> CollectContainer, ChestAnimation;  // the chest closed, and open
  engine::Link<engine::Sprite> Plate;
  engine::Picture ChestBackgroundOnCounting, ChestBackgroundOnOpen;

 protected:
  void OnFinished() override;

 private:
  void ShowOpen(bool open);
  void AskForChest(int64_t eventId);

  engine::Tween _end;
  bool _isAsking = false;
};

// A new chest, or one that the team has filled.
class TeamChestAnimation : public EventAnimation {
 public:
  void Process(bool status, bool shouldWaitForNextProcess, Completion onComplete) override;
  bool WillProcess() const override;
};

}  // namespace game
