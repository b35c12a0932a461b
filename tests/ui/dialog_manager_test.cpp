// The stack of dialogs, and the dark overlay behind them.
#include <gtest/gtest.h>

#include <fstream>

#include "app/game_run.h"
#include "engine/collider.h"
#include "engine/mesh.h"
#include "engine/template.h"
#include "engine/tween.h"
#include "shell/camera_helper.h"
#include "support/assets_folder.h"
#include "support/dialog_driver.h"
#include "support/dialog_scene.h"
#include "support/expect_failures.h"
#include "ui/dialog_library.h"
#include "ui/event_based_button.h"
#include "ui/generic_message_dialog.h"
#include "ui/loading_screen_displayer.h"
#include "ui/sprite_button_listener.h"
#include "ui/vertical_scroll_controller.h"

namespace game {
namespace {

constexpr engine::Vec2 OutsideMessages{0, -5};  // below NoConnectionDialog

class DialogManagerTest : public testing::Test {
 protected:
  DialogManagerTest() { support::OpenDialogScene(); }
  ~DialogManagerTest() override { engine::Camera::SetWindowSize({1080, 1920}); }

  // Shows these dialogs one after the other.
  void Show(std::initializer_list<const char*> names, DialogOptions options = {}) {
    for (const char* name : names) {
      dialogs.ShowDialog(name, options);
      driver.Step();
    }
  }
  // Closes all dialogs one by one, and returns their names in the order of closing.
  std::string CloseAll() {
    std::string order;
    for (; dialogs.GetActiveDialog(); driver.Step()) {
      order += driver.Front() + " ";
      dialogs.CloseCurrentDialog();
    }
    return order;
  }
  float OverlayAlpha() const { return DialogLibrary::Instance()->DialogBackground->Color.A; }
  // Waits until the dark overlay is at rest, and returns its alpha.
  float FinalOverlayAlpha() const {
    driver.Step(30);
    return OverlayAlpha();
  }

