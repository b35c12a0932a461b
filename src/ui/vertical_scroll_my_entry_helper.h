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
  // Creates the copy of the player's row. `edge`: node at the lower edge of the list, where the copy is
  // pinned; `mask`: background that is drawn behind the copy and shown together with it.
  VerticalScrollMyEntryHelper(PooledVerticalScrollController<T, E>& list, const engine::Template& row,
                              int index, engine::Node& edge, engine::Node& mask)
      : _list(list), _edge(edge), _mask(mask), _index(index) {
    engine::Node& copy = row.Instantiate(&list.GetParent());
    copy.SetScale(list.Scale);
    copy.Get<E>()->SetContent(list.GetData(index));
    SortingTools::IncreaseSortingLayer(copy, engine::Layer::Dialogs, Order - copy.Order);
    _myEntry = copy;
  }

  // Shows the copy of the player's row while the row itself is below the lower edge of the list. Called by
  // the list's OnScrollChanged.
  void Check(float position) {
    const float pinnedY = _list->GetParent().ToLocal(_edge->WorldPosition()).y + EdgeDistance;
    _myEntry->SetPosition({0, pinnedY, 0});
    const bool isBelow = _list->RowY(_index) + position < pinnedY;
    _myEntry->SetActive(isBelow);
    _mask->SetActive(isBelow);
  }

 private:
  static constexpr float EdgeDistance = 1.24f;
  static constexpr int Order = 120;

  engine::Ref<PooledVerticalScrollController<T, E>> _list;
  engine::Ref<engine::Node> _edge, _mask, _myEntry;
  int _index;
};

}  // namespace game
