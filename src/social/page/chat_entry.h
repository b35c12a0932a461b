// Rows of the team chat.
#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/component.h"
#include "engine/math.h"
#include "engine/object.h"
#include "engine/picture.h"
#include "social/chat_message.h"
#include "social/team_member.h"

namespace engine {
class BoxCollider;
class Label;
class Node;
class Sprite;
class Template;
}  // namespace engine

namespace game {

class KickButton;

// Data of a chat row. Rows far outside the visible area have no node.
struct ChatRow {
  const engine::Template* RowTemplate = nullptr;
  std::shared_ptr<ChatMessage> Message;
  std::string Text;       // the visible text
  bool HelpSent = false;  // the player has given a life, and the server hasn't rejected it

  // Set by ChatScrollController: the row's height, and the distance from the top of the list to the row.
  float Height = 0, Offset = 0;
  engine::Ref<engine::Node> Node;
};

// Base class of chat rows. The origin of a row is at its upper edge.
class ChatEntry : public engine::Component {
 public:
  void Describe(engine::Fields& fields) override;
  virtual void Prepare(const std::shared_ptr<ChatRow>& row);
  virtual float GetHeight() const { return Height; }

  engine::Link<engine::Label> Sender, Message;  // may be null
  float Height = 2;

 protected:
  std::shared_ptr<ChatRow> _row;
};

// Row with a message from a player. The bubble is as tall as the text. Messages from other players can be
// reported.
class DynamicChatEntry : public ChatEntry {
 public:
  void Describe(engine::Fields& fields) override;
  void Prepare(const std::shared_ptr<ChatRow>& row) override;
  float GetHeight() const override;
  void OnFrame() override;

  void OnReportClick();
  void SendReport();

  engine::Link<engine::Sprite> ChatBox;
  engine::Link<engine::Label> TimeLeftText;
  engine::Link<engine::BoxCollider> Collider;
  engine::Link<KickButton> ReportButton;

 private:
  void ShowTime();

  int _lineCount = 1;
};

// Row for a member joining, leaving or being kicked out.
class TeamActionEntry : public ChatEntry {
 public:
  void Describe(engine::Fields& fields) override;
  void Prepare(const std::shared_ptr<ChatRow>& row) override;

  engine::Link<engine::Sprite> Bar;
  std::vector<engine::Picture> BarSprites;  // for joining, leaving and being kicked out
};

// Row with another player's request to join the closed team. Only visible to the team's leader.
class RequestToJoinEntry : public ChatEntry {
 public:
  void Describe(engine::Fields& fields) override;
  void Accepted();
  void Rejected();

 private:
  JoinRequest Request() const;
};

}  // namespace game