  engine::MemoryFiles files;
  engine::Loop loop;
  GameRun run;
  DialogManager& dialogs = run.Dialogs;
  DialogDriver driver;
};

TEST_F(DialogManagerTest, TheLastWaitingDialogReturnsFirst) {
  Show({"QuitDialog"});
  Show({"NoConnectionDialog", "MoreLevelsDialog"}, {.ShowAfterActiveIsClosed = true});
  EXPECT_EQ(driver.Front(), "QuitDialog");
  Show({"SettingsDialog"});
  EXPECT_EQ(CloseAll(), "SettingsDialog QuitDialog MoreLevelsDialog NoConnectionDialog ");
  EXPECT_FALSE(DialogManager::AreThereActiveDialogs());
  EXPECT_EQ(FinalOverlayAlpha(), 0);
}

TEST_F(DialogManagerTest, TheSecondDialogInAFrameCoversTheFirst) {
  Dialog* first = dialogs.ShowDialog("QuitDialog");
  dialogs.ShowDialog("SettingsDialog");
  EXPECT_FALSE(first->Host().Active());
  driver.WaitForDialog("SettingsDialog");
  dialogs.CloseDialog(first);  // does nothing, because it isn't in front
  EXPECT_EQ(CloseAll(), "SettingsDialog QuitDialog ");
}

TEST_F(DialogManagerTest, ADialogThatIsCoveredWhileOpeningKeepsItsSize) {
  Dialog* first = dialogs.ShowDialog("SettingsDialog");
  const float scale = first->Host().Scale().x;
  const auto isTooLarge = [&] { return first->Host().Scale().x > scale + 0.01f; };
  for (int times = 0; times < 5; ++times) {
    ASSERT_TRUE(driver.StepUntil(isTooLarge)) << "an opening dialog grows a little beyond its size";
    Show({"QuitDialog"});
    dialogs.CloseCurrentDialog();
  }
  driver.WaitForDialog("SettingsDialog");
  EXPECT_FLOAT_EQ(first->Host().Scale().x, scale);
}

// Rotating the screen skips the rest of the opening animation. The league's ranking then closes itself,
// because it has no list to show.
TEST_F(DialogManagerTest, ADialogMayCloseItselfWhenTheScreenRotates) {
  dialogs.ShowDialog("CLLeaderboardDialog");
  driver.Step(10);  // it is still opening
  engine::Camera::SetWindowSize({1536, 2048});
  driver.Step();
  EXPECT_EQ(driver.Front(), "");
}

// EgoDialog1 slides out so slowly that the second dialog opens in the meantime.
TEST_F(DialogManagerTest, ADialogThatOpensWhileAnotherSlidesOutKeepsTheDarkOverlay) {
  Show({"EgoDialog1"});
  driver.WaitForDialog("EgoDialog1");
  dialogs.CloseCurrentDialog();
  driver.Step(5);
  Show({"NoConnectionDialog"});
  ASSERT_TRUE(loop.FindRoot("EgoDialog1")) << "the first dialog must still be sliding out";
  ASSERT_TRUE(driver.StepUntil([&] { return !loop.FindRoot("EgoDialog1"); }));
  driver.WaitForDialog("NoConnectionDialog");
  EXPECT_TRUE(DialogManager::AreThereActiveDialogs());
  EXPECT_FLOAT_EQ(OverlayAlpha(), 0.8f);
  driver.Press("Button");
  EXPECT_EQ(driver.Front(), "");
}

// QuitDialog would appear as soon as EgoDialog1 has slid out, but is covered before that.
TEST_F(DialogManagerTest, ADialogCoveredBeforeItWasVisibleStaysHidden) {
  Show({"EgoDialog1"});
  driver.WaitForDialog("EgoDialog1");
  Show({"QuitDialog"});
  driver.Step(5);
  Show({"NoConnectionDialog"});
  const engine::Node& offer = *loop.FindRoot("EgoDialog1");
  ASSERT_TRUE(driver.StepUntil([&] { return offer.WorldPosition().x > CameraHelper->Width; }));
  driver.WaitForDialog("NoConnectionDialog");
  EXPECT_FALSE(loop.FindRoot("QuitDialog")->Active());
  EXPECT_EQ(CloseAll(), "NoConnectionDialog QuitDialog EgoDialog1 ");
}

TEST_F(DialogManagerTest, ADisabledButtonStaysDisabled) {
  Show({"QuitDialog"});
  driver.WaitForDialog("QuitDialog");
  driver.Part("Yes").Get<engine::BoxCollider>()->SetEnabled(false);
  Show({"NoConnectionDialog"});
  dialogs.CloseCurrentDialog();
  driver.WaitForDialog("QuitDialog");
  EXPECT_FALSE(driver.Part("Yes").Get<engine::BoxCollider>()->Enabled());
  driver.Press("Close");
  EXPECT_EQ(driver.Front(), "");
}

TEST_F(DialogManagerTest, OnlyListsOfTheDialogInFrontScroll) {
  Show({"QuitDialog"});
  engine::Node& field = engine::Template::Find("Kit/list")->Instantiate(&dialogs.GetActiveDialog()->Host());
  VerticalScrollController& list = *field.Find("Rows")->Get<VerticalScrollController>();
  Show({"NoConnectionDialog"}, {.ShowAfterActiveIsClosed = true});
  EXPECT_FALSE(list.IsLocked()) << "the other dialog waits behind this one";
  Show({"SettingsDialog"});
  list.SetContentSize(50, true);
  EXPECT_TRUE(list.IsLocked()) << "even if it gets new rows";
  dialogs.CloseCurrentDialog();
  EXPECT_FALSE(list.IsLocked());
  Show({"SettingsDialog"});
  dialogs.ClearAll(false);
  EXPECT_FALSE(list.IsLocked()) << "the lists of the scene must work again";
}

TEST_F(DialogManagerTest, AnExceptionWhileClosingDoesNotAffectOtherDialogs) {
  Show({"QuitDialog"});
  auto* failing = dialogs.ShowDialog<GenericMessageDialog>("MoreLevelsDialog");
  failing->ActionToPerformOnClose = [] { throw std::runtime_error("on purpose"); };
  support::ExpectFailures(1);
  dialogs.CloseCurrentDialog();
  EXPECT_EQ(CloseAll(), "QuitDialog ");
}

TEST_F(DialogManagerTest, ADialogWhosePreparationFailsCanBeClosed) {
  struct Failing : SimpleDialog {
    void DialogCreated() override {
      SimpleDialog::DialogCreated();
      throw std::runtime_error("on purpose");
    }
  };
  static const engine::Register<Failing> registered{"FailingDialog"};
  {
    const support::AssetsFolder own;
    std::filesystem::create_directories(own.Path() / "templates/Dialogs");
    std::ofstream(own.Path() / "templates/Dialogs/FailingDialog.json")
        << R"({ "active": false, "components": { "FailingDialog": {} } })";
    support::ExpectFailures(1);
    Show({"FailingDialog"});
  }
  EXPECT_EQ(CloseAll(), "FailingDialog ");
  EXPECT_EQ(FinalOverlayAlpha(), 0);
}

TEST_F(DialogManagerTest, ARemovedWaitingDialogStillNotifiesItsOpener) {
  Show({"QuitDialog"});
  bool notified = false;
  dialogs.ShowDialog<GenericMessageDialog>("MoreLevelsDialog", {.ShowAfterActiveIsClosed = true})
      ->ActionToPerformOnClose = [&] { notified = true; };
  dialogs.ClearStackWithoutAnimation();
  EXPECT_TRUE(notified);
  driver.WaitForDialog("QuitDialog");
  EXPECT_GT(OverlayAlpha(), 0) << "the other dialog is still open";
  EXPECT_EQ(CloseAll(), "QuitDialog ");
}

TEST_F(DialogManagerTest, CloseAllLeavesNoDialogAndNotifiesAllOpeners) {
  int notified = 0;
  for (const char* name : {"MoreLevelsDialog", "NewLevelsDialog"})
    dialogs.ShowDialog<GenericMessageDialog>(name)->ActionToPerformOnClose = [&] { ++notified; };
  Show({"PrelevelDialog"});
  dialogs.CloseAll();
  EXPECT_EQ(FinalOverlayAlpha(), 0);
  EXPECT_EQ(notified, 2);
  EXPECT_FALSE(loop.FindRoot("PrelevelDialog")) << "this dialog would outlive a scene change";
  dialogs.ShowDialog<GenericMessageDialog>("MoreLevelsDialog")->ActionToPerformOnClose = [&] { ++notified; };
  dialogs.CloseAll();
  EXPECT_EQ(notified, 3) << "the opener of the dialog in front must be notified, too";
}

TEST_F(DialogManagerTest, ADialogOpenedWhileAnotherClosesIsShownBeforeWaitingOnes) {
  Show({"QuitDialog"});
  dialogs.ShowDialog<GenericMessageDialog>("MoreLevelsDialog")->ActionToPerformOnClose = [this] {
    dialogs.ShowDialog("SettingsDialog");
  };
  EXPECT_EQ(CloseAll(), "MoreLevelsDialog SettingsDialog QuitDialog ");
}

TEST_F(DialogManagerTest, OnlyCertainDialogsSurviveASceneChange) {
  Show({"QuitDialog", "SettingsDialog"});
  dialogs.ClearAll(false);
  driver.Step();
  EXPECT_FALSE(loop.FindRoot("QuitDialog") || loop.FindRoot("SettingsDialog"));
  Show({"PrelevelDialog"});
  dialogs.ClearAll(false);
  driver.Step();
  EXPECT_EQ(driver.Front(), "");
  EXPECT_FALSE(DialogManager::AreThereActiveDialogs());
  EXPECT_TRUE(loop.FindRoot("PrelevelDialog")->Active())
      << "the dialog must stay until the scene is unloaded";
}

TEST_F(DialogManagerTest, ButtonsWorkOnceTheDialogHasOpened) {
  dialogs.ShowDialog("NoConnectionDialog");
  driver.Press("Button");
  EXPECT_EQ(driver.Front(), "NoConnectionDialog") << "the dialog is still opening";
  driver.WaitForDialog("NoConnectionDialog");
  driver.Press("Panel");
  EXPECT_EQ(driver.Front(), "NoConnectionDialog") << "the panel isn't a button";
  driver.Tap(OutsideMessages);
  EXPECT_EQ(driver.Front(), "") << "a touch outside must close the dialog";
}

// The offer of more moves (EgoDialog1) takes longer to open than other dialogs, so the back key has to wait
// longer.
TEST_F(DialogManagerTest, TheBackKeyDoesNotCloseADialogBeforeThePlayerHasSeenIt) {
  const std::pair<const char*, int> openingFrames[] = {{"NoConnectionDialog", 15}, {"EgoDialog1", 50}};
  for (const auto& [name, frames] : openingFrames) {
    Show({name});
    int framesUntilClosed = 0;
    for (; framesUntilClosed < 100 && driver.Front() == name; ++framesUntilClosed) {
      engine::Input::Instance().ReportBack();
      driver.Step();
    }
    EXPECT_GT(framesUntilClosed, frames) << name;
    EXPECT_LT(framesUntilClosed, frames + 20) << name;
    ASSERT_TRUE(driver.StepUntil([] { return !DialogManager::AreThereActiveDialogs(); }));
  }
}

// A message opens while a tutorial is running. A tap outside the message must only close the message.
TEST_F(DialogManagerTest, ATapOutsideAMessageDoesNotReachWhatIsBehindIt) {
  engine::Node& dark =
      engine::Template::FromText("Dark", R"({ "tag": "DialogSpriteButton", "box": { "size": [100, 100] },
    "components": { "EventBasedButton": {} } })")
          ->Instantiate();
  int taps = 0;
  dark.Get<EventBasedButton>()->OnClick = engine::Action([&] { ++taps; });
  const engine::Hold onlyDialogs = SpriteButtonListener::BlockAllButDialogs();
  driver.Tap(OutsideMessages);
  EXPECT_EQ(taps, 1);
  Show({"NoConnectionDialog"});
  driver.WaitForDialog("NoConnectionDialog");
  driver.Tap(OutsideMessages);
  EXPECT_EQ(driver.Front(), "");
  EXPECT_EQ(taps, 1);
}

TEST_F(DialogManagerTest, ADialogThatOpensOverAPressedButtonKeepsItFromBeingClicked) {
  constexpr const char* button = R"({ "tag": "SpriteButton", "box": { "size": [100, 100] },
    "components": { "EventBasedButton": {} } })";
  int clicks = 0;
  engine::Template::FromText("Button", button)->Instantiate().Get<EventBasedButton>()->OnClick =
      engine::Action([&] { ++clicks; });
  for (const bool isCovered : {false, true}) {
    engine::Input::Instance().ReportTouch(0, engine::TouchPhase::Began, {});
    driver.Step();
    if (isCovered) Show({"NoConnectionDialog"});
    engine::Input::Instance().ReportTouch(0, engine::TouchPhase::Ended, {});
    driver.Step();
    EXPECT_EQ(clicks, 1) << (isCovered ? "the dialog covers the button" : "no dialog is open");
  }
}

