// The gameplay scene: its start, and the change from one attempt to the next.
#include "board/level_builder.h"

#include "board/booster_tap_listener.h"
#include "board/cell.h"
#include "board/fall_manager.h"
#include "board/hint_manager.h"
#include "board/level.h"
#include "board/level_outcome.h"
#include "board/tap_listener.h"
#include "board/tessary_grid.h"
#include "data/inventory_helper.h"
#include "data/level_helper.h"
#include "data/user_id_helper.h"
#include "engine/clock.h"
#include "engine/collider.h"
#include "engine/fields.h"
#include "engine/files.h"
#include "engine/guard.h"
#include "engine/image.h"
#include "engine/label.h"
#include "engine/loop.h"
#include "engine/sprite.h"
#include "engine/template.h"
#include "items/item.h"
#include "items/item_resources_manager.h"
#include "levels/level_record.h"
#include "play/booster_manager.h"
#include "play/goals_banner_dialog.h"
#include "play/score_manager.h"
#include "play/settings_panel.h"
#include "play/shake_animation.h"
#include "play/tessary_top_panel.h"
#include "play/tutorial_base.h"
#include "play/tutorial_manager.h"
#include "play/win_chars_animation.h"
#include "play/win_logo_animation.h"
#include "shell/log_manager.h"
#include "shell/object_pool.h"
#include "ui/audio_manager.h"
#include "ui/camera_sizer.h"
#include "ui/dialog_manager.h"
#include "ui/tessary_scene_manager.h"
#include "ui/toast_manager.h"

