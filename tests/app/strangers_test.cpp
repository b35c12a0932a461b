// Names, chat messages and photos of strangers, which may contain any bytes. The game has to read, draw,
// search and store them all.
#include <SDL_image.h>
#include <gtest/gtest.h>

#include <cstdlib>

#include "data/player_data.h"
#include "engine/assets.h"
#include "engine/files.h"
#include "engine/label.h"
#include "engine/loop.h"
#include "engine/null_renderer.h"
#include "engine/painter.h"
#include "engine/pattern.h"
#include "engine/utf8.h"
#include "social/bad_word_filter.h"
#include "social/emoji_helper.h"
#include "support/leak_check_disabler.h"
#include "support/strange_text.h"
#include "wire/leaderboard_messages.h"

namespace game {
namespace {

int Rounds(int ordinary, int inLongRuns) { return std::getenv("BRISKLET_LONG") ? inLongRuns : ordinary; }

// A simulated graphics card. Fails the test if a texture is too big for real cards.
struct GraphicsCard : engine::NullRenderer {
  using NullRenderer::CreatePage;
  bool HasPixels() const override { return true; }
  engine::Texture CreatePage(const engine::Image& image) override {
    EXPECT_LE(std::max(image.Width, image.Height), 4096);
    return NullRenderer::CreatePage(image);
  }
};

struct Strangers : testing::Test {
  engine::MemoryFiles files;
  engine::Loop loop;
  PlayerData data;
  GraphicsCard screen;
  engine::Painter painter{screen};
  engine::Label& label = engine::Node::Make("Text").Add<engine::Label>();
  BadWordFilter filter;

  Strangers() {
    filter.LoadData(*engine::ReadAsset("words/badwords.json"));
    EmojiHelper::LoadEmojiLib();
    engine::Node::Make("Camera").Add<engine::Camera>();
  }

  void Show(const std::string& text, std::mt19937& random) {
    label.SetStyle(*engine::TextStyle::Find(random() % 2 ? "Small" : "Title on green"));
    label.Width = float(random() % 5);
    label.Lines = int(random() % 4);
    label.LastLines = random() % 2;
    label.SetPlain(text);
    painter.Draw();
    painter.Glyphs().EndFrame();
    EXPECT_LT(screen.PageBytes(), 200'000'000);
  }

  void Search(const std::string& text) {
    for (const char* language : {"en", "tr", "ja"}) {
      filter.IsWordValid(text, language);
      filter.IsMessageValid(text, language);
      filter.ReplaceWordsWithCharacters(text, '*', language);
    }
    engine::Pattern(engine::ToSingleLine(text)).Matches(text);
  }

