// Simulated players who act at random. Nothing may fail, no screen may trap them, and none of their progress
// may be lost.
#include <gtest/gtest.h>

#include <cstdlib>
#include <filesystem>
#include <map>
#include <optional>
#include <random>
#include <set>
#include <string>

#include "app/focus_listener.h"
#include "app/game_run.h"
#include "backend/command_manager.h"
#include "backend/network_helper.h"
#include "backend/sync_full_command.h"
#include "data/inventory_item_type.h"
#include "data/paid_goods.h"
#include "engine/clock.h"
#include "engine/http.h"
#include "engine/null_renderer.h"
#include "engine/painter.h"
#include "engine/random.h"
#include "social/friends/login_utils.h"
#include "store/purchased_goods.h"
#include "support/dialog_driver.h"
#include "support/strange_text.h"
#include "support/temporary_folder.h"
#include "town/game_server.h"
#include "town/town.h"
#include "ui/input_field.h"
#include "ui/loading_screen_displayer.h"
#include "ui/tessary_scene_manager.h"

namespace game {
namespace {

// Returns the fault to simulate for a request to the simulated servers. One request in five is lost, delayed,
// duplicated or affected by a server fault.
town::Fault RandomFault(std::mt19937& random) {
  using enum town::Fault;
  constexpr town::Fault bad[] = {LostRequest,  LostResponse, DuplicateRequest, DelayedResponse,
                                 ExtraCounter, StaleCounter, RestoredBackup};
  const size_t fault = random() % (5 * std::size(bad));
  return fault < std::size(bad) ? bad[fault] : None;
}

class RandomPlayer {
 public:
  // Seed 1 plays without a network. The other seeds play with simulated servers (town::Town): seed 2 with a
  // bad connection, seed 3 with other players who have very strange names.
  explicit RandomPlayer(unsigned seed) : _random(seed) {
    engine::Random::Seed(seed);  // otherwise, the game would depend on the tests that ran before
    _http.IsOffline = seed == 1;
    _loop.BeforeFrame.Subscribe([this] { _clock.Advance(engine::StepSeconds); });
    if (seed > 1) _town.emplace(town::PlayerSetup{.MinLevelsWon = 20 + RandomBelow(60)});
    if (seed == 2) _town->World.NextFault = [this] { return RandomFault(_random); };
    if (seed == 3) RenameNeighbours();
    _run.emplace();
    _run->Data->Inventory.SetInitialValues();
    _run->Data->Inventory.SetItemAmount(InventoryItemType::Coins, 20000, false, false);
    for (int no = 1, won = RandomBelow(60); no <= won; ++no)
      _run->Data->Levels.SaveOrUpdateLevel(no, 1000, 3);
    _loop.LoadScene("InitialScene");
    _driver.Step(60);
  }

  void Act() {
    const engine::Vec2 position = RandomPosition();
    if (RandomBelow(12) == 0) return Drag(position);
    if (RandomBelow(60) == 0) return PauseAndResume();
    if (RandomBelow(60) == 0) return ResizeWindow();
    if (RandomBelow(30) == 0 && !_driver.Front().empty()) return engine::Input::Instance().ReportBack();
    Touch(engine::TouchPhase::Began, position);
    Touch(engine::TouchPhase::Ended, position);
    _driver.Step(RandomBelow(40));
    _painter.Draw();
  }
  // Names of the dialogs that were in front, so that the test can check how much the player has seen.
  std::set<std::string> SeenDialogs;

