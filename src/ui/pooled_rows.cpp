#include "ui/pooled_rows.h"

#include <algorithm>

#include "engine/loop.h"
#include "engine/tween.h"
#include "shell/object_pool.h"
#include "shell/sorting_tools.h"

namespace game {
namespace {

// Changes the drawing order of a row from the pool, so that the row is in front of the content node.
void DrawRowInFront(const engine::Node& content, engine::Node& row) {
  const int order = content.Order + 1;
  if (row.Layer != content.Layer || row.Order != order)
    SortingTools::IncreaseSortingLayer(row, content.Layer, order - row.Order);
}

}  // namespace

engine::Node& SpawnRow(const engine::Template& rowTemplate, engine::Node& content, float y, float scale) {
  engine::Node& row = ObjectPool::Current().Spawn(rowTemplate, {0, y, 0}, &content);
  row.SetScale(scale);
  DrawRowInFront(content, row);
  return row;
}

PooledRows::PooledRows(VerticalScrollController& list, float scale) : Scale(scale), _list(list) {
  list.OnScroll = [self = engine::Ref<PooledRows>(this)] {
    if (self) self->OnScrolled();
  };
}

void PooledRows::ClearAll() {
  for (const auto& [index, row] : std::exchange(_rows, {}))
    if (row) ObjectPool::Current().Recycle(*row);
}

void PooledRows::Rebuild() {
  if (_rows.empty()) _filledInFrame = engine::Loop::CurrentFrame();
  ClearAll();
  _currentIndex = std::clamp(FirstVisibleIndex(), 0, std::max(0, Count() - 1));
  UpdateIndex();
}

// Lets all rows grow to their size. Each takes a little longer than the one above it.
void PooledRows::GrowRows() {
  float seconds = 0.15f;
  for (const auto& [index, row] : _rows) {
    engine::KillTweens(*row);
    row->SetScale(0.7f * Scale);
    engine::ScaleTo(*row, Scale, seconds).SetEase(engine::Ease::OutSine);
    seconds += 0.04f;
  }
}

void PooledRows::RebindRows() {
  for (const auto& [index, row] : _rows) BindRow(*row, index);
}

void PooledRows::OnScrolled() {
  if (OnScrollChanged) OnScrollChanged(_list->Content->Position().y);
  const int index = std::max(0, FirstVisibleIndex());
  if (index == _currentIndex) return;
  _currentIndex = index;
  UpdateIndex();
  if (OnFirstIndexChange) OnFirstIndexChange(index);
}

// Called when the first row in view has changed: returns rows out of view to their pools, and shows the rows
// that have come into view.
void PooledRows::UpdateIndex() {
  const int end = std::min(_currentIndex + _visibleCount, Count());
  std::erase_if(_rows, [&](const auto& entry) {
    const bool isOutOfView = entry.first < _currentIndex || entry.first >= end;
    if (isOutOfView && entry.second) ObjectPool::Current().Recycle(*entry.second);
    return isOutOfView;
  });
  for (int index = _currentIndex; index < end; ++index) {
    engine::Ref<engine::Node>& row = _rows[index];
    if (row) continue;
    row = SpawnRow(RowTemplate(index), *_list->Content, -RowCenterOffset(index), Scale);
    BindRow(*row, index);
  }
  // Includes rows that come into view because the list scrolls to the player's own row in the same frame.
  if (_filledInFrame == engine::Loop::CurrentFrame()) GrowRows();
}

}  // namespace game
