// The rows of a long list. Only those in or near the visible area exist.
#pragma once

#include <functional>
#include <map>

#include "engine/node.h"
#include "engine/object.h"
#include "engine/template.h"
#include "ui/vertical_scroll_controller.h"

namespace game {

// Takes a row from the scene's pool and adds it to the content of a list, in front of the list's background.
engine::Node& SpawnRow(const engine::Template& rowTemplate, engine::Node& content, float y, float scale);

// Base class of PooledVerticalScrollController, whose rows are all of one kind, and MultipleHeightPooledVSC,
// whose rows can differ. Takes rows from the scene's ObjectPool and returns them as the list scrolls.
class PooledRows : public engine::Object {
 public:
  // Replaces the list's OnScroll callback with its own.
  PooledRows(VerticalScrollController& list, float scale);

  const float Scale;
  // OnScrollChanged is called after each movement, with the content's y position. OnFirstIndexChange is
  // called when scrolling has changed which existing row is the first, with the index of that row.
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
  void OnScrolled();
  void UpdateIndex();

  int _currentIndex = 0;
  std::map<int, engine::Ref<engine::Node>> _rows;  // existing rows, by their index in the data
};

}  // namespace game