 private:
  int RandomBelow(int end) { return int(_random() % unsigned(end)); }
  void RenameNeighbours() {
    town::World& world = _town->World;
    std::vector<town::Resident*> all = world.Members(0);
    for (town::Team& team : world.Teams()) {
      team.Name = support::StrangeText(_random);
      team.Description = support::StrangeText(_random);
      std::ranges::copy(world.Members(team.Id), std::back_inserter(all));
    }
    for (town::Resident* resident : all)
      if (resident->IsBot()) resident->Name = support::StrangeText(_random);
  }
  engine::Vec2 RandomPosition() {
    const engine::PixelSize screen = engine::Camera::WindowSize();
    return {float(RandomBelow(screen.Width)), float(RandomBelow(screen.Height))};
  }
  void Touch(engine::TouchPhase phase, engine::Vec2 position) {
    engine::Input::Instance().ReportTouch(0, phase, position);
    _driver.Step();
    SeenDialogs.insert(_driver.Front());
  }
  void Drag(engine::Vec2 position) {
    Touch(engine::TouchPhase::Began, position);
    for (int i = 0; i < 5; ++i) Touch(engine::TouchPhase::Moved, RandomPosition());
    Touch(engine::TouchPhase::Ended, position);
  }
  void PauseAndResume() {
    _loop.Pause(true);
    _loop.Pause(false);
  }
  // Resizes the window to the shape of a phone, or of a tablet in portrait or landscape.
  void ResizeWindow() {
    constexpr engine::PixelSize shapes[] = {{1080, 1920}, {1080, 2400}, {1536, 2048}, {2048, 1536}};
    engine::Camera::SetWindowSize(shapes[RandomBelow(int(std::size(shapes)))]);
  }

  std::mt19937 _random;
  engine::FakeClock _clock;
  engine::MemoryFiles _files;
  engine::FakeHttp _http;
  engine::Loop _loop;
  engine::NullRenderer _screen;
  engine::Painter _painter{_screen};
  std::optional<town::Town> _town;
  std::optional<GameRun> _run;
  DialogDriver _driver;
};

// A phone on which the game runs. The game's data stays in the folder when this object is destroyed.
struct Phone : DialogDriver {
  Phone(const std::filesystem::path& folder, std::mt19937& random) : Files(folder) {
    Loop.LoadScene("InitialScene");
    Step();
    Run.Facebook.Sdk = std::make_unique<Sdk>(random);
  }
  struct Sdk : FacebookSdk {
    explicit Sdk(std::mt19937& random) : Random(random) {}
    void SignIn(std::vector<std::string>, TokenCallback done) override {
      const std::string person = std::to_string(1 + Random() % 2);
      done(FacebookToken{person, person});
    }
    void Refresh(const FacebookToken& token, TokenCallback done) override { done(token); }
    void Send(FacebookRequest, std::function<void(const FacebookResponse&)> done) override { done({}); }
    std::mt19937& Random;
  };

  engine::DiskFiles Files;
  engine::Loop Loop;
  town::Town Town;
  GameRun Run;
};

// A player who wins levels, spends and buys coins, and switches between a guest account, Facebook accounts
// and the account of another phone. While they play, requests and responses are lost, delayed or duplicated,
// and the game is killed. The class records what each account should have.
class AccountSwitcher {
 public:
  explicit AccountSwitcher(unsigned seed) : _random(seed) {
    engine::Random::Seed(seed);
    Start();
    for (const char* person : {"1", "2", ""}) {  // accounts that were used on other devices
      town::Resident& account = _phone->Town.World.AddPlayer();
      account.FacebookId = person;
      account.Balances = wire::InventoryMetaData{.coins = 1000, .life = 5};
      account.Levels.push_back({.levelNo = 40, .score = 1000, .stars = 3});
      account.Level = 41;
      account.SyncId = 1;
      _otherPhoneUserId = account.Id;
    }
    for (int no = 1; no <= 12; ++no) Data().Levels.SaveOrUpdateLevel(no, 1000, 3);
    SettleAndCheckAccounts();
  }

