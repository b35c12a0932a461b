// A list that moves up and down under the finger.
#pragma once

#include <functional>
#include <vector>

#include "engine/component.h"
#include "engine/hold.h"
#include "engine/math.h"
#include "engine/node.h"
#include "engine/object.h"
#include "ui/finger_drag.h"

namespace engine {
class Box;
class Camera;
class Template;
}  // namespace engine

namespace game {

class SwipeManager;

// Moves a content node below its own one: rows hang at negative y, and raising the content brings later rows
// into view. The content follows the finger, stretches a little past its ends, flies on after a quick
// release and springs back into its range. The speeds count in frames, of which there are always 60 a second.
class VerticalScrollController : public engine::Component {
 public:
  void Describe(engine::Fields& fields) override;
  void OnCreated() override;
  void OnDisabled() override;
  void OnDestroyed() override;
  void OnFrame() override;

  // What is seen of the list; its height counts. Touches begin here, or in the other area when there is one.
  engine::Link<engine::Box> ScrollArea, TouchArea;
  engine::Link<engine::Node> Content;
  // Rests while the list is dragged.
  engine::Link<SwipeManager> CurrentSwipeManager;
  // Called after each movement.
  std::function<void()> OnScroll;

  // Extra room after the last and before the first row. It counts from the next SetContentSize on.
  void SetOffsets(float offsetBottom, float offsetTop);
  // The content's height, at least that of the scroll area. Shows the first row. `shouldUpdateScrollLock`
  // locks the list exactly when all of it is seen.
  void SetContentSize(float height, bool shouldUpdateScrollLock);
  // The same without going to the first row. With `shouldUpdatePos`, a list that stood at its beginning stays
  // there and any other one glides to its end.
  void SetContentSizeAnimated(float height, bool shouldUpdatePos);
  // So much came before the rows of a list that is longer than its area: what is seen stays where it is, and
  // goes on if it moves.
  void GrowAbove(float height);
  // The scroll area has got another size: shows the same rows in it, or still the end.
  virtual void FitToArea();

  void ScrollToTop();
  void ScrollToBottom();
  void GlideToBottom();
  // Whether it stands that near to its end, or is on its way there.
  bool IsAtBottom(float distance) const { return _drag.Target > _drag.Top - distance; }
  // Jumps; the place is kept within the range. Row i comes into view at i × its height.
  void SetLocalPos(float y);
  // How far the list has moved from its beginning, less the offset; in the second form in whole rows.
  float GetScrollPosition(float offset) const;
  int GetScrollTopIndex(float entryHeight, float offset) const;

  // A locked list stands still.
  void Lock() { _scrollLock = true; }
  void Unlock() { _scrollLock = false; }
  bool IsLocked() const { return _scrollLock; }
  static void LockAllScrolls();
  static void UnlockAllScrolls();
  // Forgets the touch in progress, of this list or of all.
  void Invalidate();
  static void InvalidateScrolls();

  // Rows that always exist. (Long lists take theirs from a pool: PooledVerticalScrollController.)
  void AddItem(engine::Node& row, engine::Vec3 localPosition, float scale);
  engine::Node& AddItemFromTemplate(engine::Vec3 localPosition, const engine::Template& row, float scale);
  void RemoveItem(engine::Node& row, bool destroy);
  void RemoveAllItems();
  int Count() const { return int(_contents.size()); }
  const std::vector<engine::Ref<engine::Node>>& GetContent() const { return _contents; }

 protected:
  virtual void AfterUpdate();

 private:
  void HandleTouch();
  void HandleWheel();
  void TouchStarted(engine::Vec2 world);
  void TouchMoved(engine::Vec2 world);
  void TouchEnded();
  bool IsOnRow(engine::Vec2 world) const;
  static void KeepFromButtons();
  bool Covers(engine::Vec2 world) const;
  float AreaHeight() const;
  float ContentY() const { return Content->Position().y; }
  void MoveContent(float y);
  void JumpTo(float y);
  void SetBounds(float height);
  engine::Vec2 ToParent(engine::Vec2 world) const;

  engine::Hold _pages;   // while it is dragged
  bool _caught = false;  // the touch has stopped it in flight
  // Its range is the content's y with the first and with the last row in view.
  FingerDrag _drag;
  float _scrollOffsetBottom = 0, _scrollOffsetTop = 0;
  float _contentHeight = 0;
  float _scrollSpeed = 0.5f;
  bool _scrollLock = false;
  std::vector<engine::Ref<engine::Node>> _contents;
};

}  // namespace game
