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

struct SimulatedStore {
  SimulatedStore() {
    BillingFacade::Simulated = true;
    NetworkHelper::Connected = true;
  }
};

// A shop with a simulated store, so that its offers can be bought.
struct ShopTest : testing::Test {
  ShopTest() { engine::Template::Find("Shell/LoadingScreen")->Instantiate(); }
  ~ShopTest() override { engine::ResetPerRun(); }

  static void SetBoughtBundle(int rank) {
    SimpleDbPropertyDao::Instance()->UpdateOrCreateValueByKey(KeyHighestBoughtPackage,
                                                              SalesData::Bundles[size_t(rank - 1)].BundleId);
  }
  // Returns the vertical positions of the visible offers, by product.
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
    map.Step(60);
    return *dialog;
  }
  int Coins() const { return map.Run.Data->Inventory.GetItemAmount(InventoryItemType::Coins); }

  SimulatedStore store;
  MapFixture map{{.LevelsWon = 4}};
};

void ExpectHeights(const std::map<std::string, float>& shown, const std::map<std::string, float>& expected) {
  ASSERT_EQ(shown.size(), expected.size());
  for (const auto& [product, height] : expected) {
    ASSERT_TRUE(shown.contains(product)) << product;
    EXPECT_NEAR(shown.at(product), height, 0.001) << product;
  }
}

TEST_F(ShopTest, OffersDependOnEarlierPurchases) {
  const auto open = [this](int needed) {
    const auto shown = VisibleOffers(*OpenDialog(needed).CurrentBundleContent);
    DialogManager::Instance()->CloseCurrentDialog();
    map.Step(5);
    return shown;
  };
  ExpectHeights(open(0), {{"bundle2", -0.5f}, {"bundle7", -5.55f}, {"2", -10.6f}, {"5", -11.95f}});
  ExpectHeights(open(600), {{"bundle13", -0.5f}, {"bundle25", -5.55f}, {"20", -11.95f}, {"10", -10.6f}});
  ExpectHeights(open(5000), {{"bundle100", -0.5f}, {"80", -5.55f}});
  ExpectHeights(open(9000), {});
  SetBoughtBundle(6);
  ExpectHeights(open(0),
                {{"bundle100", -0.5f}, {"bundle50", -5.55f}, {"2", -10.6f}, {"40", -11.95f}, {"80", -13.3f}});
  SetBoughtBundle(3);
  BundleContent& content = *OpenDialog().CurrentBundleContent;
  ExpectHeights(VisibleOffers(content),
                {{"bundle25", -0.5f}, {"bundle13", -5.55f}, {"2", -10.6f}, {"10", -11.95f}, {"20", -13.3f}});
  EXPECT_NEAR(content.MoreOffersButton->Position().y, -15.65, 0.001);
  map.Tap(engine::Vec2(content.MoreOffersButton->WorldPosition()));
  map.Step(60);
  EXPECT_EQ(VisibleOffers(content).size(), 11u);
}

TEST_F(ShopTest, WithoutAStoreAMessageSaysThatTheShopOpensLater) {
  BillingFacade::Simulated = false;
  map.Pages().SlideToPosition(-2);
  map.Step(60);
  const std::string row = "Pages/Shop/Content/Offers/List/Rows/bundle/Price";
  map.Tap(row);
  EXPECT_FALSE(TessaryBillingHelper::PurchaseInProgress());
  EXPECT_EQ(map.TextAt("Toast/Message/Text"), engine::Term("ComingSoon"));
  EXPECT_EQ(map.TextAt(row + "/Text"), SalesData::DefaultPrices.at("net.quintera.brisklet.bundle2"));
}

TEST_F(ShopTest, CoinsFlyFromThePageToTheirCounter) {
  map.Pages().SlideToPosition(-2);
  map.Step(60);
  BundleContent& content = *map.At("Pages/Shop/Content/Offers").Get<BundleContent>();
  EXPECT_EQ(VisibleOffers(content).size(), 12u);
  map.Tap("Pages/Shop/Content/Offers/List/Rows/bundle/Price");
  for (int i = 0; i < 60 * 8; ++i, map.Step()) ASSERT_EQ(map.TextAt("TopPanel/Coins/Text"), "200") << i;
  EXPECT_EQ(Coins(), 400);
  EXPECT_EQ(VisibleOffers(content).size(), 11u) << "no bundle for beginners any more";
  EXPECT_EQ(map.Front(), "PurchaseSuccessDialog");
  EXPECT_EQ(map.TextAt("TopPanel/Coins/Text"), "200");
  map.Press("Button");
  map.Step(60 * 5);
  EXPECT_EQ(map.TextAt("TopPanel/Coins/Text"), "400");
}

