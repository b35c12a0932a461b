// Scrolling list of the team chat, with the newest row at the bottom.
#pragma once

#include <functional>
#include <memory>
#include <vector>

#include "social/page/chat_entry.h"
#include "ui/vertical_scroll_controller.h"

namespace game {

// Rows can have any height. Only rows in and near the visible area have nodes, so that a long chat is as fast
// as a short one.
class ChatScrollController : public VerticalScrollController {
 public:
  using Row = std::shared_ptr<ChatRow>;

  // Writes the text of a row before the row is first shown. Returns false for a row without content, which is
  // then left out.
  std::function<bool(ChatRow&)> FillText = [](ChatRow&) { return true; };

  // Adds a row at the end. If the player sees the end of the list, the row is animated and the list scrolls
  // down to it, unless the player is dragging the list. `isInitialMessage`: if true, the row isn't animated.
  // It may appear later, because only a few such rows are added per frame.
  void AddContent(const Row& row, bool isInitialMessage);
  // Removes a row. The visible rows close the gap.
  void RemoveContent(Row row);
  void RemoveAllItems();
  // Removes rows at the beginning without moving the visible ones.
  void RemoveOldest(const std::function<bool(const ChatRow&)>& isOld);
  // Call this after changing the data of a row.
  void Update(const Row& row);

  const std::vector<Row>& GetEntries() const { return _entries; }

  void OnFrame() override;
  void FitToArea() override;

 protected:
  void AfterUpdate() override;

 private:
  float DistanceAboveMiddle(const ChatRow& row) const;
  bool IsNearVisibleArea(const ChatRow& row) const;
  void UpdateVisibleRows();
  void AddPendingRows();
  void Show(const Row& row);
  void ShowAndMeasure(const Row& row);
  static void Hide(ChatRow& row);
  static void HideAnimated(ChatRow& row);
  void UpdateItemPositions(bool animated);

  std::vector<Row> _pendingRows;  // initial rows that still have to be added at the top, oldest first
  std::vector<Row> _entries;      // oldest first
  std::vector<Row> _visibleRows;
  float _scrollHeight = 0;
};

}  // namespace game
