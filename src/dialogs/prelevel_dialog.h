// Before a level: its number, special items to take along, and the button that starts it.
#pragma once

#include <functional>
#include <string>

#include "dialogs/booster_select_dialog.h"

namespace engine {
class Label;
class Template;
}  // namespace engine

namespace game {

class CrownDisplay;

class PrelevelDialog : public BoosterSelectDialog {
 public:
  // The level that it was opened for last; -1 when it was closed without playing.
  static inline engine::PerRun<int> ChosenLevel{-1};

  void Describe(engine::Fields& fields) override;
  void DialogCreated() override;
  void PlayedIn() override;
  void OnDialogClosed() override;

  // Called by the opener right after the dialog is shown. The action runs when it is closed without playing.
  virtual void SetContent(int levelNo, std::function<void()> onComplete = {});
  // Starts the level; without a life, the player is offered some.
  void OnPlayClick();
  // The tutorial is over.
  void EnableButtons() { EnableColliders(); }

  engine::Link<engine::Label> TitleLabel;
  engine::Link<game::CrownDisplay> CrownDisplay;
  // Explains the special items once; none: not at all.
  const engine::Template* Tutorial = nullptr;

 private:
  bool ShouldDisplayTutorial() const;
  void OfferLives() const;

  int _levelNo = 0;
  bool _shouldDisplayTutorial = false;
  bool _started = false;
  std::function<void()> _onComplete;
};

}  // namespace game