  void Act() {
    Step(RandomBelow(20));
    if (RandomBelow(200) == 0) return Kill();
    if (!Data().User.UserId) return;
    Balance& expected = ExpectedBalance();
    if (RandomBelow(10) == 0) {  // the store may deliver a purchase at any time
      GrantPurchase(std::to_string(++_purchases), "", {{InventoryItemType::Coins, 500}});
      expected.Coins += 500;
    }
    if (RandomBelow(40) == 0) PauseAndResume();
    if (MayBeOutdated(expected)) return;
    if (LoadingScreenDisplayer::IsLoadingBeingDiplayed() || TessarySceneManager::IsInLoading()) return;
    if (RandomBelow(10) == 0) _phone->Run.Dialogs.CloseCurrentDialog();
    if (RandomBelow(10) == 0 && Data().Inventory.SpendItemIfPossible(InventoryItemType::Coins, 50, true))
      expected.Coins -= 50;
    if (RandomBelow(10) == 0) {
      const int level = Data().Levels.GetHighestLevelUserWon() + 1;
      Data().Levels.SaveOrUpdateLevel(level, 1000, 3);
      expected.Level = std::max(expected.Level, level);
      CommandManager::SendLevelWinCommands();
    }
    if (RandomBelow(30) != 0) return;
    const UserIdHelper& player = Data().User;
    if (player.IsConnectedToFb() || (player.OldUserId() > 0 && RandomBelow(3) == 0))
      return LoginUtils::StartLogout();
    if (player.UserId != _otherPhoneUserId && RandomBelow(3) == 0) return MoveAccount();
    LoginUtils::StartLogin(LoginUtils::FbConnectFromPopup, FacebookDialogRequest::LoginInOk);
  }

  // Lets the game run with a good connection and without any player actions. Then checks the coins and
  // levels: in the game for the current account, and on the server for all accounts.
  void SettleAndCheckAccounts() {
    _hasGoodNetwork = true;
    for (int i = 0; i < 4; ++i) {
      Step(900);
      PauseAndResume();  // at first, a login may still be in progress
    }
    if (TessarySceneManager::CurrentScene == Scenes::GamePlay) TessarySceneManager::Load(Scenes::Map);
    Step(300);
    _hasGoodNetwork = false;
    ExpectedBalance();
    EXPECT_EQ(Data().Inventory.GetItemAmount(InventoryItemType::Coins), ExpectedBalance().Coins);
    EXPECT_EQ(Data().Levels.GetHighestLevelUserWon(), ExpectedBalance().Level);
    for (const auto& [id, expected] : _expected) {
      if (!id) continue;
      const town::Resident& account = *_phone->Town.World.Find(id);
      EXPECT_EQ(account.Balances.value_or(wire::InventoryMetaData()).coins, expected.Coins)
          << "of account " << id;
      EXPECT_EQ(account.Level - 1, expected.Level) << "of account " << id;
    }
  }
  size_t AccountCount() const { return _expected.size(); }

 private:
  struct Balance {
    int Coins = 0, Level = 0;
  };

