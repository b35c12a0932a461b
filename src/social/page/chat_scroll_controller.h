// The list of the team's chat, which grows at its lower end.
#pragma once

#include <functional>
#include <memory>
#include <vector>

#include "social/page/chat_entry.h"
#include "ui/vertical_scroll_controller.h"

namespace game {

// Rows have all heights. Only those in sight have nodes, so that a long chat is as light as a short one.
class ChatScrollController : public VerticalScrollController {
 public:
  using Row = std::shared_ptr<ChatRow>;

  // Gives a row its words before it is seen for the first time. False when it has nothing to say: it stays
  // away.
  std::function<bool(ChatRow&)> Write = [](ChatRow&) { return true; };

  // A new row at the end grows, and the list follows it, when the end can be seen. Initial ones just stand
  // there: the last of them in the next frame, and those before them little by little.
  void AddContent(const Row& row, bool isInitialMessage);
  // What is seen closes up.
  void RemoveContent(const Row& row);
  void RemoveAllItems();
  // Removes rows at the beginning, and what is seen stays where it is.
  void RemoveOldest(const std::function<bool(const ChatRow&)>& isOld);
  // Something about the row has changed.
  void Update(const Row& row);

  const std::vector<Row>& GetEntries() const { return _entries; }

  void OnFrame() override;
  void FitToArea() override;

 protected:
  void AfterUpdate() override;

 private:
  float Distance(const ChatRow& row) const;
  bool IsInSight(const ChatRow& row) const;
  void ShowRowsInSight();
  void AddOlder();
  void Show(const Row& row);
  void Measure(const Row& row);
  static void Hide(ChatRow& row);
  void UpdateItemPositions(bool shouldUpdatePos);

  std::vector<Row> _older;    // that will come before all others, from the beginning
  std::vector<Row> _entries;  // from the beginning
  std::vector<Row> _shown;
  float _scrollHeight = 0;
};

}  // namespace game