TEST_F(ShopTest, InCashModeNoUnlimitedLivesAreSold) {
  map.Run.Data->Lives.SetDefaultData(3, 600);
  const auto shown = VisibleOffers(*OpenDialog().CurrentBundleContent);
  EXPECT_EQ(shown.size(), 4u);
  SetBoughtBundle(6);
  DialogManager::Instance()->CloseCurrentDialog();
  map.Step(5);
  BundleContent& content = *OpenDialog().CurrentBundleContent;
  ExpectHeights(VisibleOffers(content),
                {{"bundle13", -0.5f}, {"bundle7", -5.55f}, {"2", -10.6f}, {"40", -11.95f}, {"80", -13.3f}});
  content.ShowAllOffers(false);
  EXPECT_EQ(VisibleOffers(content).size(), 8u);
}

TEST(ShopPrices, AreShownAsSoonAsTheStoreSendsThem) {
  const support::TemporaryFolder folder;
  DeviceStore store(folder.Path() / "store");
  store.CanConnect = false;
  MapFixture map({.LevelsWon = 4});
  const auto price = [&] { return map.TextAt("Pages/Shop/Content/Offers/List/Rows/bundle/Price/Text"); };
  map.Step(60);
  EXPECT_EQ(price(), SalesData::DefaultPrices.at("net.quintera.brisklet.bundle2"));
  store.CanConnect = true;
  map.Pages().SlideToPosition(-2);
  map.Step(60);
  EXPECT_EQ(price(), "1.99 <size=78%>€</size>");
  NetworkHelper::Connected = true;
  map.Tap("Pages/Shop/Content/Offers/List/Rows/bundle/Price");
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
  for (const float extend : {2.0f, -1.0f}) {
    sizer.CenterPanelExtend = extend;
    sizer.OnResize(10.24f);
    EXPECT_FLOAT_EQ(area.Size.y, 13.34955f + std::max(extend, 0.0f));
    EXPECT_FLOAT_EQ(area.Host().Position().y, -extend / 2);
    EXPECT_NEAR(content.ScrollController->Content->Position().y, firstRow, 0.01);
    EXPECT_EQ(VisibleOffers(content).size(), 12u) << "old rows must be removed";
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

TEST_F(ShopTest, TheDialogReportsThePurchase) {
  BundleShopDialog& dialog = OpenDialog();
  std::string result;
  dialog.AfterCloseDo(
      [&](InventoryItemType type, bool bundle) { result = std::string(Name(type)) + (bundle ? "!" : ""); });
  NetworkHelper::Connected = false;
  const auto buy = [&] { map.Tap(engine::Vec2(map.Part("Offers/List/Rows/bundle/Price").WorldPosition())); };
  buy();
  map.Step(60);
  EXPECT_TRUE(map.Part("Offline").Active());
  engine::Input::Instance().ReportBack();
  map.Step(2);
  EXPECT_FALSE(map.Part("Offline").Active());
  EXPECT_EQ(map.Front(), "BuyCoinsBundleDialog") << "the shop must stay open";
  NetworkHelper::Connected = true;
  buy();
  buy();
  const auto coverShop = [&] {
    map.Run.Dialogs.ShowDialog("CrownRushInfoDialog");
    map.Step(60);
    map.Run.Dialogs.CloseCurrentDialog();
    map.Step(60);
  };
  coverShop();
  map.Step(60 * 8);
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
  for (const auto& [rank, needed] : {std::pair{0, 0}, {3, 2100}, {4, 1100}}) {
    if (rank > 0) SetBoughtBundle(rank);
    const engine::Vec2 more(OpenDialog(needed).CurrentBundleContent->MoreOffersButton->WorldPosition());
    map.Tap(more);
    for (const float x : {0.5f, 1.5f}) {
      map.Step(22);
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
  map.Pages().SlideToPosition(-2);
  map.Step(60);
  for (int purchase = 0; purchase < 2; ++purchase) {
    map.Tap("Pages/Shop/Content/Offers/List/Rows/bundle/Price");
    refuse();
    ASSERT_EQ(map.Front(), "PurchaseFailedDialog");
    map.Press("Button");
    map.Step(60);
  }
  const VerticalScrollController& list = *OpenDialog().CurrentBundleContent->ScrollController;
  for (int purchase = 0; purchase < 2; ++purchase) {
    map.Press("Offers/List/Rows/bundle/Price");
    refuse();
    map.Press("Failed/Button");
    EXPECT_FALSE(list.IsLocked());
  }
  map.Press("Top/Close");
  EXPECT_EQ(map.Front(), "");
}

TEST_F(ShopTest, TheResultIsShownEvenIfTheMapHasToBeReloaded) {
  map.Pages().SlideToPosition(-2);
  map.Step(60);
  map.Tap("Pages/Shop/Content/Offers/List/Rows/bundle/Price");
  GameReloader::ReloadMap();
  map.Step(60 * 8);
  EXPECT_EQ(map.Front(), "PurchaseSuccessDialog");
}

TEST(Shop, AcceptsTapsAgainIfTheResultOfAPurchaseIsUnknown) {
  const support::TemporaryFolder folder;
  DeviceStore store(folder.Path() / "store");
  MapFixture map({.LevelsWon = 4});
  engine::Template::Find("Shell/LoadingScreen")->Instantiate();
  NetworkHelper::Connected = true;
  map.Pages().SlideToPosition(-2);
  map.Step(60);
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
  map.Tap("Pages/Shop/Content/Offers/List/Rows/bundle/Price");
  expectUnknownResult(*map.At("Pages/Shop/Content/Offers").Get<BundleContent>());
  auto* dialog = DialogManager::Instance()->ShowDialog<BundleShopDialog>("BuyCoinsBundleDialog");
  map.Step(60);
  map.Press("Offers/List/Rows/bundle/Price");
  EXPECT_FALSE(dialog->IsInteractive()) << "the player must see the result";
  expectUnknownResult(*dialog->CurrentBundleContent);
  map.Press("Top/Close");
  EXPECT_EQ(map.Front(), "");
}

TEST_F(ShopTest, GoodsArriveEvenIfTheShopHasClosed) {
  map.Pages().SlideToPosition(-2);
  map.Step(60);
  map.Tap("Pages/Shop/Content/Offers/List/Rows/bundle/Price");
  map.Loop.LoadScene("NewMapScene");
  map.Step(60 * 8);
  EXPECT_EQ(map.TextAt("TopPanel/Coins/Text"), "400");
  OpenDialog();
  map.Press("Offers/List/Rows/bundle/Price");
  map.Run.Dialogs.ClearAll(false);
  map.Step(60 * 8);
  EXPECT_EQ(map.TextAt("TopPanel/Coins/Text"), "900");
  EXPECT_EQ(map.Front(), "");
}

TEST_F(ShopTest, BothShopsPlayASoundForBoughtCoins) {
  support::RecordingSound sound;
  engine::Node::Make("AudioManager").Add<AudioManager>();
  const auto buy = [&](std::string_view price) {
    map.Press(price);
    sound.Log();
    map.Step(60 * 8);
    return sound.Log();
  };
  OpenDialog();
  EXPECT_EQ(buy("Offers/List/Rows/bundle/Price"), "level_win_coin_reward");
  map.Press("Success/Button");
  DialogManager::Instance()->ShowDialog("BuyCoinsDialog");
  map.Step(60);
  EXPECT_EQ(buy("Rows/Row3/Buy"), "level_win_coin_reward");
}

TEST_F(ShopTest, TheCoinStoreLeavesOutPacksThatAreTooSmall) {
  const auto open = [this](int needed) {
    auto* dialog = DialogManager::Instance()->ShowDialog<BuyCoinsDialog>("BuyCoinsDialog");
    dialog->DoNotDisplayUnder(needed);
    map.Step(60);
    return dialog;
  };
  const auto count = [](const BuyCoinsDialog& dialog) {
    return std::ranges::count_if(dialog.RowLines, [](const auto& row) { return row->Active(); });
  };
  EXPECT_EQ(count(*open(100)), 6);
  DialogManager::Instance()->CloseCurrentDialog();
  EXPECT_EQ(count(*open(300)), 5);
  DialogManager::Instance()->CloseCurrentDialog();
  SalesData::Coins->resize(4);
  BuyCoinsDialog& dialog = *open(600);
  EXPECT_EQ(count(dialog), 2);
  InventoryItemType bought = None;
  dialog.AfterCloseDo([&](InventoryItemType type) { bought = type; });
  map.Press("Rows/Row3/Buy");
  map.Step(60 * 8);
  EXPECT_EQ(Coins(), 1400);
  EXPECT_EQ(map.Front(), "PurchaseSuccessDialog");
  map.Press("Button");
  EXPECT_EQ(bought, InventoryItemType::Coins);
}

TEST_F(ShopTest, NothingCostsCoinsWhileTheDiskIsFull) {
  ::support::ExpectFailures(3);
  while (map.Run.Data->Lives.GetNumberOfLives() > 0) map.Run.Data->Lives.UseLife();
  map.Run.Data->Inventory.SetItemAmount(InventoryItemType::Coins, 1000, false, false);
  const auto buy = [&](const char* button, int price) {
    map.Step(100);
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
  EXPECT_EQ(Coins(), 100);

  const Package two{50, 2};
  DialogManager::Instance()
      ->ShowDialog<BuyResourcesDialog>("BuyResourcesDialog")
      ->SetResourceItem(Hammer, two, {});
  map.Step(60);
  EXPECT_EQ(map.Text("Count"), "x2");
  map.Press("Buy");
  EXPECT_EQ(map.Run.Data->Inventory.GetItemAmount(Hammer), 2);

  DialogManager::Instance()->ShowDialog("BuyCoinsDialog");
  map.Step(60);
  SalesData::Coins->clear();
  EXPECT_EQ(map.Text("Rows/Row3/Coins"), "1,200");
  map.Press("Rows/Row3/Buy");
  map.Step(60 * 8);
  EXPECT_EQ(Coins(), 1250);
}

}  // namespace
}  // namespace game
