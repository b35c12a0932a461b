// The scene in which developers test single levels.
#pragma once

#include <functional>
#include <string>
#include <string_view>
#include <vector>

#include "board/attempt.h"
#include "engine/component.h"
#include "engine/node.h"
#include "engine/object.h"
#include "engine/routine.h"
#include "levels/level_meta_data.h"
#include "ui/scenes.h"

namespace engine {
class Label;
}

namespace game {

class EventBasedSpriteButton;
class InputField;
class ValueSlider;

// Plays any level of the game's level pack and any downloaded level, opens the level editor, and changes the
// player's balances. The game only opens this scene in a trial (src/app/trial.h).
//
// Sources: level_loader_controller.cpp (levels), level_loader_downloads.cpp, level_loader_tools.cpp
// (balances, lives, switches).
class LevelLoaderController : public engine::Component {
 public:
  void Describe(engine::Fields& fields) override;
  void OnStart() override;
  void OnFrame() override;

  // --- Downloaded levels ---

  void NextLevel() { SelectDownloadedLevel(_currentLevelNo + 1); }
  void PrevLevel() { SelectDownloadedLevel(_currentLevelNo - 1); }
  void OnLevelChange();
  void PlaySelectedLevel();

  // --- Offline levels (from the level pack) ---

  void NextOfflineLevel(int inc);
  void OnOfflineLevelInputEnded();
  void PlaySelectedOfflineLevel();
  void LevelEdit();
  void OpenMapScene();

  // --- Downloads ---

  void DownloadNewLevels();
  void DownloadAudioFiles();
  void DownloadMarketingBackgroundImage();

  // --- Balances and lives ---

  void AddCoins();
  void AddResources();
  void RemoveAllResources();
  void AddStarsButtonClick();
  void UseLife(int count);
  void IncreaseUnlimitedLife(int minutes);
  void FullLife();
  void AddInboxLife();

  // --- Switches and tools ---

  void SwitchTutorials();
  void ChangeLanguage();
  void ResetTapToSkipCount() { SetTapToSkipCount("0"); }
  void HideTapToSkip() { SetTapToSkipCount("100"); }
  // Marks all levels below the number in WonUntilText as won.
  void WonUntil();
  void ClearCloud();

  // --- Parts of the scene ---

  engine::Link<engine::Label> ContentText, TutorialsText, LevelDescriptionText, InboxLifeCount,
      LifeAmountText, LifeTimeText, LanguageText;
  engine::Link<engine::Node> UnlimitedLifeSign;
  engine::Link<engine::Node> Balance;
  engine::Link<InputField> OfflineLevelInput, FakeLevelNoInput, WonUntilText;
  engine::Link<EventBasedSpriteButton> PlayLevelButton, NextLevelButton, PrevLevelButton, DownloadButton,
      MarketingImageButton;
  engine::Link<ValueSlider> LevelSlider;

 private:
  // File name and description of a downloaded level.
  struct Description {
    std::string FileName, Text;
    bool Has(std::string_view word) const { return Text.find(word) != std::string::npos; }
  };

  // --- Levels (level_loader_controller.cpp) ---

  void UpdateLevelButtons();
  void ReadDescriptions();
  void AddDescriptions(const std::string& json);
  void UpdateLevelInfo();
  void SelectDownloadedLevel(int levelNo);
  void SelectOfflineLevel(int levelNo);
  void EnableDownloadedLevels(bool enabled);
  Attempt TestAttempt(int levelNo) const;
  Attempt OfflineAttempt();
  void OpenOfflineLevel(Scenes scene, LevelMetaData (*read)(std::string_view drawing));

  // --- Downloads (level_loader_downloads.cpp) ---

  bool PrepareDownload(const std::string& text);
  std::function<void(const std::string& status)> MakeDownloadCallback();
  void EndDownload(const std::string& status);

  // --- Balances, lives and settings (level_loader_tools.cpp) ---

  void DescribeTools(engine::Fields& fields);
  void FillToolLabels();
  engine::Routine UpdateLives();
  void UpdateLifeDisplay();
  void UpdateResourceCounts();
  void UpdateContentText();
  void UpdateTutorialsText();
  void UpdateLanguageText();
  void SetTapToSkipCount(std::string_view count);
  void ReadCloud();
  void OnCloudDataReceived(std::string_view data);
  engine::Routine WaitAndReadCloud();

  std::vector<Description> _descriptionList;
  int _levelOffset = 0;     // number of marketing and community levels, which come first in the list
  int _currentLevelNo = 1;  // the selected downloaded level
  int _offlineLevel = 1;    // the selected offline level
  int _levelsInPack = 1;
  bool _clicked = false;  // the scene is being left
  bool _isDownloading = false;
  bool _isEnteringLevel = false;
  int _inboxLifeCount = 0;
  std::string _cloudData;
};

}  // namespace game
