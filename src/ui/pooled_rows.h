// Long lists in which only the rows in or near the visible area have nodes.
#pragma once

#include <cstdint>
#include <functional>
#include <map>

#include "engine/node.h"
#include "engine/object.h"
#include "engine/template.h"
#include "ui/vertical_scroll_controller.h"

namespace game {

// Takes a row from the scene's pool and adds it to the content of a list, in front of the list's background.
engine::Node& SpawnRow(const engine::Template& rowTemplate, engine::Node& content, float y, float scale);

// Base class of long lists. Takes the nodes of the rows from the scene's ObjectPool, and returns them when
// the rows scroll out of view. Use PooledVerticalScrollController if all rows have the same template and
// height, and MultipleHeightPooledVSC if they differ. For both, first call SetScrollParameters. Whenever the
// data changes, call UpdateDataProvider, and set the list's new height (SetContentSize).
class PooledRows : public engine::Object {
 public:
  // Replaces the list's OnScroll callback with its own.
  PooledRows(VerticalScrollController& list, float scale);

  const float Scale;
  // OnScrollChanged is called together with the list's OnScroll, with the content's y position.
  // OnFirstIndexChange is called with the index of the first row in view, whenever scrolling has changed this
  // index.
  std::function<void(float y)> OnScrollChanged;
  std::function<void(int index)> OnFirstIndexChange;

  // Returns all rows to the pool.
  void ClearAll();

 protected:
  virtual int Count() const = 0;
  // Returns the index of the first row in view at the current scroll position. It may be out of range.
  virtual int FirstVisibleIndex() const = 0;
  virtual const engine::Template& RowTemplate(int index) const = 0;
  // Returns the distance from the start of the content to the middle of a row.
  virtual float RowCenterOffset(int index) const = 0;
  virtual void BindRow(engine::Node& row, int index) = 0;

  // Replaces all rows after the data has changed.
  void Rebuild();
  void RebindRows();

  engine::Ref<VerticalScrollController> _list;
  int _visibleCount = 10;

 private:
  void GrowRows();
  void OnScrolled();
  void UpdateIndex();

  int _currentIndex = 0;                           // index of the first row in view
  uint64_t _filledInFrame = 0;                     // when an empty list was last filled
  std::map<int, engine::Ref<engine::Node>> _rows;  // nodes of the rows, by index in the data
};

}  // namespace game
