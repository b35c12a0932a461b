// Lets the player choose the colour of the paint brush.
#pragma once

#include "levels/match_type.h"
#include "ui/simple_dialog.h"

namespace game {

class PaintBrushDialog : public SimpleDialog {
 public:
  void Describe(engine::Fields& fields) override;
  void OnDialogClosed() override { _closeHappened = true; }

  void SelectColor(MatchType color);
  // Returns the chosen colour. It is None until the player has chosen one, and stays None if they close the
  // dialog without choosing.
  MatchType GetSelectedMatchType() const { return _selected; }
  bool IsCloseHappened() const { return _closeHappened; }

 private:
  MatchType _selected = MatchType::None;
  bool _closeHappened = false;
};

}  // namespace game
