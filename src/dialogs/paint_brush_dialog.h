// Asks for the colour of the paint brush.
#pragma once

#include "levels/match_type.h"
#include "ui/simple_dialog.h"

namespace game {

class PaintBrushDialog : public SimpleDialog {
 public:
  void Describe(engine::Fields& fields) override;
  void OnDialogClosed() override { _closeHappened = true; }

  void SelectColor(MatchType color);
  // Returns None until the player has chosen a colour, and if they have closed the dialog without choosing
  // one.
  MatchType GetSelectedMatchType() const { return _selected; }
  bool IsCloseHappened() const { return _closeHappened; }

 private:
  MatchType _selected = MatchType::None;
  bool _closeHappened = false;
};

}  // namespace game
