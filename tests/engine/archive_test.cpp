#include "engine/archive.h"

#include <gtest/gtest.h>
#include <zip.h>

#include <filesystem>
#include <vector>

#include "engine/files.h"

namespace engine {
namespace {

using Path = std::filesystem::path;

struct Archive : testing::Test {
  MemoryFiles files;
  const Path archive = "/a.zip", out = "/out";

  // Creates an archive with a single entry. Unlike Zip, it allows any name and any attributes.
  void MakeArchive(const std::string& name, zip_uint32_t attributes = 0) {
    zip_source_t* source = zip_source_buffer_create(nullptr, 0, 0, nullptr);
    zip_t* zip = zip_open_from_source(source, ZIP_CREATE | ZIP_TRUNCATE, nullptr);
    zip_source_keep(source);
    const auto index = zip_file_add(zip, name.c_str(), zip_source_buffer(zip, "target", 6, 0), 0);
    zip_file_set_external_attributes(zip, zip_uint64_t(index), 0, ZIP_OPSYS_UNIX, attributes);
    ASSERT_EQ(zip_close(zip), 0);
    std::string bytes(10000, '\0');
    zip_source_open(source);
    bytes.resize(size_t(zip_source_read(source, bytes.data(), bytes.size())));
    zip_source_close(source);
    zip_source_free(source);
    files.Write(archive, bytes, FileAccess::Everyone);
  }
};

TEST_F(Archive, RestoresThePackedFiles) {
  const std::string big(100000, 'x');
  files.Write("/in/one.log", big, FileAccess::Everyone);
  files.Write("/in/empty", "", FileAccess::Everyone);
  ASSERT_TRUE(Zip(std::vector<Path>{"/in/one.log", "/in/empty"}, archive));
  EXPECT_LT(files.Size(archive), 1000u);
  ASSERT_TRUE(Unzip(archive, out));
  EXPECT_EQ(files.Read(out / "one.log"), big);
  EXPECT_EQ(files.Read(out / "empty"), "");
  EXPECT_FALSE(Zip(std::vector<Path>{"/in/one.log", "/in/missing"}, archive));
  EXPECT_TRUE(Unzip(archive, out)) << "a failed archive must not replace the old one";
}

TEST_F(Archive, MustBeValidToReplaceAFolder) {
  files.Write(out / "old", "old", FileAccess::Everyone);
  MakeArchive("../evil");
  EXPECT_FALSE(ReplaceFolderFromZip(archive, out))
      << "its only entry is unsafe, so nothing is left to unpack";
  MakeArchive("sounds/click/one");
  EXPECT_FALSE(ReplaceFolderFromZip(archive, out, "levels"));
  EXPECT_EQ(files.Read(out / "old"), "old");
  EXPECT_FALSE(files.Exists("/evil"));
  EXPECT_TRUE(ReplaceFolderFromZip(archive, out, "sounds"));
  EXPECT_EQ(files.Read(out / "click/one"), "target");
  EXPECT_FALSE(files.Exists(out / "old"));
}

TEST_F(Archive, IsRefusedIfItIsUnsafe) {
  MakeArchive("sub/fine");
  EXPECT_TRUE(Unzip(archive, out));
  EXPECT_EQ(files.Read(out / "sub/fine"), "target");
  for (const char* name : {"../evil", "sub/../../evil", "/evil", "..\\evil"}) {
    MakeArchive(name);
    EXPECT_FALSE(Unzip(archive, out)) << name;
  }
  constexpr zip_uint32_t symbolicLink = 0120777u << 16;
  MakeArchive("link", symbolicLink);
  EXPECT_FALSE(Unzip(archive, out));
}

TEST_F(Archive, IsRefusedIfItIsDamagedOrMissing) {
  files.Write("/in/text", std::string(1000, 'a') + "b", FileAccess::Everyone);
  ASSERT_TRUE(Zip(std::vector<Path>{"/in/text"}, archive));
  std::string damaged = *files.Read(archive);
  damaged[40] ^= 1;  // within the compressed data
  files.Write(archive, damaged, FileAccess::Everyone);
  EXPECT_FALSE(Unzip(archive, out));
  EXPECT_FALSE(files.Exists(out / "text"));
  for (const char* content : {"", "no archive"}) {
    files.Write(archive, content, FileAccess::Everyone);
    EXPECT_FALSE(Unzip(archive, out)) << content;
  }
  EXPECT_FALSE(Unzip("/none", out));
}

}  // namespace
}  // namespace engine
