// Keeps the player's own row in sight.
#pragma once

#include "engine/node.h"
#include "shell/pooled_vertical_scroll_controller.h"
#include "shell/sorting_tools.h"

namespace game {

// Pins a copy of one row to an edge of the list as long as the real one lies further down.
template <class T, class E>
class VerticalScrollMyEntryHelper {
 public:
  // `height` is the edge's place in the world; `offset` tells how far before its own place the real row
  // counts as seen. `mask` is shown together with the copy.
  VerticalScrollMyEntryHelper(PooledVerticalScrollController<T, E>& list, engine::Node& mask,
                              const engine::Template& row, float height, float offset, int index)
      : _list(list), _mask(mask), _template(row), _height(height), _offset(offset), _index(index) {}

  // Makes the copy, hidden at first.
  void CreateMyEntry() {
    engine::Node& parent = _list->GetParent();
    engine::Node& row = _template.Copy(&parent);
    row.SetWorldPosition({parent.WorldPosition().x, _height, parent.WorldPosition().z});
    row.SetPosition(row.Position() + engine::Vec3(0, 1.24f, 0));
    row.SetScale(_list->Scale);
    row.template Get<E>()->SetContent(_list->GetData(_index));
    SortingTools::IncreaseSortingLayer(row, engine::Layer::Dialogs, 120 - row.Order);
    _myEntry = row;
    _shown = true;
    ActivateMyEntry(false);
    UpdateTargetPosition(_list->EntryLocalPosition(_index) - _offset);
  }
  void ActivateMyEntry(bool show) {
    if (_shown == show) return;
    _shown = show;
    _myEntry->SetActive(show);
    _mask->SetActive(show);
  }
  void UpdatePosition(engine::Vec3 localPosition) { _myEntry->SetPosition(localPosition); }
  void UpdateTargetPosition(float target) { _target = target; }
  // For the list's OnScrollChanged.
  void Check(float position) { ActivateMyEntry(position < _target); }

 private:
  engine::Ref<PooledVerticalScrollController<T, E>> _list;
  engine::Ref<engine::Node> _mask, _myEntry;
  const engine::Template& _template;
  float _height, _offset;
  int _index;
  float _target = 0;
  bool _shown = false;
};

}  // namespace game
