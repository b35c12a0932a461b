// The rows of a long list, of which only those near the visible ones exist.
#pragma once

#include <functional>
#include <map>

#include "engine/node.h"
#include "engine/object.h"
#include "engine/template.h"
#include "ui/vertical_scroll_controller.h"

namespace game {

// A row from the scene's pool, below the content of a list, in front of what lies behind the list.
engine::Node& SpawnRow(const engine::Template& kind, engine::Node& content, float y, float scale);

// What lists with rows of one height and lists with several kinds of rows have in common. Rows come from the
// scene's ObjectPool and go back to it as the list moves.
class PooledRows : public engine::Object {
 public:
  // Takes over the list's OnScroll.
  PooledRows(VerticalScrollController& list, float scale);

  const float Scale;
  // Told the content's height after each movement, and the first row that exists whenever that changes.
  std::function<void(float y)> OnScrollChanged;
  std::function<void(int index)> OnIndexChange;

  // Gives all rows back.
  void ClearAll();

 protected:
  virtual int Count() const = 0;
  // The first row in view where the list stands now; it need not exist.
  virtual int IndexInView() const = 0;
  virtual const engine::Template& KindOf(int index) const = 0;
  // How far the middle of a row lies below the beginning of the content.
  virtual float DistanceOf(int index) const = 0;
  virtual void Fill(engine::Node& row, int index) = 0;

  // Makes all rows anew, for new data.
  void Rebuild();
  void Refill();

  engine::Ref<VerticalScrollController> _list;
  int _visibleCount = 10;

 private:
  void Scrolled();
  void UpdateIndex();

  int _currentIndex = 0;
  std::map<int, engine::Ref<engine::Node>> _rows;  // those that exist, by their place in the data
};

}  // namespace game
