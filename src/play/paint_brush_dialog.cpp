#include "play/paint_brush_dialog.h"

#include "engine/fields.h"

namespace game {
namespace {
const engine::Register<PaintBrushDialog> registered{"PaintBrushDialog"};
}

void PaintBrushDialog::Describe(engine::Fields& fields) {
  SimpleDialog::Describe(fields);
  fields.Action("SelectYellow", [this] { SelectColor(MatchType::Yellow); });
  fields.Action("SelectRed", [this] { SelectColor(MatchType::Red); });
  fields.Action("SelectBlue", [this] { SelectColor(MatchType::Blue); });
  fields.Action("SelectGreen", [this] { SelectColor(MatchType::Green); });
  fields.Action("SelectPurple", [this] { SelectColor(MatchType::Purple); });
  fields.Action("SelectOrange", [this] { SelectColor(MatchType::Orange); });
}

void PaintBrushDialog::SelectColor(MatchType color) {
  _selected = color;
  Close();
}

}  // namespace game
