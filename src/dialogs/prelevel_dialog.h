// The dialog before a level or a stage of the league. Shows the number of the level, special items to choose,
// and the button that starts the level.
#pragma once

#include <functional>
#include <string>

#include "board/attempt.h"
#include "dialogs/booster_select_dialog.h"
#include "engine/per_run.h"

namespace engine {
class Label;
class Template;
}  // namespace engine

namespace game {

class CrownDisplay;

class PrelevelDialog : public BoosterSelectDialog {
 public:
  // The level for which the dialog was last opened; -1 if it was closed without starting the level.
  static inline engine::PerRun<int> ChosenLevel{-1};

  void Describe(engine::Fields& fields) override;
  void DialogCreated() override;
  void PlayedIn() override;
  void OnDialogClosed() override;
  bool CanBlockFocusAnimations() const override { return true; }

  // Fills in the dialog. Call this right after showing it. `onComplete` is called if the dialog is closed
  // without starting the level.
  void SetContent(Attempt attempt, std::function<void()> onComplete = {});
  // Starts the level. If the player has no lives left, offers more lives instead.
  void OnPlayClick();
  // Called when the tutorial is over.
  void EnableButtons() { EnableColliders(); }

  engine::Link<engine::Label> TitleLabel;
  engine::Link<game::CrownDisplay> CrownDisplay;
  // Template of the tutorial that explains the special items. May be null.
  const engine::Template* Tutorial = nullptr;

 private:
  bool ShouldDisplayTutorial() const;

  Attempt _attempt;
  bool _shouldDisplayTutorial = false;
  bool _started = false;
  std::function<void()> _onComplete;
};

}  // namespace game
