// Map icon of the team chest, and the step of the map's opening sequence that shows news about the chest.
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

// Shows the time left while the team collects stars, and an open chest when the chest is full. Stays visible
// for a while after the event.
class TeamChestDisplay : public EventDisplay {
 public:
  void Describe(engine::Fields& fields) override;
  void Prepare() override;
  void OnClick() override;
  bool CanBeSwapped() const override;

  engine::Link<engine::Node> TimeLeft, OpenText;
  engine::Link<engine::Node> CollectContainer, ChestAnimation;  // closed chest, open chest
  engine::Link<engine::Sprite> Plate;
  engine::Picture ChestBackgroundOnCounting, ChestBackgroundOnOpen;

 protected:
  void OnFinished() override;

 private:
  void ShowFull(bool isFull);
  void RequestChest(int64_t eventId);

  engine::Tween _hideDelay;
  bool _isRequestPending = false;
};

// Introduces a new chest, or invites players without a team to join one.
class TeamChestAnimation : public EventAnimation {
 public:
  void Process(bool wasSomethingShown, bool willMoreBeShown, Completion onComplete) override;
  bool WillProcess() const override;
};

}  // namespace game
