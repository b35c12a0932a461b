#include "data/download_manager.h"

#include <gtest/gtest.h>

#include <atomic>
#include <thread>

#include "data/download_meta_data_dao.h"
#include "data/player_data.h"
#include "engine/clock.h"
#include "engine/http.h"
#include "engine/loop.h"
#include "shell/task.h"
#include "support/expect_failures.h"
#include "support/http_server.h"

namespace game {
namespace {

struct Downloads : testing::Test {
  engine::MemoryFiles files;
  engine::Loop loop;
  PlayerData data;
  engine::CurlHttp network;
  std::unique_ptr<DownloadManager> manager = std::make_unique<DownloadManager>();

  // The file on the server. No two parts of it are the same, so that misplaced parts are noticed.
  const std::string content = [] {
    std::string text(200000, '\0');
    for (size_t i = 0; i < text.size(); ++i) text[i] = char(i * 7 + i / 251);
    return text;
  }();
  // The tests set the first three values to control the server's responses. `requests` counts the requests
  // that the server has received.
  std::atomic<size_t> cutAfter = SIZE_MAX;
  std::atomic<bool> supportsRanges = true;
  std::atomic<int> status = 0, requests = 0;
  support::HttpServer server{[&](const support::HttpServer::Request& request) {
    ++requests;
    if (status) return request.Respond(status, "no");
    const auto range = request.Headers.find("range");
    const bool part = supportsRanges && range != request.Headers.end();
    const size_t from = part ? std::stoul(range->second.substr(6)) : 0;
    const std::string size = std::to_string(content.size()), last = std::to_string(content.size() - 1);
    request.Send(part ? "HTTP/1.1 206 -\r\nContent-Range: bytes " + std::to_string(from) + "-" + last + "/" +
                            size
                      : "HTTP/1.1 200 -");
    request.Send("\r\nContent-Length: " + std::to_string(content.size() - from) + "\r\n\r\n" +
                 content.substr(from, cutAfter));
  }};