TEST_F(DialogManagerTest, ADialogFitsAScreenThatRotatesWhileItOpens) {
  Show({"NoConnectionDialog"});
  driver.Step(3);
  engine::Camera::SetWindowSize({1920, 1080});
  driver.WaitForDialog("NoConnectionDialog");
  const engine::Node& shown = dialogs.GetActiveDialog()->Host();
  const float scale = shown.Scale().x;
  dialogs.RescaleDialogs();
  EXPECT_FLOAT_EQ(shown.Scale().x, scale);
}

TEST_F(DialogManagerTest, ADialogMovesToItsHeightForTheNewScreen) {
  engine::Camera::SetWindowSize({1920, 1080});
  driver.Step();
  Show({"PayPalDialog"});
  driver.WaitForDialog("PayPalDialog");
  const Dialog& dialog = *dialogs.GetActiveDialog();
  ASSERT_GT(dialog.OffsetY, dialog.IPadOffsetY) << "phones need more room for the keyboard";
  EXPECT_FLOAT_EQ(dialog.Host().WorldPosition().y, dialog.IPadOffsetY);
  engine::Camera::SetWindowSize({1080, 1920});
  driver.Step();
  EXPECT_FLOAT_EQ(dialog.Host().WorldPosition().y, dialog.OffsetY);
}

