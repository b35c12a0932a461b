#include "play/highlight_tutorial.h"

#include "board/cell.h"
#include "board/level.h"
#include "board/level_builder.h"
#include "engine/format.h"
#include "engine/sprite.h"
#include "engine/visual_tweens.h"
#include "items/sprite_based_item.h"
#include "play/tutorial_manager.h"

namespace game {

void HighlightTutorial::Process(Cell* clickedCell) {
  if (CurrentStep == 1)
    Show();
  else
    RemoveTutorial();
}

void HighlightTutorial::Show() {
  TutorialManager& manager = Manager();
  CreateCells(_content.Cells);
  if (_content.Items.empty())
    manager.ShowHighlightCells();
  else
    manager.LiftItems(CellsAt(*LevelBuilder::ActiveLevel()->CurrentGrid, _content.Items));
  TintOthers(100 / 255.0f, 0.3f);
  manager.BackgroundFadeIn();
  manager.EnableBackgroundButton();
  manager.ShowDialog(engine::Format("Tutorial_{0:0000}", _content.Level), _content.DialogPosition, true);
}

void HighlightTutorial::PutBack() { TintOthers(1, 0); }

void HighlightTutorial::TintOthers(float brightness, float seconds) {
  if (_content.Target == ItemType::None) return;
  for (const Cell* cell : HighlightCells) {
    auto* item = cell->HasItem() ? dynamic_cast<SpriteBasedItem*>(cell->CurrentItem()) : nullptr;
    if (!item || item->GetItemType() == _content.Target) continue;
    const engine::Color color{brightness, brightness, brightness, 1};
    if (seconds > 0)
      engine::ColorTo(*item->CurrentSpriteRenderer, color, seconds);
    else
      item->CurrentSpriteRenderer->Color = color;
  }
}

void Tutorial6::Show() {
  HighlightTutorial::Show();
  Manager().ShowArrow(*Manager().ButtonPanel, {-1.51f, 0, 0}, 0, 0.8f);
}

}  // namespace game
