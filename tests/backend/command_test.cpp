// Commands on their way to the game server and back.
#include "backend/command.h"

#include <gtest/gtest.h>

#include "app/game_run.h"
#include "backend/backend_caller.h"
#include "engine/http.h"
#include "engine/loop.h"
#include "shell/addresses.h"
#include "wire/session_messages.h"

namespace {

using wire::MessageTypes;

class AskCommand : public game::CommandOf<MessageTypes::AUTO_LOGIN_ID_MSG, wire::AutoLoginIdMessage,
                                          wire::AutoLoginIdResponseMessage> {
 public:
  AskCommand(std::string question, std::vector<std::string>& heard)
      : _question(std::move(question)), _heard(heard) {}

 private:
  void Fill(Message& message) override { message.autoLoginId = _question; }
  void PerformSuccessOperation(Reply& reply) override {
    _heard.push_back("answer " + std::to_string(reply.status));
  }
  void PerformFailureOperation() override { _heard.push_back("refused"); }
  void FailedAndNoReply(bool mayHaveArrived) override {
    _heard.push_back(mayHaveArrived ? "doubtful" : "failed");
  }

  std::string _question;
  std::vector<std::string>& _heard;
};

TEST(BackendCaller, WithoutServerEveryCommandFailsInTheNextFrame) {
  engine::Loop loop;
  game::GameRun run;
  engine::HandHttp http;
  std::vector<std::string> heard;
  game::BackendCaller::Send<AskCommand>("a", heard);
  EXPECT_TRUE(heard.empty());
  loop.Step();
  EXPECT_EQ(heard, std::vector<std::string>{"failed"});
  EXPECT_TRUE(http.Requests().empty());
}

}  // namespace
