#include "data/download_manager.h"

#include <algorithm>

#include "data/download_meta_data_dao.h"
#include "engine/clock.h"
#include "engine/format.h"
#include "engine/guard.h"
#include "engine/http.h"
#include "shell/log_manager.h"

namespace game {
namespace {

constexpr std::string_view tempSuffix = ".temp";
// Minimum number of seconds between two updates of a download's progress in the database. Each update makes
// the game wait for the disk.
constexpr double StoreInterval = 1;

// Status codes of HTTP responses.
constexpr int Ok = 200, PartialContent = 206, RangeNotSatisfiable = 416;

bool IsPlainFileName(std::string_view name) {
  const bool hasInvalidCharacter = std::any_of(name.begin(), name.end(), [](char c) {
    return uint8_t(c) < ' ' || std::string_view("/\\:*?\"<>|").find(c) != std::string_view::npos;
  });
  return !name.empty() && name.size() <= 200 && name[0] != '.' && !hasInvalidCharacter &&
         !name.ends_with(tempSuffix);
}

template <class... Args>
void Debug(std::string_view format, const Args&... args) {
  LogManager::Debug(LogTags::DownloadManager, format, args...);
}
template <class... Args>
void Error(std::string_view format, const Args&... args) {
  LogManager::Error(LogTags::DownloadManager, format, args...);
}

// Returns the part of a download's purpose that may be logged: everything before the first digit. The digits
// can be a friend's id.
std::string_view LoggablePart(std::string_view purpose) {
  return purpose.substr(0, purpose.find_first_of("0123456789"));
}

}  // namespace

struct DownloadManager::DownloadInProgress {
  uint64_t Id;           // distinguishes this download from a later one with the same purpose
  DownloadMetaData Row;  // stored as soon as the size is known
  std::string Authorization;
  uint64_t Request = 0;
  bool IsResponseAccepted = false;  // see AcceptResponse
  double RowStoredAt = 0;           // when the row was last stored, in seconds since the start
};

DownloadManager::DownloadManager() : _dao(std::make_unique<DownloadMetaDataDao>()) {}

DownloadManager::~DownloadManager() {
  for (const auto& [purpose, download] : _downloadsInProgress)
    engine::Http::Current().Abort(download->Request);
}

engine::Files::Path DownloadManager::PathForDownload(std::string_view purpose, bool forTemp) {
  const std::string name = std::string(purpose).append(forTemp ? tempSuffix : "");
  return engine::Files::Current().DataFolder() / "CSDownloads" / name;
}

bool DownloadManager::StartOrResumeDownload(const std::string& purpose, const std::string& url,
                                            const std::string& version, const std::string& authorization) {
  if (!IsPlainFileName(purpose)) {
    Error("'{0}' is not a valid name for a download.", purpose);
    return false;
  }
  if (const auto running = _downloadsInProgress.find(purpose); running != _downloadsInProgress.end()) {
    if (running->second->Row.Version == version) return true;
    Debug("Download in progress for purpose '{0}' will be cancelled due to new version download.",
          LoggablePart(purpose));
    End(purpose);
  }
  const std::optional<DownloadMetaData> stored = _dao->FindByPurpose(purpose);
  const bool isSameVersion = stored && stored->Version == version;
  const bool isComplete = stored && stored->Status == int(DownloadStatus::Complete);
  if (isSameVersion && isComplete && engine::Files::Current().Exists(PathForDownload(purpose, false)))
    return false;
  const bool canResume = isSameVersion && !isComplete;
  if (stored && !canResume) DeletePartialFile(purpose);

  DownloadMetaData row = canResume ? *stored : DownloadMetaData();
  row.Purpose = purpose;
  row.Version = version;
  row.ContentUrl = url;
  Start(std::move(row), authorization);
  return true;
}

void DownloadManager::Start(DownloadMetaData row, const std::string& authorization) {
  auto& download = _downloadsInProgress[row.Purpose] = std::make_unique<DownloadInProgress>();
  download->Id = ++_lastId;
  download->Row = std::move(row);
  download->Authorization = authorization;
  MatchPartialFile(download->Row);
  if (download->Row.DownloadedSize > 0 && download->Row.DownloadedSize == download->Row.DownloadSize)
    RunStep(download->Row.Purpose, download->Id, &DownloadManager::Finish);
  else
    SendRequest(*download);
}

// Makes the partial file and the row agree on the number of downloaded bytes. They differ if the game was
// closed between two updates of the row.
void DownloadManager::MatchPartialFile(DownloadMetaData& row) {
  engine::Files& files = engine::Files::Current();
  const auto path = PathForDownload(row.Purpose, true);
  const auto fileSize = int64_t(files.Size(path).value_or(0));
  row.DownloadedSize = std::min(row.DownloadedSize, fileSize);
  if (fileSize > row.DownloadedSize && !files.Truncate(path, uint64_t(row.DownloadedSize)))
    row.DownloadedSize = 0;
}

// Requests the missing bytes.
void DownloadManager::SendRequest(DownloadInProgress& download) {
  const DownloadMetaData& row = download.Row;
  Debug("Asking content for {0} from byte {1}", LoggablePart(row.Purpose), row.DownloadedSize);
  engine::HttpRequest request{.Url = row.ContentUrl};
  if (row.DownloadedSize > 0)
    request.Headers.emplace_back("Range", engine::Format("bytes={0}-", row.DownloadedSize));
  if (!download.Authorization.empty()) request.Headers.emplace_back("Authorization", download.Authorization);
  const auto runStep = [self = engine::Ref(*this), purpose = row.Purpose,
                        id = download.Id](const Step& step) {
    if (self) self->RunStep(purpose, id, step);
  };
  request.OnChunk = [runStep](const engine::HttpResponse& response, std::string_view chunk) {
    runStep([&](DownloadManager& self, DownloadInProgress& own) { self.HandleChunk(own, response, chunk); });
  };
  request.OnDone = [runStep](const engine::HttpResponse& response) {
    runStep([&](DownloadManager& self, DownloadInProgress& own) { self.HandleResponseEnd(own, response); });
  };
  download.Request = engine::Http::Current().Send(std::move(request));
}

// Runs a step of a download that is still in progress. If the step throws, the download ends.
void DownloadManager::RunStep(const std::string& purpose, uint64_t id, const Step& step) {
  const auto found = _downloadsInProgress.find(purpose);
  if (found == _downloadsInProgress.end() || found->second->Id != id) return;
  try {
    step(*this, *found->second);
  } catch (const std::exception& error) {
    Error("An error occured while downloading {0} due to {1}.Cancelling!", LoggablePart(purpose),
          error.what());
    End(purpose);
  }
}

// Called before the content of a response is written. Throws if the response can't be used.
void DownloadManager::AcceptResponse(DownloadInProgress& download, const engine::HttpResponse& response) {
  download.IsResponseAccepted = true;
  const DownloadMetaData& row = download.Row;
  const bool resumes = row.DownloadedSize > 0;
  if (resumes && (response.Status == PartialContent || response.Status == RangeNotSatisfiable)) {
    const std::string missingBytes =
        engine::Format("bytes {0}-{1}/{2}", row.DownloadedSize, row.DownloadSize - 1, row.DownloadSize);
    if (response.Status == PartialContent && response.Header("Content-Range") == missingBytes) return;
    DeletePartialFile(row.Purpose);
    throw std::runtime_error("changed content");
  }
  if (response.Status != Ok)
    throw std::runtime_error("the server's response " + std::to_string(response.Status));
  StartOver(download, response);
}

// Called when the server sends the whole content. Discards the bytes downloaded earlier.
void DownloadManager::StartOver(DownloadInProgress& download, const engine::HttpResponse& response) {
  const auto size = engine::ToNumber<int64_t>(response.Header("Content-Length").value_or(""));
  if (!size || *size <= 0) throw std::runtime_error("an unknown size");
  DownloadMetaData& row = download.Row;
  engine::Files::Current().Remove(PathForDownload(row.Purpose, true));
  row.DownloadSize = *size;
  row.DownloadedSize = 0;
  row.Status = int(DownloadStatus::SizeKnown);
  Store(download);
}

void DownloadManager::Store(DownloadInProgress& download) {
  _dao->Save(download.Row);
  download.RowStoredAt = engine::Clock::Current().SecondsSinceStart();
}

void DownloadManager::HandleChunk(DownloadInProgress& download, const engine::HttpResponse& response,
                                  std::string_view chunk) {
  DownloadMetaData& row = download.Row;
  if (!download.IsResponseAccepted) AcceptResponse(download, response);
  if (!engine::Files::Current().Append(PathForDownload(row.Purpose, true), chunk)) {
    DeletePartialFile(row.Purpose);
    throw std::runtime_error("a write error");
  }
  row.DownloadedSize += int64_t(chunk.size());
  row.Status = int(DownloadStatus::Started);
  if (engine::Clock::Current().SecondsSinceStart() - download.RowStoredAt >= StoreInterval) Store(download);
}

void DownloadManager::HandleResponseEnd(DownloadInProgress& download, const engine::HttpResponse& response) {
  if (response.Result != engine::HttpResult::Finished) {
    Debug("Response null. Server unreachable? Try again later.");
    if (download.IsResponseAccepted) Store(download);
    return End(download.Row.Purpose);
  }
  if (!download.IsResponseAccepted) AcceptResponse(download, response);  // the response had no content
  if (download.Row.DownloadedSize != download.Row.DownloadSize) throw std::runtime_error("a wrong size");
  Finish(download);
}

// Gives the complete file its final name, and only then marks the row as complete.
void DownloadManager::Finish(DownloadInProgress& download) {
  DownloadMetaData& row = download.Row;
  const auto from = PathForDownload(row.Purpose, true), to = PathForDownload(row.Purpose, false);
  if (engine::Files::Current().Move(from, to)) {
    row.Status = int(DownloadStatus::Complete);
    Store(download);
    Debug("Download finished for: {0}", LoggablePart(row.Purpose));
  }
  End(row.Purpose);
}

void DownloadManager::End(std::string purpose) {
  const auto found = _downloadsInProgress.find(purpose);
  if (found == _downloadsInProgress.end()) return;
  engine::Http::Current().Abort(found->second->Request);
  _downloadsInProgress.erase(found);
}

// Deletes the partial file and its row in the database, but keeps a complete older version of the file.
void DownloadManager::DeletePartialFile(const std::string& purpose) {
  engine::Files::Current().Remove(PathForDownload(purpose, true));
  if (const auto row = _dao->FindByPurpose(purpose)) _dao->DeleteEntity(*row->Id);
}

// Returns the current state of a download, even if it isn't stored yet.
std::optional<DownloadMetaData> DownloadManager::FindRow(std::string_view purpose) const {
  const auto running = _downloadsInProgress.find(purpose);
  return running == _downloadsInProgress.end() ? _dao->FindByPurpose(purpose) : running->second->Row;
}

bool DownloadManager::HasDownloaded(std::string_view purpose) const {
  const auto row = _dao->FindByPurpose(purpose);
  return row && row->Status == int(DownloadStatus::Complete);
}

std::optional<std::string> DownloadManager::GetPath(std::string_view purpose) const {
  return HasDownloaded(purpose) ? std::optional(PathForDownload(purpose, false).string()) : std::nullopt;
}

void DownloadManager::DeleteFile(const std::string& purpose) {
  if (_downloadsInProgress.contains(purpose) || !_dao->FindByPurpose(purpose)) return;
  DeletePartialFile(purpose);
  engine::Files::Current().Remove(PathForDownload(purpose, false));
}

void DownloadManager::AbortAll(std::string_view optionalFilter) {
  std::vector<std::string> purposes;
  for (const auto& [purpose, download] : _downloadsInProgress)
    if (purpose.starts_with(optionalFilter)) purposes.push_back(purpose);
  for (const std::string& purpose : purposes) {
    End(purpose);
    // If the disk is full, the row stays. That is harmless: without the file, the download starts over.
    engine::RunGuarded("DownloadManager", [&] { DeletePartialFile(purpose); });
  }
}

DownloadManager::TotalProgress DownloadManager::SumProgress(const std::vector<std::string>& purposes) const {
  TotalProgress sum;
  for (const std::string& purpose : purposes) {
    sum.IsAnyInProgress |= _downloadsInProgress.contains(purpose);
    const std::optional<DownloadMetaData> row = FindRow(purpose);
    sum.AreAllComplete &= row && row->Status == int(DownloadStatus::Complete);
    if (!row) continue;
    sum.DownloadedSize += row->DownloadedSize;
    sum.Size += row->DownloadSize;
  }
  return sum;
}

engine::Routine DownloadManager::ShowProgress(Progress progressCallback, std::function<void(bool)> onComplete,
                                              std::vector<std::string> purposes) {
  while (const DownloadManager* manager = Instance()) {
    const TotalProgress sum = manager->SumProgress(purposes);
    if (progressCallback && sum.AreAllComplete) {
      progressCallback(sum.Size, sum.Size);
    } else if (progressCallback && sum.IsAnyInProgress) {
      // Reports less than the total until all files are complete. The total is 0 while no size is known.
      const int64_t total = std::max<int64_t>(sum.Size, 1);
      progressCallback(std::min(sum.DownloadedSize, total - 1), total);
    }
    if (sum.AreAllComplete || !sum.IsAnyInProgress) {
      if (onComplete) onComplete(sum.AreAllComplete);
      co_return;
    }
    co_await engine::NextFrame();
  }
}

}  // namespace game
