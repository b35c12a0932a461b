// The shop, as a page of the map and as a dialog for players who don't have enough coins.
#include <gtest/gtest.h>

#include <map>

#include "app/focus_listener.h"
#include "backend/game_reloader.h"
#include "backend/network_helper.h"
#include "data/inventory_item_type.h"
#include "data/keys.h"
#include "dialogs/buy_resources_dialog.h"
#include "dialogs/out_of_lives_dialog.h"
#include "engine/collider.h"
#include "engine/sprite.h"
#include "engine/template.h"
#include "engine/texts.h"
#include "engine/touch.h"
#include "map/map_page_sizer.h"
#include "shell/camera_helper.h"
#include "shell/config_service.h"
#include "store/bundle_content.h"
#include "store/bundle_shop_dialog.h"
#include "store/buy_coins_dialog.h"
#include "store/sales_data.h"
#include "support/device_store.h"
#include "support/expect_failures.h"
#include "support/map_fixture.h"
#include "support/recording_sound.h"
#include "support/temporary_folder.h"
#include "ui/audio_manager.h"
#include "ui/vertical_scroll_controller.h"

namespace game {
namespace {

using enum InventoryItemType;

// The button with the price of the first offer, on the map's page and in the dialog.
constexpr const char* PriceOnPage = "Pages/Shop/Content/Offers/List/Rows/bundle/Price";
constexpr const char* PriceInDialog = "Offers/List/Rows/bundle/Price";

void OpenShopPage(const MapFixture& map) {
  map.Pages().ShowPage(MapPage::Shop);
  map.Step(60);  // until the page has arrived
}

void WaitForPurchase(const MapFixture& map) {
  EXPECT_TRUE(map.StepUntil([] { return !TessaryBillingHelper::PurchaseInProgress(); }));
  map.Step(60);  // until the loading screen has disappeared and the result is shown
}

struct SimulatedStore {
  SimulatedStore() {
    BillingFacade::Simulated = true;
    NetworkHelper::Connected = true;
  }
};

// A shop with a simulated store, so that its offers can be bought. The player is new and has 200 coins. The
// first offer is a bundle with another 200.
struct ShopTest : testing::Test {
  ShopTest() { engine::Template::Find("Shell/LoadingScreen")->Instantiate(); }
  ~ShopTest() override { engine::ResetPerRun(); }

  static void SetBoughtBundle(int rank) {
    SimpleDbPropertyDao::Instance()->UpdateOrCreateValueByKey(KeyHighestBoughtPackage,
                                                              SalesData::Bundles[size_t(rank - 1)].BundleId);
  }
  // Returns the vertical positions of the visible offers, by product. The products are named after their
  // price: "bundle7" is a bundle for 7 dollars, "5" a pack of coins for 5.
  static std::map<std::string, float> VisibleOffers(const BundleContent& content) {
    std::map<std::string, float> heights;
    for (const auto& row : content.ScrollController->GetContent())
      if (row->Active()) {
        const std::string& id = row->Get<ShopEntry>()->Offer.ProductId;
        heights[id.substr(id.rfind('.') + 1)] = row->Position().y;
      }
    return heights;
  }
  BundleShopDialog& OpenDialog(int needed = 0) {
    auto* dialog = DialogManager::Instance()->ShowDialog<BundleShopDialog>("BuyCoinsBundleDialog");
    dialog->DoNotDisplayUnder(needed);
    map.Step(60);  // until all offers have arrived
    return *dialog;
  }
  // Opens the store that sells only coins, without packs that contain fewer coins than needed.
  BuyCoinsDialog& OpenCoinStore(int needed) const {
    auto* dialog = DialogManager::Instance()->ShowDialog<BuyCoinsDialog>("BuyCoinsDialog");
    dialog->DoNotDisplayUnder(needed);
    map.Step(60);
    return *dialog;
  }
  int Coins() const { return map.Run.Data->Inventory.GetItemAmount(InventoryItemType::Coins); }