TEST_F(DialogManagerTest, DuringLoadingOnlyNewlyOpenedDialogsCanBeUsed) {
  engine::Template::Find("Shell/LoadingScreen")->Instantiate();
  Show({"QuitDialog"});
  driver.WaitForDialog("QuitDialog");
  LoadingScreenDisplayer::Instance()->ShowLoading(LoadingType::Loading);
  driver.Press("No");
  EXPECT_EQ(driver.Front(), "QuitDialog") << "the loading screen covers this dialog";
  Show({"NoConnectionDialog"});
  driver.WaitForDialog("NoConnectionDialog");
  driver.Press("Button");
  EXPECT_EQ(driver.Front(), "QuitDialog");
  driver.WaitForDialog("QuitDialog");
  driver.Press("No");
  EXPECT_EQ(driver.Front(), "QuitDialog") << "a dialog that returns is still covered";
}

// If these animations didn't pause, the screen would be redrawn in every frame while a dialog is open.
TEST_F(DialogManagerTest, EndlessAnimationsPauseBehindTheDarkOverlay) {
  engine::Node &pulse = engine::Node::Make("Pulse"), &flight = engine::Node::Make("Flight");
  const engine::Node& wheel = *engine::Template::Find("Kit/loading_wheel")->Instantiate().Find("Wheel");
  engine::ScaleTo(pulse, 2, 10).SetRepeats(-1);
  engine::MoveToX(flight, 2, 10);
  // Returns the names of the animations that move in the next frame.
  const auto moving = [&] {
    const float size = pulse.Scale().x, angle = wheel.Rotation().z, x = flight.Position().x;
    driver.Step();
    std::string names;
    if (pulse.Scale().x != size) names += "pulse ";
    if (wheel.Rotation().z != angle) names += "wheel ";
    if (flight.Position().x != x) names += "flight ";
    return names;
  };
  driver.Step(2);
  EXPECT_EQ(moving(), "pulse wheel flight ");
  Show({"QuitDialog"});
  driver.WaitForDialog("QuitDialog");
  EXPECT_EQ(moving(), "flight ");
  CloseAll();
  EXPECT_EQ(moving(), "pulse wheel flight ");
}

TEST_F(DialogManagerTest, TheDarkOverlayFadesFromItsCurrentAlpha) {
  DialogLibrary& library = *DialogLibrary::Instance();
  constexpr bool lighter = true;
  library.ShowDialogBackground(lighter);
  library.ShowDialogBackground(!lighter);
  EXPECT_FLOAT_EQ(FinalOverlayAlpha(), 0.2f) << "the dark overlay is already visible";
  library.HideDialogBackground();
  driver.Step(3);  // it is still fading out
  const float left = OverlayAlpha();
  EXPECT_GT(left, 0);
  library.ShowDialogBackground(!lighter);
  driver.Step();
  EXPECT_GT(OverlayAlpha(), left);
  EXPECT_FLOAT_EQ(FinalOverlayAlpha(), 0.8f);
}

}  // namespace
}  // namespace game