  // Runs the game until the download has ended. Returns whether it was reported as successful.
  bool Fetch(const std::string& version = "1", const std::string& purpose = "FB_7") {
    manager->StartOrResumeDownload(purpose, server.Url(), version);
    std::optional<bool> success;
    StartTask(DownloadManager::ShowProgress({}, [&](bool all) { success = all; }, {purpose}));
    const double begin = engine::Clock::Current().SecondsSinceStart();
    while (!success && engine::Clock::Current().SecondsSinceStart() - begin < 10) {
      network.Poll();
      loop.Step();
    }
    return success.value_or(false);
  }
  bool HasFullContent(const std::string& purpose = "FB_7") {
    const auto path = manager->GetPath(purpose);
    return path && files.Read(*path) == content;
  }
  std::filesystem::path PartialFile() const { return files.DataFolder() / "CSDownloads/FB_7.temp"; }
  // Restores the state before the last step, as if the game had been killed: all bytes of the file exist, but
  // it doesn't have its final name yet.
  void UndoLastStep() {
    files.Move(*manager->GetPath("FB_7"), PartialFile());
    data.Database.ExecuteUpdate("update download_metadata set status = ?", {int(DownloadStatus::Started)});
  }
  // Lets all changes to the database fail, as on a full disk.
  void SetDatabaseFull(bool isFull) {
    data.Database.ExecuteQuery(isFull ? "pragma query_only = 1" : "pragma query_only = 0");
  }
};

TEST_F(Downloads, FetchEachVersionOnce) {
  EXPECT_TRUE(Fetch());
  EXPECT_TRUE(HasFullContent());
  EXPECT_FALSE(manager->StartOrResumeDownload("FB_7", server.Url(), "1"));
  EXPECT_EQ(requests, 1);
  EXPECT_TRUE(Fetch("2"));
  EXPECT_EQ(requests, 2);
  manager->DeleteFile("FB_7");
  EXPECT_FALSE(manager->HasDownloaded("FB_7"));
  EXPECT_TRUE(files.List(files.DataFolder() / "CSDownloads").empty());
}

// The progress isn't stored for each part that arrives, because each change to the database makes the game
// wait for the disk.
TEST_F(Downloads, StoreTheirProgressOnceASecond) {
  const auto changes = [&] { return data.Database.ExecuteQuery("select total_changes()")[0][0].AsInt(); };
  const engine::FakeClock clock;
  const int before = changes();
  EXPECT_TRUE(Fetch());
  EXPECT_EQ(changes() - before, 2) << "one change for the size, and one for the end";
}

TEST_F(Downloads, ResumeWhereTheyWereInterrupted) {
  for (const bool ranges : {true, false}) {
    SCOPED_TRACE(ranges);
    supportsRanges = true;
    cutAfter = 50000;
    EXPECT_FALSE(Fetch());
    EXPECT_FALSE(HasFullContent());
    EXPECT_EQ(files.Size(PartialFile()), 50000u);
    // The game was killed after it had written to the file, but before it had updated DownloadedSize in the
    // database. Now it has restarted.
    files.Append(PartialFile(), "more than was counted");
    manager = std::make_unique<DownloadManager>();
    EXPECT_FALSE(Fetch());
    EXPECT_EQ(files.Size(PartialFile()), 100000u);
    cutAfter = SIZE_MAX;
    supportsRanges = ranges;
    EXPECT_TRUE(Fetch());
    EXPECT_TRUE(HasFullContent());
    manager->DeleteFile("FB_7");
  }
}

TEST_F(Downloads, FinishWithoutARequestIfAllBytesExist) {
  ASSERT_TRUE(Fetch());
  UndoLastStep();
  EXPECT_TRUE(Fetch());
  EXPECT_TRUE(HasFullContent());
  EXPECT_EQ(requests, 1);

  UndoLastStep();
  SetDatabaseFull(true);
  EXPECT_FALSE(Fetch()) << "the download must end even if the disk is full";
  SetDatabaseFull(false);
  EXPECT_TRUE(Fetch());
}

TEST_F(Downloads, StartAgainIfTheFileWasLost) {
  ASSERT_TRUE(Fetch());
  files.Remove(*manager->GetPath("FB_7"));
  EXPECT_TRUE(Fetch());
  EXPECT_TRUE(HasFullContent());
}

TEST_F(Downloads, NeedAPurposeThatCanBeAFileName) {
  for (const char* purpose : {"", "..", "../x", "a/b", "x.temp", "a\nb"})
    EXPECT_FALSE(Fetch("1", purpose)) << purpose;
  EXPECT_EQ(requests, 0);
}

TEST_F(Downloads, ReportFailures) {
  status = 404;
  EXPECT_FALSE(Fetch());
  status = 0;
  files.IsFull = true;
  EXPECT_FALSE(Fetch());
  EXPECT_EQ(requests, 2) << "a full disk must not cause endless retries";
  files.IsFull = false;
  EXPECT_TRUE(Fetch());
}

TEST_F(Downloads, StartAgainIfTheContentHasChanged) {
  cutAfter = 10;
  EXPECT_FALSE(Fetch());
  // The content had this size when its first part was downloaded.
  data.Database.ExecuteUpdate("update download_metadata set download_size = 12");
  cutAfter = SIZE_MAX;
  EXPECT_FALSE(Fetch()) << "the first attempt only finds the change";
  EXPECT_TRUE(Fetch());
  EXPECT_TRUE(HasFullContent());
}

TEST_F(Downloads, AreCancelledForANewVersionOrOnRequest) {
  manager->StartOrResumeDownload("FB_7", server.Url(), "1");
  manager->StartOrResumeDownload("other", server.Url(), "1");
  EXPECT_TRUE(manager->StartOrResumeDownload("FB_7", server.Url(), "1"));
  manager->DeleteFile("FB_7");
  manager->AbortAll("oth");
  EXPECT_TRUE(Fetch("2"));
  EXPECT_TRUE(HasFullContent());
  EXPECT_FALSE(manager->HasDownloaded("other"));
  EXPECT_EQ(data.Database.ExecuteQuery("select version from download_metadata"), (DataTable{{"2"}}));
}

TEST_F(Downloads, EndWithTheManager) {
  manager->StartOrResumeDownload("FB_7", server.Url(), "1");
  manager.reset();
  for (int i = 0; i < 100; ++i) network.Poll();  // callbacks must not use the deleted manager
}

TEST_F(Downloads, AreAllCancelledEvenIfTheDiskIsFull) {
  cutAfter = 10;
  for (const char* purpose : {"FB_7", "FB_8"}) EXPECT_FALSE(Fetch("1", purpose));
  for (const char* purpose : {"FB_7", "FB_8"}) manager->StartOrResumeDownload(purpose, server.Url(), "1");
  support::ExpectFailures(2);
  SetDatabaseFull(true);
  manager->AbortAll("FB_");
  SetDatabaseFull(false);
  EXPECT_TRUE(files.List(files.DataFolder() / "CSDownloads").empty());
  cutAfter = SIZE_MAX;
  EXPECT_TRUE(Fetch());
  EXPECT_TRUE(HasFullContent());
}

}  // namespace
}  // namespace game
