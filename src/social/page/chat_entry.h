// The rows of the team's chat.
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
class Box;
class Label;
class Node;
class Sprite;
class Template;
}  // namespace engine

namespace game {

class KickButton;

// What a row shows. Rows that are out of sight have no node.
struct ChatRow {
  const engine::Template* Kind = nullptr;
  std::shared_ptr<ChatMessage> Message;
  std::string Text;       // its words, fit to be shown
  bool HelpSent = false;  // the player has given a life, and the server hasn't refused it

  // Set by ChatScrollController: how high it is, and how far below the beginning of the list it begins.
  float Height = 0, Place = 0;
  engine::Ref<engine::Node> Node;
};

// Everything in a row hangs from its upper end.
class ChatEntry : public engine::Component {
 public:
  void Describe(engine::Fields& fields) override;
  virtual void Prepare(const std::shared_ptr<ChatRow>& row);
  virtual float GetHeight() const { return Height; }

  engine::Link<engine::Label> Sender, Message;  // either may be missing
  float Height = 2;

 protected:
  std::shared_ptr<ChatRow> _row;
};

// What somebody says. The bubble is as high as the words need; those of others can be reported.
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
  engine::Link<engine::Box> Collider;
  engine::Link<KickButton> ReportButton;

 private:
  void ShowTime();

  int _lineCount = 1;
};

// Somebody came, left, or was removed.
class TeamActionEntry : public ChatEntry {
 public:
  void Describe(engine::Fields& fields) override;
  void Prepare(const std::shared_ptr<ChatRow>& row) override;

  engine::Link<engine::Sprite> Bar;
  std::vector<engine::Picture> BarSprites;  // in that order
};

// Somebody wants to join the closed team. Only its leader sees that.
class RequestToJoinEntry : public ChatEntry {
 public:
  void Describe(engine::Fields& fields) override;
  void Accepted();
  void Rejected();

 private:
  JoinRequest Request() const;
};

}  // namespace game
