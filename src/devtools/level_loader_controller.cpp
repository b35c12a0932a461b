// The part of LevelLoaderController that selects and opens levels.
#include "devtools/level_loader_controller.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "board/level_builder.h"
#include "devtools/level_builder_before_edit.h"
#include "devtools/value_slider.h"
#include "engine/fields.h"
#include "engine/files.h"
#include "engine/format.h"
#include "engine/label.h"
#include "engine/value.h"
#include "levels/level_drawing.h"
#include "levels/level_record.h"
#include "shell/addresses.h"
#include "shell/log_manager.h"
#include "ui/event_based_sprite_button.h"
#include "ui/input_field.h"
#include "ui/tessary_scene_manager.h"
#include "ui/toast_manager.h"
#include "wire/types.h"

namespace game {
namespace {
const engine::Register<LevelLoaderController> registered{"LevelLoaderController"};
}

void LevelLoaderController::Describe(engine::Fields& fields) {
  fields("LevelDescriptionText", LevelDescriptionText);
  fields("OfflineLevelInput", OfflineLevelInput);
  fields("FakeLevelNoInput", FakeLevelNoInput);
  fields("PlayLevelButton", PlayLevelButton);
  fields("NextLevelButton", NextLevelButton);
  fields("PrevLevelButton", PrevLevelButton);
  fields("DownloadButton", DownloadButton);
  fields("MarketingImageButton", MarketingImageButton);
  fields("LevelSlider", LevelSlider);
  fields.Action("NextLevel", [this] { NextLevel(); });
  fields.Action("PrevLevel", [this] { PrevLevel(); });
  fields.Action("OnLevelChange", [this] { OnLevelChange(); });
  fields.Action("PlaySelectedLevel", [this] { PlaySelectedLevel(); });
  for (const int step : {-10, -1, 1, 10})
    fields.Action(engine::Format("NextOfflineLevel({0})", step), [this, step] { NextOfflineLevel(step); });
  fields.Action("PlaySelectedOfflineLevel", [this] { PlaySelectedOfflineLevel(); });
  fields.Action("LevelEdit", [this] { LevelEdit(); });
  fields.Action("OpenMapScene", [this] { OpenMapScene(); });
  fields.Action("DownloadNewLevels", [this] { DownloadNewLevels(); });
  fields.Action("DownloadAudioFiles", [this] { DownloadAudioFiles(); });
  fields.Action("DownloadMarketingBackgroundImage", [this] { DownloadMarketingBackgroundImage(); });
  DescribeTools(fields);
}

void LevelLoaderController::OnStart() {
  const std::string folder = Key("LevelFolder");
  DrawingsFolder = folder.empty() ? LevelBuilderBeforeEdit::OutputFolder() : std::filesystem::path(folder);
  _levelsInPack = std::max(1, CountLevels());
  UpdateLevelButtons();
  // When testers return from a level, restore what they had selected.
  const Attempt& lastAttempt = *LevelBuilder::OpenedAttempt;
  if (lastAttempt.FakeLevelNo >= 0) FakeLevelNoInput->SetText(std::to_string(lastAttempt.FakeLevelNo));
  SelectOfflineLevel(lastAttempt.LevelNo);
  FillToolLabels();
}

// Clears the input field when it is opened, so that a new number can be typed immediately. When the field is
// closed, selects the level with this number.
void LevelLoaderController::OnFrame() {
  const bool isEntering = OfflineLevelInput->IsOpen();
  if (isEntering == std::exchange(_isEnteringLevel, isEntering)) return;
  if (isEntering)
    OfflineLevelInput->SetText({});
  else
    OnOfflineLevelInputEnded();
}

// --- Downloaded levels ---

void LevelLoaderController::UpdateLevelButtons() {
  ReadDescriptions();
  _currentLevelNo = 1;
  EnableDownloadedLevels(!_descriptionList.empty());
  if (_descriptionList.empty()) return LevelDescriptionText->SetText("No Downloaded Levels!");
  SelectDownloadedLevel(1);
}

void LevelLoaderController::ReadDescriptions() {
  const engine::Files& files = engine::Files::Current();
  _descriptionList.clear();
  const auto json = files.Read(files.DataFolder() / OnlineLevelsFolder / "desc.json");
  if (json) AddDescriptions(*json);
  std::ranges::stable_sort(_descriptionList, {}, &Description::Text);
  // Marketing and community levels are expected to have descriptions that come first in this order. They are
  // followed by the counterparts of the offline levels.
  _levelOffset = int(std::ranges::count_if(_descriptionList, [](const Description& description) {
    return description.Has("Marketing") || description.Has("Community");
  }));
}

// Adds the descriptions of all levels whose files exist.
void LevelLoaderController::AddDescriptions(const std::string& json) {
  const engine::Files& files = engine::Files::Current();
  const std::vector<std::string> fileNames = files.List(files.DataFolder() / OnlineLevelsFolder);
  try {
    const engine::Value document = engine::Value::Parse(json);
    for (const engine::Value& item : document["list"].Items()) {
      const std::string& fileName = item["fileName"].AsString();
      if (std::ranges::binary_search(fileNames, fileName))
        _descriptionList.push_back({fileName, item["description"].AsString()});
    }
  } catch (const engine::ValueError& error) {
    LogManager::Warning(LogTags::LevelLoader, "Cannot read the level descriptions: {0}", error.what());
  }
}

void LevelLoaderController::EnableDownloadedLevels(bool enabled) {
  LevelSlider->SetEnabled(enabled);
  for (const auto& button : {PrevLevelButton, NextLevelButton, PlayLevelButton})
    if (enabled)
      button->EnableButton();
    else
      button->DisableButton(true);
}

void LevelLoaderController::SelectDownloadedLevel(int levelNo) {
  const int last = int(_descriptionList.size());
  if (last == 0) return;
  _currentLevelNo = std::clamp(levelNo, 1, last);
  LevelSlider->SetValue(last > 1 ? float(_currentLevelNo - 1) / float(last - 1) : 0);
  UpdateLevelInfo();
}

void LevelLoaderController::UpdateLevelInfo() {
  if (_descriptionList.empty()) return;
  LevelDescriptionText->SetText(_descriptionList[size_t(_currentLevelNo - 1)].Text);
}

// Selects the level at the position of the slider, and its counterpart among the offline levels.
void LevelLoaderController::OnLevelChange() {
  if (_descriptionList.empty()) return;
  _currentLevelNo = 1 + int(std::lround(LevelSlider->Value() * float(_descriptionList.size() - 1)));
  UpdateLevelInfo();
  const int levelNo = _currentLevelNo - _levelOffset;
  if (levelNo < 1) return;
  _offlineLevel = std::min(levelNo, _levelsInPack);
  OfflineLevelInput->SetText(std::to_string(_offlineLevel));
}

void LevelLoaderController::PlaySelectedLevel() {
  if (_descriptionList.empty() || std::exchange(_clicked, true)) return;
  const Description& level = _descriptionList[size_t(_currentLevelNo - 1)];
  Attempt attempt = TestAttempt(std::max(0, _currentLevelNo - _levelOffset));
  attempt.DownloadedFile = level.FileName;
  attempt.IsForMarketing = level.Has("Marketing");
  LevelBuilder::Open(std::move(attempt));
}

// --- Offline levels (from the level pack) ---

// Selects the level with this number in the game's level pack, and its counterpart among the downloaded
// levels.
void LevelLoaderController::SelectOfflineLevel(int levelNo) {
  while (!FindDrawing(_levelsInPack + 1).empty()) ++_levelsInPack;  // added since the last build
  _offlineLevel = std::clamp(levelNo, 1, _levelsInPack);
  OfflineLevelInput->SetText(std::to_string(_offlineLevel));
  SelectDownloadedLevel(_offlineLevel + _levelOffset);
}

void LevelLoaderController::NextOfflineLevel(int inc) { SelectOfflineLevel(_offlineLevel + inc); }

void LevelLoaderController::OnOfflineLevelInputEnded() {
  const std::string& text = OfflineLevelInput->Text();
  SelectOfflineLevel(text.empty() ? _offlineLevel : engine::ToNumber<int>(text).value_or(0));
}

Attempt LevelLoaderController::OfflineAttempt() {
  if (OfflineLevelInput->IsOpen()) OnOfflineLevelInputEnded();
  return TestAttempt(_offlineLevel);
}

void LevelLoaderController::PlaySelectedOfflineLevel() {
  OpenOfflineLevel(Scenes::GamePlay, ReadLevelDrawing);
}

void LevelLoaderController::LevelEdit() {
  OpenOfflineLevel(Scenes::LevelEdit,
                   [](std::string_view drawing) { return ParseLevelDrawing(drawing).Level; });
}

// Loads `scene`, in which the selected offline level is played or edited. If the text file with the level's
// drawing is invalid, shows the error instead.
void LevelLoaderController::OpenOfflineLevel(Scenes scene, LevelMetaData (*read)(std::string_view drawing)) {
  if (_clicked) return;
  Attempt attempt = OfflineAttempt();
  const std::filesystem::path drawing = FindDrawing(attempt.LevelNo);
  try {
    if (!drawing.empty()) CheckSizes(read(engine::Files::Current().Read(drawing).value_or("")));
  } catch (const LevelDrawingError& error) {
    return ToastManager::ShowErrorMessage(error.MessageIn(drawing.filename()));
  } catch (const wire::Error& error) {
    return ToastManager::ShowErrorMessage(error.what());
  }
  _clicked = true;
  LevelBuilder::OpenedAttempt = std::move(attempt);
  TessarySceneManager::Load(scene);
}

void LevelLoaderController::OpenMapScene() {
  if (!std::exchange(_clicked, true)) TessarySceneManager::Load(Scenes::Map);
}

Attempt LevelLoaderController::TestAttempt(int levelNo) const {
  return {.LevelNo = levelNo,
          .IsTest = true,
          .FakeLevelNo = engine::ToNumber<int>(FakeLevelNoInput->Text()).value_or(-1)};
}

}  // namespace game
