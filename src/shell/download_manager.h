// Files that are fetched over the network and may take more than one run of the game.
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
  // The picture of a Facebook user.
  static std::string GetPurposeFbId(std::string_view facebookId) { return "FB_" + std::string(facebookId); }
};

// Each download has a purpose, which is also its file's name, and a version: the same version is never
// fetched twice. What was cut off goes on where it stopped, also in a later run. A file gets its name only
// when it is whole.
class DownloadManager : public engine::Object, public engine::RunService<DownloadManager> {
 public:
  DownloadManager();
  ~DownloadManager() override;

  // Fetches that version, unless it is under way; another version under way is given up for it. False when
  // nothing has to be fetched because the file is there, or when the purpose is no plain file name. The
  // server is shown the authorization, if there is one; it isn't stored.
  bool StartOrResumeDownload(const std::string& purpose, const std::string& url, const std::string& version,
                             const std::string& authorization = {});
  bool HasDownloaded(std::string_view purpose) const;
  // Where the file is, or none while it isn't whole.
  std::optional<std::string> GetPath(std::string_view purpose) const;
  // Forgets the download with its file, unless it is under way.
  void DeleteFile(const std::string& purpose);
  // Gives up what is under way and begins with the prefix; what had arrived is lost.
  void AbortAll(std::string_view optionalFilter = {});

  // For a task: tells each pass how many bytes of how many have arrived, and ends with whether all are there.
  // It ends with false when something is missing and nothing of it is under way any more.
  using Progress = std::function<void(int64_t downloaded, int64_t total)>;
  static engine::Routine ShowProgress(Progress progressCallback, std::function<void(bool success)> onComplete,
                                      std::vector<std::string> purposes);

 private:
  struct DownloadInProgress;
  using Step = std::function<void(DownloadManager&, DownloadInProgress&)>;

  static engine::Files::Path PathForDownload(std::string_view purpose, bool forTemp);
  void Ask(DownloadInProgress& download);
  void Continue(const std::string& purpose, uint64_t id, const Step& step);
  void CheckAnswer(DownloadInProgress& download, const engine::HttpResponse& response);
  void Store(DownloadInProgress& download);
  std::optional<DownloadMetaData> FindRow(std::string_view purpose) const;
  void TakePiece(DownloadInProgress& download, const engine::HttpResponse& response, std::string_view piece);
  void TakeEnd(DownloadInProgress& download, const engine::HttpResponse& response);
  void Finish(DownloadInProgress& download);
  void End(std::string purpose);
  void Forget(const std::string& purpose);

  std::unique_ptr<DownloadMetaDataDao> _dao;
  std::map<std::string, std::unique_ptr<DownloadInProgress>, std::less<>> _downloadsInProgress;
  uint64_t _lastId = 0;
};

}  // namespace game
