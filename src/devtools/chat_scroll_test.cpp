#include "devtools/chat_scroll_test.h"

#include "engine/fields.h"

namespace game {
namespace {
const engine::Register<ChatScrollTest> registered{"ChatScrollTest"};
}

void ChatScrollTest::Describe(engine::Fields& fields) {
  fields("CurrentChatScrollController", CurrentChatScrollController);
  fields("HelpEntry", HelpEntry);
  fields.Action("OnAddClick", [this] { OnAddClick(); });
  fields.Action("OnRemoveFirstClick", [this] { RemoveItem(0); });
  fields.Action("OnRemoveMidClick", [this] { RemoveItem(_list.size() / 2); });
  fields.Action("OnRemoveLastClick", [this] { RemoveItem(_list.size() - 1); });
}

void ChatScrollTest::OnAddClick() {
  auto row = std::make_shared<ChatRow>();
  row->RowTemplate = HelpEntry;
  row->Message = std::make_shared<ChatMessage>();
  row->Text = "Row " + std::to_string(_list.size() + 1);
  CurrentChatScrollController->AddContent(_list.emplace_back(row), false);
}

void ChatScrollTest::RemoveItem(size_t index) {
  if (index >= _list.size()) return;
  CurrentChatScrollController->RemoveContent(_list[index]);
  _list.erase(_list.begin() + std::ptrdiff_t(index));
}

}  // namespace game
