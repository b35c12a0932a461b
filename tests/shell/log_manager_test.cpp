#include "shell/log_manager.h"

#include <gtest/gtest.h>

#include <thread>

#include "engine/archive.h"
#include "engine/clock.h"
#include "engine/files.h"
#include "engine/http.h"
#include "engine/log.h"
#include "engine/loop.h"
#include "shell/log_file_writer.h"
#include "shell/log_uploader.h"

namespace game {
namespace {

struct LogManagerTest : testing::Test {
  engine::MemoryFiles files;
  engine::FakeClock clock{1797577509};  // 2026-12-18 07:05:09 UTC
  engine::Loop loop;
  const std::filesystem::path file = files.DataFolder() / "lumo.log";

  ~LogManagerTest() override {
    LogManager::Quit();
    engine::SetLogSink({});
  }
  // Returns the content of the log file after its header.
  std::string LogText() {
    LogManager::Quit();
    const std::string text = files.Read(file).value_or("");
    const std::string end = "LogManager:\n";
    return text.substr(text.rfind(end) + end.size());
  }
};

TEST_F(LogManagerTest, WritesOnlyErrorsWhileItIsOff) {
  testing::internal::CaptureStderr();
  LogManager::Debug(LogTags::Level, "x");
  LogManager::Warning(LogTags::Level, "x");
  LogManager::Error(LogTags::GetFriendsHihgestLevelReply, "x {0}", 5);
  LogManager::Error(LogTags::BoosterManager, "x {0");
  EXPECT_EQ(testing::internal::GetCapturedStderr(), "GetFriendsHihgestLevelReply:x 5\nBoosterManager:x {0\n");
  bool called = false;
  LogManager::CompressAsync([&](bool zipped, const std::string& path) { called = !zipped && path.empty(); });
  EXPECT_TRUE(called);
  EXPECT_FALSE(files.Exists(file));
}

TEST_F(LogManagerTest, WritesEveryLineBeforeItEnds) {
  LogManager::Enabled = true;
  LogManager::EnableNativeLogs();
  clock.Advance(0.042);
  LogManager::Debug(LogTags::Level, "{braces}");
  LogManager::Warning(LogTags::Cell, "{0}", "w");
  testing::internal::CaptureStderr();
  engine::Log(engine::LogLevel::Error, "HttpLibrary", "lost");
  engine::Log(engine::LogLevel::Error, "Files", "full");
  testing::internal::GetCapturedStderr();
  EXPECT_EQ(LogText(),
            "18-12-2026 | 07:05:09.042 | Log | Level:{braces}\n"
            "18-12-2026 | 07:05:09.042 | Warning | Cell:w\n"
            "18-12-2026 | 07:05:09.042 | Error | HttpLibrary:lost\n"
            "18-12-2026 | 07:05:09.042 | Error | LogManager:Files: full\n");
}

TEST_F(LogManagerTest, CutsLongTextsAfterFormatting) {
  constexpr size_t maxLength = 7500;  // in bytes
  const std::string almostFull(maxLength - 1, 'x'), longCharacter = "\u00e9";
  LogManager::Enabled = true;
  LogManager::Debug(LogTags::Level, "{0}", almostFull + longCharacter);
  EXPECT_TRUE(LogText().ends_with(":" + almostFull + "\n")) << "a character must not be split";
}

TEST_F(LogManagerTest, ArchivesAFullFileAndZipsBothFiles) {
  const std::string old(LogFileWriter::MaxFileSizeInByte - 1, 'x');
  files.Write(file, old, engine::FileAccess::Everyone);
  LogFileWriter writer(files);
  writer.Write("still here");
  EXPECT_GT(files.Size(file), old.size());
  writer.Write("fresh");
  EXPECT_EQ(files.Read(file), "fresh\n");

  LogManager::Enabled = true;
  std::string archive;
  LogManager::CompressAsync(
      [&](bool zipped, const std::string& path) { archive = zipped ? path : "failed"; });
  for (int i = 0; i < 20'000 && archive.empty(); ++i) {  // another thread zips the files
    loop.Step();
    std::this_thread::sleep_for(std::chrono::milliseconds(1));
  }
  ASSERT_TRUE(engine::Unzip(archive, "/out"));
  EXPECT_EQ(files.List("/out"), (std::vector<std::string>{"lumo-archived.log", "lumo-logged.log"}));
}

TEST_F(LogManagerTest, SurvivesAFullDiskAndDeletesItsFilesOnReset) {
  LogManager::Enabled = true;
  LogManager::EnableNativeLogs();
  LogManager::SetAutoSaveInterval(1);
  files.IsFull = true;
  LogManager::Debug(LogTags::Level, "lost");
  std::this_thread::sleep_for(std::chrono::milliseconds(5));  // until the log has tried to save the line
  files.IsFull = false;
  LogManager::Debug(LogTags::Level, "kept");
  LogManager::Reset();
  EXPECT_FALSE(files.Exists(file));
  EXPECT_FALSE(LogManager::Enabled);
}

TEST_F(LogManagerTest, SendsALogUnderANewName) {
  engine::FakeHttp network;
  std::string result;
  // Stores "+" and the new name, or "-" and the name if the upload has failed.
  const auto storeResult = [&](bool ok, const std::string& newName) { result = (ok ? "+" : "-") + newName; };
  const LogUploader uploader("https://example.com/logs");
  uploader.Upload("/none", "12", storeResult);
  EXPECT_TRUE(result.starts_with("-")) << result;
  files.Write("/lumo.zip", "zipped", engine::FileAccess::Everyone);
  uploader.Upload("/lumo.zip", "12", storeResult);
  const auto fields = network.Requests().front().Request.Fields;
  const std::string &name = fields[0].Value, &playerId = fields[1].Value, &log = fields[2].Value;
  EXPECT_EQ(playerId, "12");
  EXPECT_EQ(log, "zipped");
  network.Respond(200);
  EXPECT_EQ(result, "+" + name);
  constexpr size_t guidLength = 36;
  EXPECT_EQ(name.size(), guidLength + std::string_view(".zip").size());
}

}  // namespace
}  // namespace game