  int RandomBelow(int end) { return int(_random() % unsigned(end)); }
  PlayerData& Data() { return *_phone->Run.Data; }
  void Start() {
    _phone.emplace(_folder.Path() / "data", _random);
    _phone->Town.World.NextFault = [this] { return NextFault(); };
  }
  // Returns the next fault to simulate. While the player is leaving an account, the server must not lose data
  // by restoring a backup, because the device could no longer send the lost changes again.
  town::Fault NextFault() {
    const town::Fault fault = _hasGoodNetwork ? town::Fault::None : RandomFault(_random);
    const bool isLeaving = LoadingScreenDisplayer::IsLoadingBeingDiplayed();
    return isLeaving && fault == town::Fault::RestoredBackup ? town::Fault::None : fault;
  }
  // Runs the game for this number of frames. If the player switches to another account, the game transfers
  // the coins from unconfirmed purchases to that account, so the expected balances are adjusted.
  void Step(int frames) {
    for (int i = 0; i < frames; ++i) {
      const int64_t before = Data().User.UserId;
      _clock.Advance(engine::StepSeconds);
      _phone->Step();
      if (!before || Data().User.UserId == before) continue;
      Balance& next = ExpectedBalance();
      for (const Reward& moved : PaidGoods::FindTransferable(false)) {
        next.Coins += moved.Amount;
        _expected[before].Coins -= moved.Amount;
      }
    }
  }
  // Moves the account of the other phone to this phone.
  void MoveAccount() {
    _phone->Run.Dialogs.ShowDialog("LinkDeviceEnterPinDialog");
    Step(30);
    if (_phone->Front() != "LinkDeviceEnterPinDialog") return;
    auto& code = *_phone->Part("Code").Get<InputField>();
    code.SetText(town::LinkTicketOf(*_phone->Town.World.Find(_otherPhoneUserId)));
    code.OnValueChanged();
    _phone->Press("Move");
  }
  void PauseAndResume() {
    _phone->Loop.Pause(true);
    _phone->Loop.Pause(false);
  }
  // Sometimes changes the current account as if the player had used another phone. Returns whether this phone
  // or the server may have an outdated state. If so, changes on this phone may get lost, except for
  // purchases.
  bool MayBeOutdated(Balance& expected) {
    const int64_t id = Data().User.UserId;
    town::Resident& account = *_phone->Town.World.Find(id);
    const bool isNewest = account.Balances && account.LastDevice == Data().User.DeviceId &&
                          account.SyncId == Data().FastProperties.SyncId() &&
                          !SyncFullCommand::IsItReallyNeeded();
    if (isNewest) _accountsChangedElsewhere.erase(id);
    if (isNewest && RandomBelow(30) == 0) {
      _phone->Town.World.SimulateOtherDevice(account, 30);
      expected.Coins += 30;
      _accountsChangedElsewhere.insert(id);
    }
    return _accountsChangedElsewhere.contains(id) || account.SyncId < Data().FastProperties.SyncId();
  }
  // Kills the game and restarts it. Discards everything that the game stores while shutting down, as if it
  // had crashed.
  void Kill() {
    const auto data = _folder.Path() / "data", killed = _folder.Path() / "killed";
    std::filesystem::copy(data, killed, std::filesystem::copy_options::recursive);
    _phone.reset();
    std::filesystem::remove_all(data);
    std::filesystem::rename(killed, data);
    Start();
  }
  // Returns the coins and levels that the current account should have. At first, these are the values on the
  // server or, for a new account, the values that the guest had.
  Balance& ExpectedBalance() {
    const int64_t id = Data().User.UserId;
    const auto [expected, isNew] = _expected.try_emplace(id);
    const town::Resident* account = _phone->Town.World.Find(id);
    if (isNew && account && account->Balances)
      expected->second = {account->Balances->coins, account->Level - 1};
    else if (isNew)
      expected->second = {Data().Inventory.GetItemAmount(InventoryItemType::Coins),
                          Data().Levels.GetHighestLevelUserWon()};
    return expected->second;
  }

  std::mt19937 _random;
  engine::FakeClock _clock;
  const support::TemporaryFolder _folder;
  bool _hasGoodNetwork = false;
  std::optional<Phone> _phone;
  std::map<int64_t, Balance> _expected;
  std::set<int64_t> _accountsChangedElsewhere;
  int _purchases = 0;
  int64_t _otherPhoneUserId = 0;
};

TEST(RandomPlayer, FindsAllProgressInEachAccount) {
  const unsigned players = std::getenv("BRISKLET_LONG") ? 100 : 2;
  size_t accounts = 0;
  for (unsigned seed = 1; seed <= players; ++seed) {
    SCOPED_TRACE(seed);
    AccountSwitcher player(seed);
    for (int i = 0; i < 1500; ++i) player.Act();
    player.SettleAndCheckAccounts();
    accounts += player.AccountCount();
  }
  EXPECT_GT(accounts, players) << "the players must have switched accounts";
}

TEST(RandomPlayer, SeesManyDialogsWithoutAFailure) {
  const int taps = std::getenv("BRISKLET_LONG") ? 200'000 : 3'000;
  std::set<std::string> seen;
  for (const unsigned seed : {1u, 2u, 3u}) {
    RandomPlayer player(seed);
    for (int i = 0; i < taps; ++i) player.Act();
    seen.merge(player.SeenDialogs);
  }
  for (const char* dialog : {"PrelevelDialog", "SettingsDialog", "GoalsBannerDialog", "CrownRushInfoDialog",
                             "StarTournamentAnnouncementDialog", "SocialTeamInfoJoinDialog"})
    EXPECT_TRUE(seen.contains(dialog)) << dialog;
}

}  // namespace
}  // namespace game
