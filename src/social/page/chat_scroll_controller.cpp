#include "social/page/chat_scroll_controller.h"

#include <algorithm>
#include <utility>

#include "engine/collider.h"
#include "engine/tween.h"
#include "shell/object_pool.h"
#include "ui/pooled_rows.h"

namespace game {
namespace {

const engine::Register<ChatScrollController> registered{"ChatScrollController"};

constexpr float FirstRow = 0.5f, Gap = 0.16f;
constexpr float MoveSeconds = 0.3f;
// Rows up to this distance outside the visible area also have nodes.
constexpr float OffscreenMargin = 3;
// If the player is within this distance of the newest message, the list scrolls along with new ones.
constexpr float FollowDistance = 1.9f;
constexpr int PendingRowsPerFrame = 10;

}  // namespace

// --- Visible rows ---

// Returns the distance from the middle of the visible area up to the upper edge of the row.
float ChatScrollController::DistanceAboveMiddle(const ChatRow& row) const {
  return Content->Position().y - row.Offset;
}

bool ChatScrollController::IsNearVisibleArea(const ChatRow& row) const {
  const float end = ScrollArea->Size.y / 2 + OffscreenMargin, distance = DistanceAboveMiddle(row);
  return distance > -end && distance - row.Height < end;
}

void ChatScrollController::AfterUpdate() {
  VerticalScrollController::AfterUpdate();
  UpdateVisibleRows();
}

void ChatScrollController::UpdateVisibleRows() {
  for (const Row& row : _visibleRows)
    if (!IsNearVisibleArea(*row)) Hide(*row);
  std::erase_if(_visibleRows, [](const Row& row) { return !row->Node; });
  // Rows are sorted by position, so a binary search finds the first one that isn't too far up.
  const float end = ScrollArea->Size.y / 2 + OffscreenMargin;
  auto row = std::ranges::partition_point(
      _entries, [&](const Row& entry) { return DistanceAboveMiddle(*entry) - entry->Height >= end; });
  for (; row != _entries.end() && IsNearVisibleArea(**row); ++row)
    if (!(*row)->Node) Show(*row);
}

void ChatScrollController::Show(const Row& row) {
  row->Node = SpawnRow(*row->RowTemplate, *Content, -row->Offset, 1);
  _visibleRows.push_back(row);
  row->Node->Get<ChatEntry>()->Prepare(row);
}

void ChatScrollController::Hide(ChatRow& row) {
  if (!row.Node) return;
  engine::KillTweens(*row.Node);
  ObjectPool::Current().Recycle(*std::exchange(row.Node, {}));
}

// Shrinks the row until it disappears.
void ChatScrollController::HideAnimated(ChatRow& row) {
  const engine::Ref<engine::Node> node = std::exchange(row.Node, {});
  engine::KillTweens(*node);
  engine::ScaleTo(*node, 0, MoveSeconds).SetEase(engine::Ease::OutSine).OnComplete([node] {
    if (node) ObjectPool::Current().Recycle(*node);
  });
}

// --- Adding and removing rows ---

void ChatScrollController::OnFrame() {
  if (!_pendingRows.empty()) AddPendingRows();
  VerticalScrollController::OnFrame();
}

// Called when the size of the visible area changes. If the newest message was visible before, it stays
// visible.
void ChatScrollController::FitToArea() {
  const bool wasAtBottom = IsAtBottom(FollowDistance);
  VerticalScrollController::FitToArea();
  if (wasAtBottom) ScrollToBottom();
}

// Adds some of the initial rows at the top: enough to fill the visible area, at least PendingRowsPerFrame.
void ChatScrollController::AddPendingRows() {
  const float areaHeight = ScrollArea->Size.y, heightBefore = _scrollHeight;
  std::vector<Row> added;  // newest first
  float height = heightBefore;
  while (!_pendingRows.empty() && (height < areaHeight || added.size() < PendingRowsPerFrame)) {
    const Row row = std::move(_pendingRows.back());
    _pendingRows.pop_back();
    if (!FillText(*row)) continue;
    ShowAndMeasure(row);
    height += row->Height + Gap;
    added.push_back(row);
  }
  _entries.insert(_entries.begin(), added.rbegin(), added.rend());
  UpdateItemPositions(false);
  if (heightBefore > areaHeight) return AddHeightAbove(_scrollHeight - heightBefore);
  SetContentSizeAnimated(_scrollHeight, false);
  ScrollToBottom();
}

// Shows the row, then measures its height, which depends on the layout of its text.
void ChatScrollController::ShowAndMeasure(const Row& row) {
  Show(row);
  row->Height = row->Node->Get<ChatEntry>()->GetHeight();
}

void ChatScrollController::AddContent(const Row& row, bool isInitialMessage) {
  if (isInitialMessage) return _pendingRows.push_back(row);  // OnFrame adds it
  if (!FillText(*row)) return;
  row->Offset = _entries.empty() ? FirstRow : _scrollHeight;
  ShowAndMeasure(row);
  _entries.push_back(row);
  _scrollHeight = row->Offset + row->Height + Gap;
  const bool wasAtBottom = IsAtBottom(FollowDistance);
  SetContentSizeAnimated(_scrollHeight, false);
  UpdateVisibleRows();
  if (!wasAtBottom) return;
  ScrollToBottomAnimated();
  if (!row->Node) return;
  row->Node->SetScale(0);
  engine::ScaleTo(*row->Node, 1, MoveSeconds).SetEase(engine::Ease::OutSine);
}

void ChatScrollController::RemoveContent(Row row) {
  std::erase(_pendingRows, row);
  const auto found = std::ranges::find(_entries, row);
  if (found == _entries.end()) return;
  const bool wasVisible = row->Node && IsNearVisibleArea(*row), wasAtBottom = IsAtBottom(FollowDistance);
  _entries.erase(found);
  std::erase(_visibleRows, row);
  if (wasVisible)
    HideAnimated(*row);
  else
    Hide(*row);
  UpdateItemPositions(wasVisible);
  SetContentSizeAnimated(_scrollHeight, false);
  if (wasAtBottom) ScrollToBottomAnimated();
  UpdateVisibleRows();
}

void ChatScrollController::RemoveOldest(const std::function<bool(const ChatRow&)>& isOld) {
  const bool wasAtBottom = IsAtBottom(FollowDistance);
  const float heightBefore = _scrollHeight, yBefore = Content->Position().y;
  for (const Row& row : _entries)
    if (isOld(*row)) Hide(*row);
  const auto isOldRow = [&](const Row& row) { return isOld(*row); };
  std::erase_if(_pendingRows, isOldRow);
  std::erase_if(_entries, isOldRow);
  UpdateItemPositions(false);
  SetContentSizeAnimated(_scrollHeight, false);
  const float removedHeight = heightBefore - _scrollHeight;
  SetLocalPos(yBefore - removedHeight);
  if (wasAtBottom) ScrollToBottomAnimated();
}

void ChatScrollController::RemoveAllItems() {
  for (const Row& row : std::exchange(_visibleRows, {})) Hide(*row);
  _pendingRows.clear();
  _entries.clear();
  _scrollHeight = 0;
  SetContentSize(_scrollHeight, false);
}

void ChatScrollController::Update(const Row& row) {
  if (row->Node) row->Node->Get<ChatEntry>()->Prepare(row);
}

// Computes the position of each row, and moves the rows that have a node. `animated`: whether they glide.
void ChatScrollController::UpdateItemPositions(bool animated) {
  _scrollHeight = FirstRow;
  for (const Row& row : _entries) {
    const bool hasMoved = row->Offset != _scrollHeight;
    row->Offset = _scrollHeight;
    _scrollHeight += row->Height + Gap;
    if (!row->Node || !hasMoved) continue;
    engine::KillTweens(*row->Node);
    row->Node->SetScale(1);
    if (animated)
      engine::MoveToY(*row->Node, -row->Offset, MoveSeconds);
    else
      row->Node->SetPosition({0, -row->Offset, 0});
  }
}

}  // namespace game
