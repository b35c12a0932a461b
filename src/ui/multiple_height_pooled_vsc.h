// A long list whose rows can have different templates and heights.
#pragma once

#include <algorithm>
#include <utility>
#include <vector>

#include "shell/object_pool.h"
#include "ui/pooled_rows.h"

namespace game {

// Base class for the data of a row. Type: index of the row's template.
struct VariableHeightEntry {
  int Type = 0;
  float Height = 1;
};

// Shows a row for each element of the data, without gaps between the rows. T: data of a row, derived from
// VariableHeightEntry; E: component of the row, which shows the data with SetContent(const T&).
template <class T, class E>
class MultipleHeightPooledVSC : public PooledRows {
 public:
  MultipleHeightPooledVSC(VerticalScrollController& list, std::vector<const engine::Template*> rows,
                          const std::vector<int>& poolSizes, float scale)
      : PooledRows(list, scale), _references(std::move(rows)) {
    for (size_t i = 0; i < std::min(_references.size(), poolSizes.size()); ++i)
      if (_references[i]) ObjectPool::Current().CreatePool(*_references[i], poolSizes[i]);
  }

  // `visibleCount`: number of rows that have a node at the same time, enough to fill the tallest screens.
  // `indexChangeOffset`: how far a row scrolls out of view before it is removed.
  void SetScrollParameters(int visibleCount, float indexChangeOffset) {
    _visibleCount = visibleCount;
    _indexChangeOffset = indexChangeOffset;
  }

  void UpdateDataProvider(std::vector<T> data) {
    _dataProvider = std::move(data);
    _rowEnds.clear();
    float end = 0;
    for (const T& row : _dataProvider) {
      end += row.Height;
      _rowEnds.push_back(end);
    }
    Rebuild();
  }
  // Destroys the unused rows in the pools.
  void DestroyPool() {
    for (const engine::Template* row : _references)
      if (row) ObjectPool::Current().DestroyPooled(*row);
  }

 protected:
  int Count() const override { return int(_dataProvider.size()); }
  // Returns the index of the first row in view, or of the last row if the list is scrolled beyond its end.
  int FirstVisibleIndex() const override {
    const auto row =
        std::upper_bound(_rowEnds.begin(), _rowEnds.end(), _list->GetScrollPosition(_indexChangeOffset));
    return std::min(int(row - _rowEnds.begin()), Count() - 1);
  }
  const engine::Template& RowTemplate(int index) const override {
    return *_references[size_t(_dataProvider[size_t(index)].Type)];
  }
  float RowCenterOffset(int index) const override {
    return _rowEnds[size_t(index)] - _dataProvider[size_t(index)].Height / 2;
  }
  void BindRow(engine::Node& row, int index) override {
    row.Get<E>()->SetContent(_dataProvider[size_t(index)]);
  }

 private:
  std::vector<const engine::Template*> _references;
  std::vector<T> _dataProvider;
  std::vector<float> _rowEnds;  // lower end of each row, measured from the start of the content
  float _indexChangeOffset = 0;
};

}  // namespace game
