// Asks for the colour in which the paint brush paints.
#pragma once

#include "levels/match_type.h"
#include "ui/simple_dialog.h"

namespace game {

class PaintBrushDialog : public SimpleDialog {
 public:
  void Describe(engine::Fields& fields) override;
  void OnDialogClosed() override { _closeHappened = true; }

  void SelectColor(MatchType color);
  // None when it was closed without a choice, and before.
  MatchType GetSelectedMatchType() const { return _selected; }
  bool IsCloseHappened() const { return _closeHappened; }

 private:
  MatchType _selected = MatchType::None;
  bool _closeHappened = false;
};

}  // namespace game
