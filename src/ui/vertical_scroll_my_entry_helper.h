// Keeps the player's own row visible.
#pragma once

#include "engine/node.h"
#include "shell/sorting_tools.h"
#include "ui/pooled_vertical_scroll_controller.h"

namespace game {

// Pins a copy of the player's row to the lower edge of the list while the row itself is below that edge.
template <class T, class E>
class VerticalScrollMyEntryHelper {
 public:
  // Creates the copy of the player's row. `ownIndex`: index of this row in the list; `lowerEdge`: node at the
  // lower edge of the list, where the copy is pinned; `background`: drawn behind the copy and shown together
  // with it.
  VerticalScrollMyEntryHelper(PooledVerticalScrollController<T, E>& list, const engine::Template& rowTemplate,
                              int ownIndex, engine::Node& lowerEdge, engine::Node& background)
      : _list(list), _lowerEdge(lowerEdge), _background(background), _ownIndex(ownIndex) {
    engine::Node& copy = rowTemplate.Instantiate(&list.GetParent());
    copy.SetScale(list.Scale);
    copy.Get<E>()->SetContent(list.GetData(ownIndex));
    SortingTools::IncreaseSortingLayer(copy, engine::Layer::Dialogs, Order - copy.Order);
    _pinnedCopy = copy;
  }

  // Shows the copy of the player's row while the row itself is below the lower edge of the list. Called by
  // the list's OnScrollChanged.
  void Check(float contentY) {
    const float pinnedY = _list->GetParent().ToLocal(_lowerEdge->WorldPosition()).y + EdgeDistance;
    _pinnedCopy->SetPosition({0, pinnedY, 0});
    const bool isRowBelowEdge = contentY + _list->RowY(_ownIndex) < pinnedY;
    _pinnedCopy->SetActive(isRowBelowEdge);
    _background->SetActive(isRowBelowEdge);
  }

 private:
  static constexpr float EdgeDistance = 1.24f;  // from the edge to the middle of the copy
  static constexpr int Order = 120;             // draws the copy in front of all other rows

  engine::Ref<PooledVerticalScrollController<T, E>> _list;
  engine::Ref<engine::Node> _lowerEdge, _background, _pinnedCopy;
  int _ownIndex;
};

}  // namespace game
