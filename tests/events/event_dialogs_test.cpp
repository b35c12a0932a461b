// What players see of timed events on the map.
#include <gtest/gtest.h>

#include "backend/network_helper.h"
#include "data/keys.h"
#include "engine/clock.h"
#include "engine/http.h"
#include "events/team_tournament_event_manager.h"
#include "shell/addresses.h"
#include "support/event_bench.h"
#include "support/open_map.h"
#include "wire/codec.h"
#include "wire/envelope.h"

namespace game {
namespace {

constexpr int settled = 60;  // steps after which a dialog stands still
constexpr int64_t User = 7;

struct EventDialogsTest : testing::Test {
  ~EventDialogsTest() override {
    Map.reset();
    engine::ResetPerRun();
  }

  // The map of a player in team 3, who has that stored of an event.
  OpenMap& Open(int eventType, StoredKey key, const std::string& state) {
    const auto before = [=](PlayerData& data) {
      NetworkHelper::Connected = true;
      data.User.UserId = User;
      data.User.UpdateUserTeam(3, "Foxes", 3);
      data.FastProperties.SetIsInSocialTeam(true);
      data.SimpleProperties.UpdateOrCreateValueByKey(std::string(key) + "7", state);
      EventDataHelper::Instance()->UpdateEventsFromBackend({support::EventBench::Event(
          12, eventType, 200'000, R"({"rewards":[2000,1000],"userRewardLimit":2})")});
    };
    Map.reset();
    Map = std::make_unique<OpenMap>(OpenMap::Setup{.LevelsWon = 24, .Before = before});
    return *Map;
  }
  // Steps until that dialog stands still.
  void WaitFor(const std::string& dialog) {
    for (int i = 0; i < 600 && Map->Front() != dialog; ++i) Map->Step();
    ASSERT_EQ(Map->Front(), dialog);
    Map->Step(settled);
  }
  int Coins() const { return Map->Run.Data->Inventory.GetItemAmount(InventoryItemType::Coins); }

  engine::HandClock Clock;
  std::unique_ptr<OpenMap> Map;
};

TEST_F(EventDialogsTest, ANewCrownRushTellsOfItself) {
  OpenMap& map = Open(GeneralEventManager::CROWN_RUSH, KeyCrownRush, "11:3");
  WaitFor("CrownRushInfoDialog");
  EXPECT_EQ(map.Text("Countdown/Time"), "55:33:20");
  map.Press("Button");
  map.StepUntilCalm();
  const std::string icon = "Pages/Map/Top/CrownRush";
  EXPECT_EQ(map.TextAt(icon + "/Time"), "55:33:20");
  map.Tap(icon);
  WaitFor("CrownRushInfoDialog");
  map.Press("Close");
  Clock.Advance(200'000);
  map.Step(2);
  EXPECT_FALSE(map.At(icon).Active());
}

// --- The team tournament ---

struct TeamTournamentDialogsTest : EventDialogsTest {
  using Event = TournamentEventManager;

  // The server says how things stand, a moment before the dialog asks.
  static void Tell(int status) {
    wire::TtStatusResponseMessage reply{.status = status, .groupId = 77, .teamId = 3, .count = 3};
    reply.teams = {{.teamId = 9, .teamName = "Owls", .starCount = 20},
                   {.teamId = 4, .teamName = "Bears", .starCount = 5},
                   {.teamId = 3, .teamName = "Foxes", .starCount = 20}};
    reply.members = {{.id = 8, .nick = "Ann", .progress = 5, .disabled = 1},
                     {.id = User, .nick = "Zoe", .progress = 9},
                     {.id = 6, .nick = "Joe", .progress = 6}};
    GeneralEventManager::TeamTournament()->UpdateFromBackend(reply);
  }
  // The game server has carried out the claim, or refuses it.
  static void AnswerClaim(engine::HandHttp& http, bool agrees) {
    for (int i = 0; i < 30 && http.Requests().empty(); ++i) engine::Loop::Instance()->Step();
    wire::GenericMessage reply;
    reply.type = wire::MessageTypes::TT_CLAIM_RESPONSE;
    reply.data = wire::Write(wire::TtClaimResponseMessage{.success = agrees});
    wire::Response response;
    response.messages = {reply};
    http.Answer(200, wire::Write(response));
  }
  // What the rows of a list say, from above.
  std::string Rows(const std::string& list) {
    std::map<float, std::string> rows;
    Map->Part(list + "/Rows/Content").ForEachChild([&](engine::Node& row) {
      std::string text;
      for (const engine::Label* label : row.GetAllBelow<engine::Label>()) text += label->Text() + " ";
      rows[-row.Position().y] = text;
    });
    std::string all;
    for (const auto& [y, text] : rows) all += text + "| ";
    return all;
  }
};

TEST_F(TeamTournamentDialogsTest, BothListsAreSorted) {
  OpenMap& map = Open(GeneralEventManager::TEAM_TOURNAMENT, KeyTeamTournament, "12:1:0:0:0");
  Tell(Event::StatusJoined);
  WaitFor("TeamTournamentInfoDialog");
  EXPECT_EQ(Rows("Teams"), "20 Foxes 2 000 | 20 Owls 1 000 | 5 Bears 0 | ");
  const std::string row = "Teams/Rows/Content/TeamTournamentTeamEntry";
  map.Press(row);
  map.Step(settled);
  map.Press(row + "/Layout/View/Down/KickButton");
  WaitFor("SocialTeamInfoJoinDialog");
  WaitFor("TeamTournamentInfoDialog");  // nobody tells of the team
  map.Press("MembersTab");
  map.Step(settled);
  EXPECT_EQ(Rows("Members"), "1 9 Zoe | 2 6 Joe | Without a share | 3 5 Ann | ");
}

TEST_F(TeamTournamentDialogsTest, TheShareIsPaidOnceTheServerAgrees) {
  for (const bool agrees : {false, true}) {
    SCOPED_TRACE(agrees);
    OpenMap& map = Open(GeneralEventManager::TEAM_TOURNAMENT, KeyTeamTournament, "12:3:77:0:0");
    Tell(Event::StatusOver);
    WaitFor("TeamTournamentRewardDialog");
    EXPECT_EQ(map.Text("Result/Place/Rank"), "# 1");
    EXPECT_EQ(map.Text("Result/Prize/Amount"), "670") << "2000 for 3, in full tens";
    SetAddress("GameServer", "http://127.0.0.1/");
    const int before = Coins();
    engine::HandHttp http;
    map.Press("Button");
    map.Step(3);
    EXPECT_EQ(map.Front(), "TeamTournamentRewardDialog") << "nothing else can be done meanwhile";
    AnswerClaim(http, agrees);
    map.StepUntilCalm();
    EXPECT_EQ(Coins(), before + (agrees ? 670 : 0));
    EXPECT_EQ(GeneralEventManager::TeamTournament()->ShouldShowClaimButton(), !agrees);
  }
}

TEST_F(TeamTournamentDialogsTest, WithoutTheServerTheyDontWaitForEver) {
  OpenMap& map = Open(GeneralEventManager::TEAM_TOURNAMENT, KeyTeamTournament, "12:3:77:0:0");
  WaitFor("TeamTournamentRewardDialog");
  map.StepUntilCalm();
  EXPECT_EQ(map.Front(), "");
}

}  // namespace
}  // namespace game