namespace game {
namespace {

const engine::Register<LevelBuilder> registered{"LevelBuilder"};

// Number of flying pieces that are created in advance.
constexpr int CollectPoolSize = 80, BlasterCollectPoolSize = 10;

// Uses the downloaded marketing picture as the background, if there is one.
void ShowMarketingPicture(engine::Sprite& background) {
  const engine::Files& files = engine::Files::Current();
  const auto file = files.Read(files.DataFolder() / MarketingPictureFile);
  auto image = file ? engine::Image::DecodeUntrusted(*file) : std::nullopt;
  if (!image) return;
  background.Size = background.DrawnSize();  // the new picture gets the size of the old one
  background.Picture = engine::Picture::FromImage("marketing", std::move(*image));
}

// Shows an error message as soon as the next scene can display it.
engine::Routine ShowStartError() {
  co_await engine::Until([] { return !TessarySceneManager::IsInLoading() && ToastManager::Instance(); });
  ToastManager::ShowTerm("Error_TryAgain");
}

}  // namespace

void LevelBuilder::Describe(engine::Fields& fields) {
  fields("NewMapBackgroundImage", NewMapBackgroundImage);
  fields("CurrentCameraSizer", CurrentCameraSizer);
  fields("CurrentTopPanel", CurrentTopPanel);
  fields("ShakePanels", ShakePanels);
  fields("WinLogoAnimation", WinLogoAnimation);
  fields("WinCharsAnimation", WinCharsAnimation);
  fields("TapToSkipText", TapToSkipText);
  fields("TapToSkipCollider", TapToSkipCollider);
  fields("CellTemplate", CellTemplate);
  fields("TutorialManagerTemplate", TutorialManagerTemplate);
  fields("GenericCollectItem", GenericCollectItem);
  fields("BlasterItemCollectAnimation", BlasterItemCollectAnimation);
  fields.Action("TapToSkip", [this] { TapToSkip(); });
}

Level* LevelBuilder::ActiveLevel() { return _activeLevel->Get(); }
Level* LevelBuilder::CurrentLevel() const { return _currentLevel.Get(); }
void LevelBuilder::OnCellTapped(Cell& cell) { cell.CurrentGrid->UserPerfomedTouchOnCell(&cell); }

void LevelBuilder::Open(Attempt attempt) {
  OpenedAttempt = std::move(attempt);
  TessarySceneManager::Load(Scenes::GamePlay);
}

void LevelBuilder::Reset() {
  OpenedAttempt = Attempt{.LevelNo = LevelHelper::Instance()->GetHighestLevelUserWon()};
  *LastLevel = {};
}

// --- The scene ---

void LevelBuilder::OnCreated() {
  BackgroundAssetsLoaded = false;
  _loadingScreen = TessarySceneManager::HoldLoadingScreen();
  PrepareTapToSkip();
  if (!NewMapBackgroundImage) return;
  constexpr const char* leagueBackground = "backgrounds/level_000";
  constexpr const char* normalBackground = "backgrounds/level_001";
  NewMapBackgroundImage->Picture =
      engine::Picture(OpenedAttempt->IsLeague() ? leagueBackground : normalBackground);
  if (OpenedAttempt->IsForMarketing) ShowMarketingPicture(*NewMapBackgroundImage);
}

void LevelBuilder::OnStart() { StartRoutine(StartLevel()); }

engine::Routine LevelBuilder::StartLevel() {
  _currentLevelMetaData = LoadLevelRecord(OpenedAttempt->LevelNo, OpenedAttempt->DownloadedFile);
  if (!_currentLevelMetaData) {
    ReturnToMap();
    co_return;
  }
  SceneCreatedSetups();
  if (!BeginAttempt(*OpenedAttempt)) co_return;
  if (CurrentCameraSizer) CurrentCameraSizer->Resized.Subscribe(*this, [this] { OnWindowResized(); });

  co_await engine::NextFrame();
  co_await engine::Until([this] { return _levelStartHolds.IsFree(); });
  ReleaseLoadingScreen();
  PlaceTapToSkip();
  _currentLevel->Attempt.ReadyTime = engine::Clock::Current().LocalSeconds();
}

// Called when the window has been resized, after the panels and the board have moved. Updates all stored
// positions.
void LevelBuilder::OnWindowResized() {
  for (const auto& panel : ShakePanels) ShakeAnimation::UpdateRestPosition(*panel);
  if (const Level* level = CurrentLevel())
    for (Cell* cell : level->CurrentGrid->WalkOnAll()) cell->FreezePosition();
  PlaceTapToSkip();
}

void LevelBuilder::ReleaseLoadingScreen() {
  BackgroundAssetsLoaded = true;
  _loadingScreen.Release();
}

// Loads everything that all attempts in this scene need.
void LevelBuilder::SceneCreatedSetups() {
  ReadLevelMoveABData();
  // These pieces can appear in every level. Cubes of all colours share the resources of the first colour.
  using enum ItemType;
  for (const ItemType type : {RocketAndBomb, DiscoBallAndBomb, DiscoBallAndRocket, DoubleDiscoBall,
                              DoubleBomb, DoubleRocket, Bomb, Rocket, DiscoBall, SolidColor1, Bubble})
    ItemResourcesManager::Instance()->InitItem(type);
  if (GenericCollectItem) ObjectPool::Current().CreatePool(*GenericCollectItem, CollectPoolSize);
}

void LevelBuilder::OnDestroyed() {
  _activeLevel = nullptr;
  AudioManager::StopSong();
}

// --- Attempts ---

// Starts an attempt, which costs a life. If that fails, returns to the map, and the attempt costs nothing.
bool LevelBuilder::BeginAttempt(Attempt attempt) {
  attempt.UserId = UserIdHelper::Instance()->UserId;
  OnLevelStarted(attempt);
  if (engine::RunGuarded("LevelBuilder", [&] { SceneReloadedSetups(attempt); })) return true;
  _activeLevel = nullptr;
  CancelAttempt(attempt);
  ReturnToMap();
  return false;
}

void LevelBuilder::ReturnToMap() {
  ReleaseLoadingScreen();  // completes the change to this scene, so that the next change can begin
  TessarySceneManager::Load(Scenes::Map);
  engine::Loop::Instance()->ApplicationHost().StartRoutine(ShowStartError());
}

// Builds the board for a new attempt, and resets the rest of the scene.
void LevelBuilder::SceneReloadedSetups(const Attempt& attempt) {
  _musicStarted = false;
  AudioManager::StopStinger();
  ReplaceContainers();
  CreateAndSetCurrentLevel(attempt);
  Level& level = *_currentLevel;
  if (!AreThereAvailableMatches(level)) {
    LogManager::Debug(LogTags::LevelBuilder, "!! There is no match at the grid. Trying to create one");
    TryCreateAMatch(level);
  }
  ResetScene(level);
  ShowGoalsBanner();
  StartRoutine(PlayIntroMusic());
  OnLevelReady(level.Outcome());
}

// Removes the old board and creates the parent nodes for a new one. The old pieces return to their pools
// first. Afterwards, all references to the old attempt are null, so none of its tweens can affect the new
// one.
void LevelBuilder::ReplaceContainers() {
  if (Level* old = CurrentLevel()) old->DropHolds();
  if (_cellContainer) {
    for (Item* item : _cellContainer->GetAllInChildren<Item>(true)) RecycleItem(*item);
    _cellContainer->SetActive(false);
    _cellContainer->Destroy();
    _cellContainer->InvalidateAllRefs();
  }
  ObjectPool& pool = ObjectPool::Current();
  for (const engine::Template* flight : {GenericCollectItem, BlasterItemCollectAnimation})
    if (flight) pool.RecycleAll(*flight);
  ItemResourcesManager::Instance()->RecycleAll();
  _activeLevel = nullptr;
  _currentLevel = nullptr;
  _cellContainer = engine::Node::Make("CellContainer", &Host());
  _itemContainer = engine::Node::Make("ItemContainer", &*_cellContainer);
}

void LevelBuilder::RecycleItem(Item& item) {
  if (item.Host().Destroyed()) return;
  engine::RunGuarded("Preparing items on reload", [&] { item.OnBeforeRemove(); });
  ObjectPool::Current().Recycle(item.Host());
}

// Resets everything in the scene that belongs to a single attempt.
void LevelBuilder::ResetScene(Level& level) {
  const auto isThere = [&](ItemType type) { return level.ItemCounts[size_t(Index(type))] > 0; };
  if ((isThere(ItemType::Blaster) || isThere(ItemType::Wall)) && BlasterItemCollectAnimation)
    ObjectPool::Current().CreatePool(*BlasterItemCollectAnimation, BlasterCollectPoolSize);
  if (CurrentTopPanel) CurrentTopPanel->SceneReloadedSetups(level);
  if (auto* taps = TapListener::Instance()) {
    taps->ResetCount(level);
    taps->Host().SetActive(true);
  }
  if (auto* taps = BoosterTapListener::Instance()) {
    taps->ResetCount(level);
    taps->Host().SetActive(false);
  }
  if (auto* hints = HintManager::Instance()) hints->SceneReloadedSetups(level);
  if (auto* falls = FallManager::Instance()) falls->SceneReloadedSetups(level);
  if (auto* score = ScoreManager::Instance()) score->SceneReloadedSetups(level);
  if (auto* boosters = BoosterManager::Instance()) boosters->SceneReloadedSetups();
  if (auto* panel = SettingsPanel::Instance()) panel->EnableBottomPanel();
}

// Shows the goals. Play begins when the banner has closed, or immediately if dialogs aren't available.
void LevelBuilder::ShowGoalsBanner() {
  auto* dialogs = DialogManager::Instance();
  auto* banner =
      dialogs ? dialogs->ShowDialog<GoalsBannerDialog>("GoalsBannerDialog", {.ShowLighterBackground = true})
              : nullptr;
  if (!banner) return OnBannerClosed();
  banner->PrepareGoals(_currentLevel->Goals);
  banner->AfterExit([this] { OnBannerClosed(); });
}

void LevelBuilder::OnBannerClosed() {
  PlayMusic();
  const Attempt& attempt = _currentLevel->Attempt;
  std::unique_ptr<TutorialBase> tutorial;
  if (!attempt.IsDownloadedTest()) tutorial = TutorialManager::GetTutorialForLevel(attempt.LevelNo);
  std::vector<Cell*> tutorialCells;  // special items avoid them even if the tutorial isn't shown
  if (tutorial) tutorialCells = CellsAt(*_currentLevel->CurrentGrid, tutorial->ReservedCells());

  const bool showsTutorial = tutorial && !attempt.IsLeague() &&
                             (!_currentLevel->HasWonBefore || TutorialManager::ForceShowTutorials);
  if (showsTutorial) PlayTutorial(std::move(tutorial));
  PopulateSelectedPreLevelItems(std::move(tutorialCells), showsTutorial);
}

void LevelBuilder::PlayTutorial(std::unique_ptr<TutorialBase> tutorial) {
  engine::Node& node = TutorialManagerTemplate->Instantiate(&*_cellContainer, {0, 0, 0});
  node.Get<TutorialManager>()->Init(*this, std::move(tutorial));
}

// --- Music ---

engine::Routine LevelBuilder::PlayIntroMusic() {
  co_await engine::Seconds(0.92f + 2.95f);
  co_await engine::Until([] { return !TessarySceneManager::IsInLoading(); });
  PlayMusic();
}

void LevelBuilder::PlayMusic() {
  if (std::exchange(_musicStarted, true)) return;
  AudioManager::IncreaseSongCounter();
  AudioManager::PlaySong();
}

// --- Retries ---

void LevelBuilder::RetryLevel(std::vector<ItemType> specialItems) {
  const bool spentAllMoves = _currentLevel->EgoDialogIndex > 0;
  Attempt attempt = _currentLevel->Attempt;
  attempt.StartType = Attempt::Retry;
  attempt.SpecialItems = std::move(specialItems);
  if (FallManager::AreThereActiveAnimations() || FallManager::AreFallsBlocked())
    StartRoutine(RetryWhenSettled(std::move(attempt)));
  else
    BeginAttempt(std::move(attempt));
  LevelRetried(spentAllMoves);
}

// Shows a loading screen until nothing on the board moves any more, then starts the attempt.
engine::Routine LevelBuilder::RetryWhenSettled(Attempt attempt) {
  constexpr float pollInterval = 0.1f;
  constexpr float delayAfterMovement = 1.1f;
  TessarySceneManager::ShowLoading(RandomLevelHint());
  engine::Hold silence = AudioManager::MuteFx();
  AudioManager::ForceStopAll();
  co_await engine::Seconds(pollInterval);
  const bool wasMoving = FallManager::AreThereActiveAnimations();
  while (FallManager::AreThereActiveAnimations() || FallManager::AreFallsBlocked())
    co_await engine::Seconds(pollInterval);
  if (wasMoving) co_await engine::Seconds(delayAfterMovement);
  TessarySceneManager::HideLoading();
  silence.Release();
  BeginAttempt(std::move(attempt));
}

}  // namespace game
