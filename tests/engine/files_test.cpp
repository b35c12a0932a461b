#include "engine/files.h"

#include <gtest/gtest.h>
#include <sys/stat.h>

#include "engine/preferences.h"
#include "engine/read_file.h"
#include "support/temporary_folder.h"

namespace engine {
namespace {

// Checks how files behave. Files in memory must behave like those on the disk; otherwise, tests that use them
// prove nothing.
void ExpectFileBehaviour(Files& files) {
  const auto folder = files.DataFolder() / "a/b";
  const auto one = folder / "one", two = folder / "two";
  EXPECT_FALSE(files.Read(one));
  EXPECT_FALSE(files.Move(one, two));
  EXPECT_FALSE(files.Truncate(one, 0));
  EXPECT_TRUE(files.Write(one, std::string_view("a\0b", 3)));
  EXPECT_TRUE(files.Append(one, "cd"));
  EXPECT_TRUE(files.Append(two, "new"));
  EXPECT_EQ(files.Size(one), 5u);
  EXPECT_TRUE(files.Truncate(one, 4));
  EXPECT_EQ(files.Read(one), std::string("a\0bc", 4));
  EXPECT_EQ(files.List(folder), (std::vector<std::string>{"one", "two"}));
  EXPECT_TRUE(files.Move(one, two));
  EXPECT_FALSE(files.Exists(one));
  EXPECT_EQ(files.Size(two), 4u);
  EXPECT_TRUE(files.List(files.DataFolder() / "a").empty());
  EXPECT_TRUE(files.Remove(files.DataFolder() / "a"));
  EXPECT_TRUE(files.Remove(files.DataFolder() / "a"));
  EXPECT_FALSE(files.Exists(two));
}

TEST(Files, MemoryAndDiskBehaveAlike) {
  support::TemporaryFolder folder;
  MemoryFiles memory;
  ExpectFileBehaviour(memory);
  DiskFiles disk(folder.Path() / "data");
  ExpectFileBehaviour(disk);
}

TEST(Files, CanBeReadableOnlyByTheirOwner) {
  support::TemporaryFolder folder;
  DiskFiles disk(folder.Path());
  const auto file = folder.Path() / "secret";
  const auto rights = [&] {
    struct stat info{};
    ::stat(file.c_str(), &info);
    return info.st_mode & 0777;
  };
  disk.Write(file, "1", FileAccess::OwnerOnly);
  EXPECT_EQ(rights(), 0600u);
  disk.Write(file, "2", FileAccess::Everyone);
  EXPECT_EQ(rights(), 0644u);
  EXPECT_EQ(disk.List(folder.Path()).size(), 1u) << "no temporary files may be left";
}

TEST(Files, AreNeverReadInPart) {
  EXPECT_EQ(ReadFile("/dev/null"), "");
  EXPECT_FALSE(ReadFile("/")) << "a folder";
  EXPECT_FALSE(ReadFile("/proc/self/mem")) << "opening succeeds, reading fails";
}

// Preferences::Current() always uses the newest `Files` object, and reads the preferences again for each one.
TEST(Preferences, OutliveTheRun) {
  support::TemporaryFolder folder;
  {
    DiskFiles disk(folder.Path());
    auto& preferences = Preferences::Current();
    preferences.SetInt("coins", 3);
    preferences.SetFloat("volume", 1.0f);
    preferences.SetString("name", "J\xfcrgen \"x\"");
    preferences.SetInt("gone", 1);
    preferences.DeleteKey("gone");
    EXPECT_TRUE(preferences.Save());
    preferences.SetInt("coins", 4);  // never saved
  }
  DiskFiles disk(folder.Path());
  const auto& preferences = Preferences::Current();
  EXPECT_EQ(preferences.GetInt("coins"), 3);
  EXPECT_EQ(preferences.GetFloat("volume"), 1.0f);
  EXPECT_EQ(preferences.GetInt("volume", 7), 7) << "a value of another type must be ignored";
  EXPECT_FALSE(preferences.GetString("name").empty()) << "invalid letters must not break the file";
  EXPECT_FALSE(preferences.HasKey("gone"));
}

TEST(Preferences, SurviveADamagedByte) {
  const auto fileIn = [](const Files& files) { return files.DataFolder() / "preferences.json"; };
  std::string text;
  {
    MemoryFiles files;
    Preferences::Current().SetString("wallet", "key.1");
    Preferences::Current().Save();
    text = *files.Read(fileIn(files));
  }
  for (size_t index = 0; index < text.size(); ++index) {
    MemoryFiles files;
    files.Write(fileIn(files).replace_extension(".copy"), text, FileAccess::OwnerOnly);
    std::string damaged = text;
    damaged[index] ^= 1;
    files.Write(fileIn(files), damaged, FileAccess::OwnerOnly);
    EXPECT_EQ(Preferences::Current().GetString("wallet"), "key.1") << index;
  }
}

TEST(Preferences, WorkWithADamagedFileAndAfterAFullDisk) {
  MemoryFiles files;
  const auto path = files.DataFolder() / "preferences.json";
  files.Write(path, "{\"coins\": 3", FileAccess::OwnerOnly);
  auto& preferences = Preferences::Current();
  preferences.SetInt("coins", 5);
  files.IsFull = true;
  EXPECT_FALSE(preferences.Save());
  files.IsFull = false;
  EXPECT_TRUE(preferences.Save());
  EXPECT_NE(files.Read(path)->find("5"), std::string::npos);
  EXPECT_TRUE(files.Exists(files.DataFolder() / "preferences.broken"));
}

}  // namespace
}  // namespace engine
