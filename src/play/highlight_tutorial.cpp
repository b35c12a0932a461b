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
  // If the pieces in these cells are drawn above the dark overlay, they are visible without holes in it.
  const bool needsHoles = _content.Items != _content.Cells;
  if (needsHoles) manager.ShowHighlightCells();
  manager.BringItemsToFront(CellsAt(*LevelBuilder::ActiveLevel()->CurrentGrid, _content.Items));
  TurnOthersGrey();
  manager.BackgroundFadeIn();
  manager.EnableBackgroundButton();
  manager.ShowDialog(engine::Format("Tutorial_{0:0000}", _content.Level), _content.DialogPosition, true);
}

void HighlightTutorial::TurnOthersGrey() {
  constexpr float grey = 100 / 255.0f;
  if (_content.Target == ItemType::None) return;
  for (const Cell* cell : HighlightCells) {
    auto* item = cell->HasItem() ? dynamic_cast<SpriteBasedItem*>(cell->CurrentItem()) : nullptr;
    if (!item || item->GetItemType() == _content.Target) continue;
    _greySprites.push_back(item->CurrentSpriteRenderer);
    engine::ColorTo(*item->CurrentSpriteRenderer, {grey, grey, grey, 1}, 0.3f);
  }
}

void HighlightTutorial::CleanUp() {
  for (const engine::Link<engine::Sprite>& sprite : _greySprites) {
    if (!sprite) continue;
    engine::KillTweens(*sprite);  // the sprite may still be turning grey
    sprite->Color = engine::White;
  }
}

void Tutorial6::Show() {
  HighlightTutorial::Show();
  Manager().ShowArrow(*Manager().ButtonPanel, {-1.51f, 0, 0}, 0, 0.8f);
}

}  // namespace game
