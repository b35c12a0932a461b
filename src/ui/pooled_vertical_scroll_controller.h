// A long list whose rows all have the same height.
#pragma once

#include <utility>
#include <vector>

#include "shell/object_pool.h"
#include "ui/pooled_rows.h"

namespace game {

// Shows a row for each element of the data. T: data of a row; E: component of the row, which shows the data
// with SetContent(const T&).
template <class T, class E>
class PooledVerticalScrollController : public PooledRows {
 public:
  PooledVerticalScrollController(VerticalScrollController& list, const engine::Template& row, int poolSize,
                                 float scale)
      : PooledRows(list, scale), _reference(row) {
    ObjectPool::Current().CreatePool(row, poolSize);
  }

  // `visibleCount`: number of rows that have a node at the same time, enough to fill the tallest screens.
  // `itemHeight`: distance between rows. `positionOffsetY`: distance from the start of the content to the
  // middle of the first row. `scrollOffsetY`: how far a row scrolls out of view before it is removed.
  void SetScrollParameters(int visibleCount, float itemHeight, float positionOffsetY, float scrollOffsetY) {
    _visibleCount = visibleCount;
    _itemHeight = itemHeight;
    _positionOffsetY = positionOffsetY;
    _scrollOffsetY = scrollOffsetY;
  }

  void UpdateDataProvider(std::vector<T> data) {
    _dataProvider = std::move(data);
    Rebuild();
  }
  // Updates the rows in and near the visible area from the current data.
  void UpdateAllEntries() { RebindRows(); }
  const T& GetData(int index) const { return _dataProvider[size_t(index)]; }

  // Returns the y position of a row within the content.
  float RowY(int index) const { return -RowCenterOffset(index); }
  engine::Node& GetParent() const { return _list->Host(); }
  // Destroys the unused rows in the pool.
  void DestroyPool() { ObjectPool::Current().DestroyPooled(_reference); }

 protected:
  int Count() const override { return int(_dataProvider.size()); }
  int FirstVisibleIndex() const override { return _list->GetScrollTopIndex(_itemHeight, _scrollOffsetY); }
  const engine::Template& RowTemplate(int index) const override { return _reference; }
  float RowCenterOffset(int index) const override { return _itemHeight * float(index) + _positionOffsetY; }
  void BindRow(engine::Node& row, int index) override { row.Get<E>()->SetContent(GetData(index)); }

 private:
  const engine::Template& _reference;
  std::vector<T> _dataProvider;
  float _itemHeight = 2, _positionOffsetY = 0, _scrollOffsetY = 3;
};

}  // namespace game