  // Stores the string in a table and in JSON documents, and reads it back. Invalid characters must not affect
  // the values next to the string.
  void StoreAndReadAgain(const std::string& text) {
    data.Players.UpdateFromBackend({{{.nickname = text, .teamId = 3, .teamName = text, .userId = 8}}},
                                   LeaderboardType::Global);
    const auto rows = data.Players.GetLeaderBoardEntries(LeaderboardType::Global);
    ASSERT_EQ(rows.size(), 1u);
    EXPECT_EQ(rows[0].NickName, text);
    EXPECT_EQ(rows[0].TeamName, text);

    std::string raw = "[\"";
    for (const char c : text) raw += uint8_t(c) < ' ' || c == '"' || c == '\\' ? '.' : c;
    const engine::Value parsed = engine::Value::Parse(raw + "\",7]");
    EXPECT_EQ(parsed[1].AsNumber(), 7);
    EXPECT_EQ(engine::Value::Parse(parsed.Text()).Text(), parsed.Text());
    const std::string written = engine::Value(text).Text();
    EXPECT_EQ(engine::Value::Parse(written).Text(), written);
  }
};

TEST_F(Strangers, MayWriteAnyBytes) {
  for (int round = 0, end = Rounds(60, 20'000); round < end && !HasFailure(); ++round) {
    std::mt19937 random(round);
    const std::string text = support::StrangeText(random, round % 50 ? 12 : 1000);
    SCOPED_TRACE(testing::Message() << "round " << round << ": " << testing::PrintToString(text));
    Show(EmojiHelper::ParseEmojis(text), random);
    Search(text);
    StoreAndReadAgain(text);
  }
}

// --- Photos ---

std::string SaveImage(int (*save)(SDL_Surface*, SDL_RWops*, int), std::mt19937& random) {
  SDL_Surface* picture = SDL_CreateRGBSurfaceWithFormat(0, 60, 40, 32, SDL_PIXELFORMAT_RGBA32);
  for (int i = 0; i < picture->pitch * picture->h; ++i)
    static_cast<uint8_t*>(picture->pixels)[i] = uint8_t(random() % 256);
  std::string file(100'000, '\0');
  SDL_RWops* target = SDL_RWFromMem(file.data(), int(file.size()));
  save(picture, target, 0);
  file.resize(size_t(SDL_RWtell(target)));
  SDL_RWclose(target);
  SDL_FreeSurface(picture);
  return file;
}

// Damages up to four places in the file, so that most of it stays valid.
std::string DamageFile(std::string file, std::mt19937& random) {
  const auto below = [&](size_t end) { return random() % end; };
  for (size_t left = 1 + below(4); left > 0 && !file.empty(); --left) {
    // Half of the damage is done to the first 200 bytes, which contain the most important data.
    const size_t at = below(below(2) ? file.size() : std::min<size_t>(file.size(), 200));
    switch (below(5)) {
      case 0:
        file[at] = char(below(256));
        break;
      case 1:
        file[at] ^= char(1 << below(8));
        break;
      case 2:
        file.replace(at, 4, 4, char(below(2) ? 0xFF : 0));
        break;
      case 3:
        file.insert(at, file.substr(below(file.size()), below(300)));
        break;
      default:
        file.erase(at, below(2) ? below(300) : std::string::npos);
    }
  }
  return file;
}

// Corrects the checksums in a PNG, because chunks with a wrong checksum aren't read at all.
void CorrectChecksums(std::string& png) {
  const auto number = [&](size_t at) {
    uint32_t value = 0;
    for (size_t i = at; i < at + 4; ++i) value = value << 8 | uint8_t(png[i]);
    return value;
  };
  for (size_t at = 8; at + 12 <= png.size();) {
    const size_t end = at + 8 + number(at);
    if (end + 4 > png.size()) return;
    uint32_t sum = ~0u;
    for (size_t i = at + 4; i < end; ++i) {
      sum ^= uint8_t(png[i]);
      for (int bit = 0; bit < 8; ++bit) sum = sum >> 1 ^ (sum & 1 ? 0xEDB88320 : 0);
    }
    for (int i = 0; i < 4; ++i) png[end + size_t(i)] = char(~sum >> (24 - 8 * i));
    at = end + 4;
  }
}

TEST(StrangePhotos, MayBeDamagedAnywhere) {
  std::mt19937 random(1);
  const auto saveJpeg = [](SDL_Surface* picture, SDL_RWops* target, int frees) {
    return IMG_SaveJPG_RW(picture, target, frees, 80);
  };
  std::string png = SaveImage(IMG_SavePNG_RW, random);
  png.insert(33,
             std::string("\0\0\0\x04tEXta\0bcCRC!", 16));  // a text chunk after the header, as in many files
  const std::string jpeg = SaveImage(saveJpeg, random);
  int read = 0;
  const int rounds = Rounds(300, 30'000);
  for (int round = 0; round < rounds && !testing::Test::HasFailure(); ++round) {
    SCOPED_TRACE(round);
    random.seed(unsigned(round));
    std::string file = DamageFile(round % 2 ? png : jpeg, random);
    if (round % 2 && round % 8 != 7) CorrectChecksums(file);
    const support::LeakCheckDisabler library;  // SDL_image 2.8.8 leaks memory with damaged JPEGs
    const auto image = engine::Image::DecodeUntrusted(file);
    if (!image) continue;
    ++read;
    EXPECT_LE(std::max(image->Width, image->Height), 2048);
  }
  EXPECT_GT(read, rounds / 10) << "too few of the files were still readable";
}

}  // namespace
}  // namespace game
