// A vertical list that the player scrolls by dragging it or with the mouse wheel.
#pragma once

#include <functional>
#include <vector>

#include "engine/component.h"
#include "engine/math.h"
#include "engine/node.h"
#include "engine/object.h"
#include "ui/finger_drag.h"

namespace engine {
class BoxCollider;
class Camera;
class Template;
}  // namespace engine

namespace game {

// Scrolls the Content node. Rows have negative y positions, so raising Content brings later rows into view.
// Content follows the finger, can be dragged a little beyond its ends, keeps moving after a quick release and
// springs back into its range. Speeds are in units per frame, at 60 frames per second.
class VerticalScrollController : public engine::Component {
 public:
  void Describe(engine::Fields& fields) override;
  void OnCreated() override;
  void OnDisabled() override;
  void OnDestroyed() override;
  void OnFrame() override;

  // ScrollArea: the visible part of the list. TouchArea: the area in which touches must begin. If it is null,
  // ScrollArea is used.
  engine::Link<engine::BoxCollider> ScrollArea, TouchArea;
  engine::Link<engine::Node> Content;
  // Whether the player is dragging a list.
  static bool IsAnyDragged();
  // Called in every frame, even if the list hasn't moved. While the list is locked, only called when its
  // position is set.
  std::function<void()> OnScroll;

  // Sets how far the content is shifted up when the list is scrolled to its start (`offsetTop`) or to its end
  // (`offsetBottom`). Takes effect with the next SetContentSize or FitToArea.
  void SetOffsets(float offsetBottom, float offsetTop);
  // Sets the content's height and shows the first row. If `shouldUpdateScrollLock` is true and this height
  // fits into the scroll area, also locks the list, until Unlock or the next such call.
  void SetContentSize(float height, bool shouldUpdateScrollLock);
  // Sets the content's height without jumping to the first row. If `shouldGlide` is true, the list glides to
  // its end, unless it is at its start. Otherwise, it stays where it is, or keeps moving.
  void SetContentSizeAnimated(float height, bool shouldGlide);
  // Keeps the visible rows in place after rows with this total height have been inserted at the start of the
  // list. A moving list keeps moving. Only for lists that are taller than their scroll area.
  void AddHeightAbove(float height);
  // Adapts the list to a new size of the scroll area and keeps the scroll position. A list that was at its
  // end stays at its end.
  virtual void FitToArea();

  void ScrollToTop();
  void ScrollToBottom();
  // Does nothing while the player is dragging the list.
  void ScrollToBottomAnimated();
  // Whether the list is within `distance` of its end, or gliding there.
  bool IsAtBottom(float distance) const { return _drag.Target > _drag.Max - distance; }
  // Jumps to a y position of the content, but not beyond the ends of the list. To show row i near the middle
  // of the visible area, pass i × row height.
  void SetLocalPos(float y);
  // Return the distance that the list has scrolled from its start, in units and in whole rows. `offset` is
  // subtracted from the distance.
  float GetScrollPosition(float offset) const;
  int GetScrollTopIndex(float entryHeight, float offset) const;

  // A locked list ignores touches and stops moving.
  void Lock() { _scrollLock = true; }
  void Unlock() { _scrollLock = _isShort = false; }
  bool IsLocked() const { return _scrollLock || _isShort; }
  static void LockAllScrolls();
  static void UnlockAllScrolls();
  // Make this list, or all lists, ignore the current touch until it ends.
  void Invalidate();
  static void InvalidateScrolls();

  // Add and remove permanent rows, which have a node even outside the visible area. Long lists use
  // PooledVerticalScrollController instead.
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
  bool IsRowPressed() const;
  static void CancelButtonTouch();
  bool Contains(engine::Vec2 world) const;
  float AreaHeight() const;
  float ContentY() const { return Content->Position().y; }
  void SetContentY(float y);
  void JumpTo(float y);
  void SetScrollRange(float height);
  engine::Vec2 ToParent(engine::Vec2 world) const;

  bool _stoppedByTouch = false;  // the touch has stopped the moving list
  // Moves the content with the finger. `_drag.Min` is the content's y position when the list is scrolled
  // to its start, and `_drag.Max` when it is scrolled to its end.
  FingerDrag _drag;
  float _scrollOffsetBottom = 0, _scrollOffsetTop = 0;
  float _contentHeight = 0;
  float _followSpeed = FingerDrag::FollowSpeed;  // see FingerDrag::UpdateInertia
  bool _scrollLock = false;
  bool _isShort = false;  // locked by SetContentSize, because there is nothing to scroll
  std::vector<engine::Ref<engine::Node>> _contents;
};

}  // namespace game
