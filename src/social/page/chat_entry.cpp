#include "social/page/chat_entry.h"

#include "engine/collider.h"
#include "engine/fields.h"
#include "engine/label.h"
#include "engine/loop.h"
#include "engine/sprite.h"
#include "shell/log_manager.h"
#include "social/dialogs/report_chat_confirmation_dialog.h"
#include "social/social_helper.h"
#include "social/social_session.h"
#include "ui/kick_button.h"
#include "ui/sprite_button_listener.h"

namespace game {
namespace {

const engine::Register<ChatEntry> entry{"ChatEntry"};
const engine::Register<DynamicChatEntry> dynamicEntry{"DynamicChatEntry"};
const engine::Register<TeamActionEntry> actionEntry{"TeamActionEntry"};
const engine::Register<RequestToJoinEntry> requestEntry{"RequestToJoinEntry"};

constexpr float LineHeight = 0.45f, HeightWithoutText = 1.4f;
constexpr float BubbleWidth = 7.633f, TouchWidth = 7.1f;
constexpr float BubbleTop = 0.2f;  // distance from the origin of the row up to the bubble's edge
constexpr float TimeTextOffset = 0.79f;

}  // namespace

void ChatEntry::Describe(engine::Fields& fields) {
  fields("Sender", Sender);
  fields("Message", Message);
  fields("Height", Height);
}

void ChatEntry::Prepare(const std::shared_ptr<ChatRow>& row) {
  _row = row;
  if (Sender) Sender->SetPlain(row->Message->FromName);
  if (Message) Message->SetPlain(row->Text);
}

// --- Messages ---

void DynamicChatEntry::Describe(engine::Fields& fields) {
  ChatEntry::Describe(fields);
  fields("ChatBox", ChatBox);
  fields("TimeLeftText", TimeLeftText);
  fields("Collider", Collider);
  fields("ReportButton", ReportButton);
  fields.Action("OnReportClick", [this] { OnReportClick(); });
  fields.Action("SendReport", [this] { SendReport(); });
}

void DynamicChatEntry::Prepare(const std::shared_ptr<ChatRow>& row) {
  ChatEntry::Prepare(row);
  _lineCount = std::max(Message->LineCount(), 1);
  ShowTime();
  const float height = GetHeight();
  const auto setY = [](engine::Node& node, float y) {
    node.SetPosition({node.Position().x, y, node.Position().z});
  };
  ChatBox->Size = {BubbleWidth, height};
  setY(ChatBox->Host(), BubbleTop - height / 2);
  setY(TimeLeftText->Host(), -LineHeight * float(_lineCount) - TimeTextOffset);
  if (!Collider) return;
  Collider->Offset = {0, -height / 2};
  Collider->Size = {TouchWidth, height};
}

// Updates the age of the message, because the chat may be open for hours.
void DynamicChatEntry::OnFrame() {
  if (_row && engine::Loop::CurrentFrame() % 60 == 0) ShowTime();
}

void DynamicChatEntry::ShowTime() { TimeLeftText->SetText(_row->Message->DateAsAgoText()); }

float DynamicChatEntry::GetHeight() const { return LineHeight * float(_lineCount) + HeightWithoutText; }

// Shows or hides the report button. It appears at the height of the touch, because a message can be as tall
// as the screen.
void DynamicChatEntry::OnReportClick() {
  engine::Node& button = ReportButton->Host();
  const engine::Vec2 touch = SpriteButtonListener::Instance()->LastTouchUpPosition;
  const float y = Host().ToLocal({touch, 0}).y;
  if (!ReportButton->IsActive()) button.SetPosition({button.Position().x, y, button.Position().z});
  ReportButton->Toggle();
}

void DynamicChatEntry::SendReport() {
  ReportButton->Hide();
  if (SocialHelper::Instance()->Reports.CanSendReportMessage(_row->Message->Id))
    ReportChatConfirmationDialog::Show(*_row->Message);
}

// --- Team events ---

void TeamActionEntry::Describe(engine::Fields& fields) {
  ChatEntry::Describe(fields);
  fields("Bar", Bar);
  fields("BarSprites", BarSprites);
}

// Shows the event in a colour of its own. `textColors` and BarSprites are in the order of Event.
void TeamActionEntry::Prepare(const std::shared_ptr<ChatRow>& row) {
  enum Event : size_t { Joined, Left, Kicked };
  static constexpr engine::Color textColors[] = {
      {77 / 255.0f, 92 / 255.0f, 104 / 255.0f, 1}, {125 / 255.0f, 73 / 255.0f, 76 / 255.0f, 1}, {1, 1, 1, 1}};
  ChatEntry::Prepare(row);
  Event event = Joined;
  if (row->Message->Type == ChatMessageType::LeftRoom) event = Left;
  if (row->Message->Type == ChatMessageType::UserIsKicked) event = Kicked;
  Message->Color = textColors[event];
  Bar->Picture = BarSprites[event];
}

// --- Join requests ---

void RequestToJoinEntry::Describe(engine::Fields& fields) {
  ChatEntry::Describe(fields);
  fields.Action("Accepted", [this] { Accepted(); });
  fields.Action("Rejected", [this] { Rejected(); });
}

JoinRequest RequestToJoinEntry::Request() const {
  return JoinRequest(_row->Message->FromId, _row->Message->FromName);
}

void RequestToJoinEntry::Accepted() {
  LogManager::Debug(LogTags::RequestToJoinEntry, "Request accepted.");
  SocialHelper::Instance()->CurrentSession->TeamModule.RequestAcceptJoin(Request());
}

void RequestToJoinEntry::Rejected() {
  LogManager::Debug(LogTags::RequestToJoinEntry, "Request rejected.");
  SocialHelper::Instance()->CurrentSession->TeamModule.RequestDenyJoin(Request());
}

}  // namespace game