  const size_t OfferCount = SalesData::Bundles.size() + SalesData::BundleCoins.size();
  SimulatedStore store;
  MapFixture map{{.LevelsWon = 4}};
};

constexpr float BundleHeight = 5.05f, PackHeight = 1.35f, MoreOffersHeight = 2;  // of the rows in the dialog

// Expects exactly these offers in the dialog, from top to bottom and without gaps.
void ExpectOffers(const std::map<std::string, float>& shown, const std::vector<std::string>& expected) {
  ASSERT_EQ(shown.size(), expected.size());
  float y = -0.5f;
  for (const std::string& product : expected) {
    ASSERT_TRUE(shown.contains(product)) << product;
    EXPECT_NEAR(shown.at(product), y, 0.001) << product;
    y -= product.starts_with("bundle") ? BundleHeight : PackHeight;
  }
}

TEST_F(ShopTest, OffersDependOnEarlierPurchases) {
  const auto open = [this](int needed) {
    const auto shown = VisibleOffers(*OpenDialog(needed).CurrentBundleContent);
    DialogManager::Instance()->CloseCurrentDialog();
    map.Step(5);
    return shown;
  };
  ExpectOffers(open(0), {"bundle2", "bundle7", "2", "5"});
  ExpectOffers(open(600), {"bundle13", "bundle25", "10", "20"});
  ExpectOffers(open(5000), {"bundle100", "80"});
  ExpectOffers(open(9000), {});
  SetBoughtBundle(6);
  ExpectOffers(open(0), {"bundle100", "bundle50", "2", "40", "80"});
  SetBoughtBundle(3);
  BundleContent& content = *OpenDialog().CurrentBundleContent;
  const auto offers = VisibleOffers(content);
  ExpectOffers(offers, {"bundle25", "bundle13", "2", "10", "20"});
  EXPECT_NEAR(content.MoreOffersButton->Position().y, offers.at("20") - PackHeight - MoreOffersHeight / 2,
              0.001)
      << "the button must follow the last offer";
  map.Tap(engine::Vec2(content.MoreOffersButton->WorldPosition()));
  map.Step(60);
  EXPECT_EQ(VisibleOffers(content).size(), OfferCount - 1) << "all except the bundle for beginners";
}

TEST_F(ShopTest, WithoutAStoreAMessageSaysThatTheShopOpensLater) {
  BillingFacade::Simulated = false;
  OpenShopPage(map);
  map.Tap(PriceOnPage);
  EXPECT_FALSE(TessaryBillingHelper::PurchaseInProgress());
  EXPECT_EQ(map.TextAt("Toast/Message/Text"), engine::Term("ComingSoon"));
  EXPECT_EQ(map.TextAt(std::string(PriceOnPage) + "/Text"),
            SalesData::DefaultPrices.at("net.quintera.brisklet.bundle2"));
}

TEST_F(ShopTest, CoinsFlyFromThePageToTheirCounter) {
  OpenShopPage(map);
  BundleContent& content = *map.At("Pages/Shop/Content/Offers").Get<BundleContent>();
  EXPECT_EQ(VisibleOffers(content).size(), OfferCount);
  const auto counter = [this] { return map.TextAt("TopPanel/Coins/Text"); };
  map.Tap(PriceOnPage);
  map.StepUntil([&] { return counter() != "200" || map.Front() == "PurchaseSuccessDialog"; });
  EXPECT_EQ(counter(), "200") << "the coins still have to fly";
  map.WaitForDialog("PurchaseSuccessDialog");
  EXPECT_EQ(counter(), "200");
  EXPECT_EQ(Coins(), 400);
  EXPECT_EQ(VisibleOffers(content).size(), OfferCount - 1) << "no bundle for beginners any more";
  map.Press("Button");
  map.Step(60 * 5);  // until all coins have arrived
  EXPECT_EQ(counter(), "400");
}

TEST_F(ShopTest, InCashModeNoUnlimitedLivesAreSold) {
  map.Run.Data->Lives.SetDefaultData(3, 600);  // as in cash mode
  ExpectOffers(VisibleOffers(*OpenDialog().CurrentBundleContent), {"bundle2", "bundle7", "2", "5"});
  SetBoughtBundle(6);
  DialogManager::Instance()->CloseCurrentDialog();
  map.Step(5);
  BundleContent& content = *OpenDialog().CurrentBundleContent;
  ExpectOffers(VisibleOffers(content), {"bundle13", "bundle7", "2", "40", "80"});
  content.ShowAllOffers(false);
  EXPECT_EQ(VisibleOffers(content).size(), SalesData::BundleCoins.size() + 2) << "no other bundles";
}

TEST(ShopPrices, AreShownAsSoonAsTheStoreSendsThem) {
  const support::TemporaryFolder folder;
  DeviceStore store(folder.Path() / "store");
  store.CanConnect = false;
  MapFixture map({.LevelsWon = 4});
  const auto price = [&] { return map.TextAt(std::string(PriceOnPage) + "/Text"); };
  map.Step(60);
  EXPECT_EQ(price(), SalesData::DefaultPrices.at("net.quintera.brisklet.bundle2"));
  store.CanConnect = true;
  OpenShopPage(map);
  EXPECT_EQ(price(), "1.99 <size=78%>€</size>");
  NetworkHelper::Connected = true;
  const auto touchPrice = [&](engine::TouchPhase phase) {
    const engine::Vec2 button(map.At(PriceOnPage).WorldPosition());
    const engine::Vec2 position = engine::Camera::FromBackToFront().front()->ToScreen(button);
    engine::Input::Instance().ReportTouch(0, phase, position);
    map.Step();
  };
  touchPrice(engine::TouchPhase::Began);
  store.Notify("NativeCallQueryInventoryResult",
               {"True", "p", "EUR", "net.quintera.brisklet.bundle2", "2.99"});
  touchPrice(engine::TouchPhase::Ended);
  map.Step(60);
  EXPECT_EQ(store.Payments(), 0) << "the price has changed under the finger";
  map.Tap(PriceOnPage);
  map.Step(60);
  EXPECT_EQ(store.Payments(), 1) << "a store that works must be able to sell";
}

// The player has paid with cash at a kiosk, or with a code.
TEST(Shop, DeliversPurchasesPaidElsewhereWhenThePlayerReturns) {
  const support::TemporaryFolder folder;
  DeviceStore store(folder.Path() / "store");
  store.IsSilent = true;
  const MapFixture map({.LevelsWon = 4});
  FocusListener::Init();
  store.IsSilent = false;
  for (const char* kiosk : {"first", "second", "second"}) {  // the last confirmation gets lost
    store.Pay(kiosk, "net.quintera.brisklet.5");
    map.Step(60);
    EXPECT_EQ(store.UnconsumedPurchases().size(), 1u);
    engine::Loop::Instance()->Pause(true);
    engine::Loop::Instance()->Pause(false);
    map.Step(5);
    EXPECT_TRUE(store.UnconsumedPurchases().empty());
  }
  EXPECT_EQ(map.Run.Data->Inventory.GetItemAmount(InventoryItemType::Coins), 1200);
}

TEST_F(ShopTest, TheListFillsThePageWhateverItsSize) {
  MapPageSizer& sizer = *map.Manager().CurrentMapPageSizer;
  BundleContent& content = *map.At("Pages/Shop/Content/Offers").Get<BundleContent>();
  const engine::BoxCollider& area = *content.ScrollController->ScrollArea;
  const float firstRow = content.ScrollController->Content->Position().y;
  constexpr float width = 10.24f, designedHeight = 13.34955f;
  for (const float extend : {2.0f, -1.0f}) {  // how much higher the page is than designed
    sizer.CenterPanelExtend = extend;
    sizer.OnResize(width);
    EXPECT_FLOAT_EQ(area.Size.y, designedHeight + std::max(extend, 0.0f));
    EXPECT_FLOAT_EQ(area.Host().Position().y, -extend / 2);
    EXPECT_NEAR(content.ScrollController->Content->Position().y, firstRow, 0.01);
    EXPECT_EQ(VisibleOffers(content).size(), OfferCount) << "old rows must be removed";
  }
}

TEST_F(ShopTest, UnderANotchTheDialogsListMovesDownWithItsHeader) {
  BundleShopDialog& dialog = OpenDialog();
  const engine::BoxCollider& area = *dialog.CurrentBundleContent->ScrollController->ScrollArea;
  const float scale = dialog.Host().Scale().x;
  const auto listBelowHeader = [&] {
    dialog.SetDialogBounds();
    const float header = dialog.Header->Host().WorldPosition().y - dialog.Header->Size.y / 2 * scale;
    return header - (area.Host().WorldPosition().y + area.Size.y / 2 * scale);
  };
  const float distance = listBelowHeader();
  ConfigService::ScreenOffsetYFactor = 0.05f;
  EXPECT_NEAR(listBelowHeader(), distance, 0.001f);
  EXPECT_NEAR(dialog.Header->Host().WorldPosition().y + dialog.Header->Size.y / 2 * scale,
              CameraHelper->Top.y, 0.001f);
}

TEST_F(ShopTest, WithoutAConnectionTheDialogShowsAMessageAndStaysOpen) {
  OpenDialog();
  NetworkHelper::Connected = false;
  map.Press(PriceInDialog);
  map.Step(60);
  EXPECT_TRUE(map.Part("Offline").Active());
  engine::Input::Instance().ReportBack();
  map.Step(2);
  EXPECT_FALSE(map.Part("Offline").Active());
  EXPECT_EQ(map.Front(), "BuyCoinsBundleDialog");
}

TEST_F(ShopTest, TheDialogReportsThePurchaseEvenIfAnotherDialogCoversIt) {
  BundleShopDialog& dialog = OpenDialog();
  std::string result;
  dialog.AfterCloseDo(
      [&](InventoryItemType type, bool bundle) { result = std::string(Name(type)) + (bundle ? "!" : ""); });
  const auto coverShop = [&] {
    map.Run.Dialogs.ShowDialog("CrownRushInfoDialog");
    map.Step(60);
    map.Run.Dialogs.CloseCurrentDialog();
    map.Step(60);
  };
  const engine::Vec2 price(map.Part(PriceInDialog).WorldPosition());
  for (int tap = 0; tap < 2; ++tap) map.Tap(price);  // an impatient player taps twice
  coverShop();
  WaitForPurchase(map);
  EXPECT_EQ(Coins(), 400);
  EXPECT_TRUE(map.Part("Success").Active());
  coverShop();
  map.Press("Success/Button");
  EXPECT_EQ(result, "Coins!");
  EXPECT_EQ(map.Front(), "");
}

// After a tap on "more offers", other offers move to the place of that button. A second tap there must not
// buy one of them.
TEST_F(ShopTest, ASecondTapOnMoreOffersBuysNothing) {
  constexpr int pause = 22;  // steps; the game ignores quicker taps in the same place anyway
  // The bought bundle and the number of missing coins decide which offer takes the place of the button.
  for (const auto& [rank, needed] : {std::pair{0, 0}, {3, 2100}, {4, 1100}}) {
    if (rank > 0) SetBoughtBundle(rank);
    const engine::Vec2 more(OpenDialog(needed).CurrentBundleContent->MoreOffersButton->WorldPosition());
    map.Tap(more);
    for (const float x : {0.5f, 1.5f}) {
      map.Step(pause);
      map.Tap(more + engine::Vec2(x, 0));
      EXPECT_FALSE(TessaryBillingHelper::PurchaseInProgress()) << rank;
    }
    DialogManager::Instance()->CloseCurrentDialog();
    map.Step(5);
  }
}

TEST_F(ShopTest, BothShopsAcceptTapsAgainAfterAFailure) {
  const auto refuse = [&] {
    ASSERT_TRUE(TessaryBillingHelper::PurchaseInProgress());
    BillingProxy::Deliver(BillingProxy::Name, "NativeCallPurchaseFail",
                          StringHelper::ToStringRepresentation(
                              {"1", "cancelled", SalesData::Bundles.front().BundleId, "False"}));
    map.Step(60);
  };
  OpenShopPage(map);
  for (int purchase = 0; purchase < 2; ++purchase) {
    map.Tap(PriceOnPage);
    refuse();
    ASSERT_EQ(map.Front(), "PurchaseFailedDialog");
    map.Press("Button");
  }
  const VerticalScrollController& list = *OpenDialog().CurrentBundleContent->ScrollController;
  for (int purchase = 0; purchase < 2; ++purchase) {
    map.Press(PriceInDialog);
    refuse();
    map.Press("Failed/Button");
    EXPECT_FALSE(list.IsLocked());
  }
  map.Press("Top/Close");
  EXPECT_EQ(map.Front(), "");
}

TEST_F(ShopTest, TheResultIsShownEvenIfTheMapHasToBeReloaded) {
  OpenShopPage(map);
  map.Tap(PriceOnPage);
  GameReloader::ReloadMap();
  map.WaitForDialog("PurchaseSuccessDialog");
}

TEST(Shop, AcceptsTapsAgainIfTheResultOfAPurchaseIsUnknown) {
  const support::TemporaryFolder folder;
  DeviceStore store(folder.Path() / "store");
  MapFixture map({.LevelsWon = 4});
  engine::Template::Find("Shell/LoadingScreen")->Instantiate();
  NetworkHelper::Connected = true;
  OpenShopPage(map);
  const auto expectUnknownResult = [&](const BundleContent& content) {
    EXPECT_TRUE(content.ScrollController->IsLocked());
    store.IsSilent = false;
    store.Notify("NativeCallPurchaseFail", {"0", "", SalesData::Bundles.front().BundleId, "False"});
    map.Step(60 * 2);
    EXPECT_EQ(map.TextAt("Toast/Message/Text"), engine::Term("Message_PurchaseUnanswered"));
    EXPECT_FALSE(content.ScrollController->IsLocked());
    store.IsSilent = true;
  };
  store.IsSilent = true;
  map.Tap(PriceOnPage);
  expectUnknownResult(*map.At("Pages/Shop/Content/Offers").Get<BundleContent>());
  auto* dialog = DialogManager::Instance()->ShowDialog<BundleShopDialog>("BuyCoinsBundleDialog");
  map.Step(60);
  map.Press(PriceInDialog);
  EXPECT_FALSE(dialog->IsInteractive()) << "the player must see the result";
  expectUnknownResult(*dialog->CurrentBundleContent);
  map.Press("Top/Close");
  EXPECT_EQ(map.Front(), "");
}

TEST_F(ShopTest, GoodsArriveEvenIfTheShopHasClosed) {
  OpenShopPage(map);
  map.Tap(PriceOnPage);
  map.Loop.LoadScene("NewMapScene");
  WaitForPurchase(map);
  EXPECT_EQ(map.TextAt("TopPanel/Coins/Text"), "400");
  OpenDialog();
  map.Press(PriceInDialog);
  map.Run.Dialogs.ClearAll(false);
  WaitForPurchase(map);
  EXPECT_EQ(map.TextAt("TopPanel/Coins/Text"), "900") << "the next bundle contains 500 coins";
  EXPECT_EQ(map.Front(), "");
}

TEST_F(ShopTest, BothShopsPlayASoundForBoughtCoins) {
  support::RecordingSound sound;
  engine::Node::Make("AudioManager").Add<AudioManager>();
  const auto buy = [&](std::string_view price) {
    map.Press(price);
    sound.Log();
    WaitForPurchase(map);
    return sound.Log();
  };
  OpenDialog();
  EXPECT_EQ(buy(PriceInDialog), "level_win_coin_reward");
  map.Press("Success/Button");
  DialogManager::Instance()->ShowDialog("BuyCoinsDialog");
  map.Step(60);
  EXPECT_EQ(buy("Rows/Row3/Buy"), "level_win_coin_reward");
}

// Its packs contain 100, 550, 1200, 2500, 6500 and 14000 coins.
TEST_F(ShopTest, TheCoinStoreLeavesOutPacksThatAreTooSmall) {
  const auto countPacks = [this](int needed) {
    const BuyCoinsDialog& dialog = OpenCoinStore(needed);
    const auto count = std::ranges::count_if(dialog.RowLines, [](const auto& row) { return row->Active(); });
    DialogManager::Instance()->CloseCurrentDialog();
    return count;
  };
  EXPECT_EQ(countPacks(100), 6);
  EXPECT_EQ(countPacks(300), 5);
  SalesData::Coins->resize(4);
  EXPECT_EQ(countPacks(600), 2);
}

TEST_F(ShopTest, TheCoinStoreSellsTheChosenPackAndReportsIt) {
  BuyCoinsDialog& dialog = OpenCoinStore(600);
  InventoryItemType bought = None;
  dialog.AfterCloseDo([&](InventoryItemType type) { bought = type; });
  map.Press("Rows/Row3/Buy");
  WaitForPurchase(map);
  EXPECT_EQ(Coins(), 200 + 1200);
  EXPECT_EQ(map.Front(), "PurchaseSuccessDialog");
  map.Press("Button");
  EXPECT_EQ(bought, InventoryItemType::Coins);
}

TEST_F(ShopTest, NothingCostsCoinsWhileTheDiskIsFull) {
  ::support::ExpectFailures(3);
  while (map.Run.Data->Lives.GetNumberOfLives() > 0) map.Run.Data->Lives.UseLife();
  map.Run.Data->Inventory.SetItemAmount(InventoryItemType::Coins, 1000, false, false);
  const auto buy = [&](const char* button, int price) {
    map.Step(100);  // until the dialog has opened
    const std::string dialog = map.Front();
    const int coins = Coins();
    map.Run.Data->Database.ExecuteQuery("pragma query_only = 1");
    map.Press(button);
    EXPECT_EQ(map.Front(), dialog);
    EXPECT_EQ(Coins(), coins);
    map.Run.Data->Database.ExecuteQuery("pragma query_only = 0");
    map.Press(button);
    map.Step(60);
    EXPECT_EQ(map.Front(), "");
    EXPECT_EQ(Coins(), coins - price);
  };
  DialogManager::Instance()->ShowDialog("EgoDialog1");
  buy("Buy", 0);  // the price depends on the level, and none is open
  OutOfLivesDialog::CreateAndShowOutOfLivesDialog(OutOfLivesDialog::Play);
  buy("Refill", 100);
  DialogManager::Instance()
      ->ShowDialog<BuyResourcesDialog>("BuyResourcesDialog")
      ->SetResourceItem(Hammer, {50, 2}, {});
  buy("Buy", 50);
}

// The game server may change its prices while a dialog is open.
TEST_F(ShopTest, PlayersPayThePriceThatIsShown) {
  for (int i = 0; i < 5; ++i) map.Run.Data->Lives.UseLife();
  OutOfLivesDialog::CreateAndShowOutOfLivesDialog(OutOfLivesDialog::Play);
  map.Step(60);
  SalesData::Life = Package{150, 5};
  EXPECT_EQ(map.Text("Refill/Group/Price"), "100");
  map.Press("Refill");
  EXPECT_EQ(Coins(), 200 - 100);

  const Package two{50, 2};
  DialogManager::Instance()
      ->ShowDialog<BuyResourcesDialog>("BuyResourcesDialog")
      ->SetResourceItem(Hammer, two, {});
  map.Step(60);
  EXPECT_EQ(map.Text("Count"), "x2");
  map.Press("Buy");
  EXPECT_EQ(map.Run.Data->Inventory.GetItemAmount(Hammer), 2);
  EXPECT_EQ(Coins(), 100 - two.CostInCoins);

  DialogManager::Instance()->ShowDialog("BuyCoinsDialog");
  map.Step(60);
  SalesData::Coins->clear();
  EXPECT_EQ(map.Text("Rows/Row3/Coins"), "1,200");
  map.Press("Rows/Row3/Buy");
  WaitForPurchase(map);
  EXPECT_EQ(Coins(), 50 + 1200);
}

}  // namespace
}  // namespace game
