// Downloads files, and resumes interrupted downloads in the next run of the game.
#pragma once

#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/files.h"
#include "engine/object.h"
#include "engine/per_run.h"
#include "engine/routine.h"

namespace engine {
struct HttpResponse;
}

namespace game {

class DownloadMetaDataDao;
struct DownloadMetaData;

struct DownloadPurposes {
  // Returns the download purpose for a Facebook user's picture.
  static std::string GetPurposeFbId(std::string_view facebookId) { return "FB_" + std::string(facebookId); }
};

// Downloads files. Each download has a version and a purpose. The purpose is a string such as "FB_123", and
// is also the name of the file. If the file already exists in the requested version, it isn't downloaded
// again. An interrupted download resumes where it stopped, even after a restart of the game. A file gets its
// final name only when it is complete.
class DownloadManager : public engine::Object, public engine::RunService<DownloadManager> {
 public:
  DownloadManager();
  ~DownloadManager() override;

  // Starts or resumes the download of a version, unless it is already in progress. The download of another
  // version is cancelled. Returns false if the file already exists or if `purpose` isn't a valid file name.
  // `authorization`, if not empty, is sent to the server but never stored.
  bool StartOrResumeDownload(const std::string& purpose, const std::string& url, const std::string& version,
                             const std::string& authorization = {});
  bool HasDownloaded(std::string_view purpose) const;
  // Returns the path of the file, or none until the file is complete.
  std::optional<std::string> GetPath(std::string_view purpose) const;
  // Deletes the file and the record of its download, unless the download is in progress.
  void DeleteFile(const std::string& purpose);
  // Cancels all downloads whose purpose starts with the prefix `optionalFilter`, such as "FB_", and deletes
  // their partial files. An empty prefix matches all downloads.
  void AbortAll(std::string_view optionalFilter = {});

  // Task that reports the total progress of these downloads in each frame, in bytes. Ends when all files are
  // complete (`success`), or when none of the downloads is in progress any more.
  using Progress = std::function<void(int64_t downloaded, int64_t total)>;
  static engine::Routine ShowProgress(Progress progressCallback, std::function<void(bool success)> onComplete,
                                      std::vector<std::string> purposes);

 private:
  struct DownloadInProgress;
  using Step = std::function<void(DownloadManager&, DownloadInProgress&)>;
  // Progress of several downloads together.
  struct TotalProgress {
    int64_t DownloadedSize = 0, Size = 0;  // in bytes
    bool AreAllComplete = true, IsAnyInProgress = false;
  };

  static engine::Files::Path PathForDownload(std::string_view purpose, bool forTemp);
  void Start(DownloadMetaData row, const std::string& authorization);
  static void MatchPartialFile(DownloadMetaData& row);
  void SendRequest(DownloadInProgress& download);
  void RunStep(const std::string& purpose, uint64_t id, const Step& step);
  void AcceptResponse(DownloadInProgress& download, const engine::HttpResponse& response);
  void StartOver(DownloadInProgress& download, const engine::HttpResponse& response);
  void Store(DownloadInProgress& download);
  std::optional<DownloadMetaData> FindRow(std::string_view purpose) const;
  void HandleChunk(DownloadInProgress& download, const engine::HttpResponse& response,
                   std::string_view chunk);
  void HandleResponseEnd(DownloadInProgress& download, const engine::HttpResponse& response);
  void Finish(DownloadInProgress& download);
  void End(std::string purpose);
  void DeletePartialFile(const std::string& purpose);
  TotalProgress SumProgress(const std::vector<std::string>& purposes) const;

  std::unique_ptr<DownloadMetaDataDao> _dao;
  std::map<std::string, std::unique_ptr<DownloadInProgress>, std::less<>> _downloadsInProgress;
  uint64_t _lastId = 0;
};

}  // namespace game
