// The part of LevelLoaderController that downloads levels, sounds and a background picture.
#include "backend/backend_caller.h"
#include "devtools/level_loader_controller.h"
#include "engine/archive.h"
#include "engine/files.h"
#include "engine/format.h"
#include "engine/http.h"
#include "engine/image.h"
#include "engine/label.h"
#include "levels/level_record.h"
#include "shell/addresses.h"
#include "shell/log_manager.h"
#include "ui/audio_manager.h"
#include "ui/event_based_sprite_button.h"

namespace game {
namespace {

// Returns the error message for a failed download. Empty if the response is complete.
std::string DownloadError(const engine::HttpResponse& response) {
  switch (response.Result) {
    case engine::HttpResult::Finished:
      return response.Status == 200 ? "" : engine::Format("The server responded with {0}", response.Status);
    case engine::HttpResult::Error:
      return "Download failed for request with error " +
             (response.Error.empty() ? "No Exception" : response.Error);
    case engine::HttpResult::Aborted:
      return "Download Aborted";
    case engine::HttpResult::ConnectionTimedOut:
      return "Download Connection TimedOut";
    case engine::HttpResult::TimedOut:
      return "Download TimedOut";
  }
  return "Download Unknown Error";
}

// Downloads a file, passes its content to `readBody` if it is complete, and reports the result to `done`.
// `readBody` returns an error message, or nothing if the content is valid.
void DownloadFile(engine::HttpRequest request, std::function<std::string(const std::string& body)> readBody,
                  std::function<void(const std::string& status)> done) {
  request.OnDone = [readBody = std::move(readBody),
                    done = std::move(done)](const engine::HttpResponse& response) {
    const std::string failure = DownloadError(response);
    done("Download Completed: \n" + (failure.empty() ? readBody(response.Body) : failure));
  };
  engine::Http::Current().Send(std::move(request));
}

constexpr const char* InvalidArchive = "The archive cannot be used";

// Replaces a folder with the contents of an archive. If the archive is invalid, returns false, and the folder
// stays as it was.
bool Unpack(const std::string& body, const char* archive, std::string_view folder,
            std::string_view part = {}) {
  engine::Files& files = engine::Files::Current();
  const auto file = files.DataFolder() / archive;
  const bool done =
      files.Write(file, body) && engine::ReplaceFolderFromZip(file, files.DataFolder() / folder, part);
  files.Remove(file);
  LogManager::Debug(LogTags::LevelLoader, "Unzipping resulted with {0}: From {1} to {2}", done, archive,
                    folder);
  return done;
}

}  // namespace

void LevelLoaderController::DownloadNewLevels() {
  if (!PrepareDownload("Downloading...")) return;
  DownloadFile(
      {.Url = BackendCaller::EndPoint("online")},
      [](const std::string& body) {
        return Unpack(body, "onlinelevels.zip", OnlineLevelsFolder) ? "" : InvalidArchive;
      },
      MakeDownloadCallback());
}

void LevelLoaderController::DownloadAudioFiles() {
  if (!PrepareDownload("Downloading Audio")) return;
  DownloadFile(
      {.Url = BackendCaller::EndPoint("online/getAudioZip")},
      [](const std::string& body) {
        if (!Unpack(body, "audio.zip", "temp_audio", "temp_audio")) return InvalidArchive;
        AudioManager::ProcessDownloadedAudioFiles();
        return "";
      },
      MakeDownloadCallback());
}

void LevelLoaderController::DownloadMarketingBackgroundImage() {
  if (!PrepareDownload("Downloading...")) return;
  DownloadFile(
      {.Url = Address("MarketingPicture"),
       .User = Key("MarketingUser"),
       .Password = Key("MarketingPassword")},
      [](const std::string& body) -> std::string {
        if (!engine::Image::DecodeUntrusted(body)) return "This is not a picture";
        engine::Files& files = engine::Files::Current();
        const bool isStored = files.Write(files.DataFolder() / MarketingPictureFile, body);
        return isStored ? "" : "The picture cannot be stored";
      },
      MakeDownloadCallback());
}

// Locks the download buttons and shows the text. Returns false if another download is in progress.
bool LevelLoaderController::PrepareDownload(const std::string& text) {
  if (std::exchange(_isDownloading, true)) return false;
  LevelDescriptionText->SetText(text);
  DownloadButton->DisableButton(true);
  MarketingImageButton->DisableButton(true);
  return true;
}

std::function<void(const std::string&)> LevelLoaderController::MakeDownloadCallback() {
  return [loader = engine::Ref(*this)](const std::string& status) {
    if (loader) loader->EndDownload(status);
  };
}

void LevelLoaderController::EndDownload(const std::string& status) {
  _isDownloading = false;
  DownloadButton->EnableButton();
  MarketingImageButton->EnableButton();
  UpdateLevelButtons();
  LevelDescriptionText->SetText(status);
}

}  // namespace game
