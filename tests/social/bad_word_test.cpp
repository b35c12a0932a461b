// Tests the filter for bad words, and the replacement of emoji.
#include "backend/backend_test.h"
#include "engine/assets.h"
#include "social/bad_word_controller.h"
#include "social/bad_word_filter.h"
#include "social/emoji_helper.h"
#include "support/expect_failures.h"

namespace game {
namespace {

constexpr auto lists = R"({ "freeChat": false,
  "en": { "justWord": ["ass", "bad"], "wholeSentence": ["rotten"], "regex": [" fl+ub ", "(a+)+$x"], "whitelist": ["asse"] },
  "pt": { "justWord": ["feio"] },
  "dflt": { "justWord": ["42x"], "wholeSentence": ["плохо"], "regex": [""], "whitelist": ["badge"] } })";

struct BadWordTest : BackendTest {
  BadWordFilter& filter = BadWordFilter::GetFilter();
};

TEST_F(BadWordTest, WordsAreCheckedAgainstTheListsOfTheLanguage) {
  ASSERT_TRUE(filter.LoadData(lists));
  struct Case {
    const char *Text, *Language;
    bool Valid;
  };
  for (const Case& testCase : {Case{"A55", "en", false},
                               {"assi", "en", false},
                               {"asse", "en", true},
                               {"assess", "en", true},
                               {"bass", "en", true},
                               {"a$s", "en", true},
                               {"r o tten", "en", false},
                               {"FLLLUB", "en", false},
                               {"xflub", "en", true},
                               {"b\u200Ba\u0301\u2060d", "en", false},
                               {"b\ta\r\u200Ad", "en", false},
                               {"so\u00A0bad", "en", false},
                               {"ПЛОХО", "RU", false},
                               {"плохо", "ja", false},
                               {"плохо", "pl", true},
                               {"feio", "pt-BR", false},
                               {"feio", "en", true},
                               {"", "en", true}})
    EXPECT_EQ(filter.IsWordValid(testCase.Text, testCase.Language), testCase.Valid)
        << testCase.Text << " " << testCase.Language;
  std::string far = "so";
  for (int i = 0; i < 150; ++i) far += "\u00A0";
  EXPECT_FALSE(filter.IsMessageValid(far + "bad", "en"));
  EXPECT_TRUE(filter.IsMessageValid("b a d", "en"));
  EXPECT_FALSE(filter.IsMessageValid("what a bad day", "en"));
  EXPECT_EQ(filter.ReplaceWordsWithCharacters("b\u200Dad ❤\uFE0F ", '*', "en"), "**** ❤\uFE0F  ");
  EXPECT_EQ(filter.ReplaceWordsWithCharacters("Bad 42x b4d \xC3\xA9", '*', "en"), "*** 42* b4d \xC3\xA9 ");
}

// The word lists come from a server, and could contain patterns that take forever to match.
TEST_F(BadWordTest, DangerousPatternsAreIgnored) {
  ASSERT_TRUE(filter.LoadData(R"({ "en": { "regex": ["(a+)+$", "(", "flub"] } })"));
  EXPECT_TRUE(filter.IsWordValid(std::string(500, 'a') + "!b", "en"));
  EXPECT_FALSE(filter.IsWordValid("flub", "en"));
}

// The game's own texts are used as examples of harmless ones.
TEST_F(BadWordTest, TheIncludedListsFindBadWordsAndNothingElse) {
  BadWordController::Init();
  for (const char* word : {"shit", "FUCK", "asshole", "f.u.c.k"})
    EXPECT_FALSE(filter.IsWordValid(word, "en")) << word;
  EXPECT_FALSE(filter.IsWordValid("Hurensohn", "de"));
  EXPECT_FALSE(filter.IsWordValid("СУКА", "ru"));
  for (const std::string& language : engine::ListAssets("texts", ".json"))
    for (const auto& [key, text] :
         engine::Value::Parse(*engine::ReadAsset("texts/" + language + ".json")).Members())
      EXPECT_TRUE(filter.IsMessageValid(text.AsString(), language)) << language << ": " << text.AsString();
}

TEST_F(BadWordTest, TheNewestValidListIsUsed) {
  const auto document = [](int version, const char* json) {
    return wire::RemoteConfigData{version, json, {}};
  };
  const auto respond = [&](const wire::RemoteConfigData& data) {
    BadWordController::Init();
    server.Respond(200, wire::Write(data));
  };
  respond(document(21, "{ broken"));
  EXPECT_EQ(BadWordController::CurrentVersion, 20);
  EXPECT_FALSE(engine::Files::Current().Exists(BadWordController::LocalFilePath()));
  respond(document(22, R"({ "freeChat": true, "en": { "justWord": ["drat"] } })"));
  EXPECT_FALSE(filter.IsWordValid("drat", "en"));
  EXPECT_TRUE(filter.FreeChat);

  // The next run starts with the stored list.
  engine::ResetPerRun();
  SetAddress("GameServer", "https://game.example/");
  BadWordController::Init();
  EXPECT_EQ(BadWordController::CurrentVersion, 22);
  EXPECT_FALSE(BadWordFilter::GetFilter().IsWordValid("drat", "en"));
  EXPECT_EQ(server.Requests().front().Request.Fields.at(0).Value, "22");

  engine::Files::Current().Write(BadWordController::LocalFilePath(), std::string("\0\0\0\x09rubbish", 11));
  engine::ResetPerRun();
  BadWordController::Init();
  EXPECT_EQ(BadWordController::CurrentVersion, 20);
}

TEST(EmojiTest, NewEmojiAreReplacedBySimilarOnes) {
  EmojiHelper::LoadEmojiLib();
  EXPECT_TRUE(EmojiHelper::IsEmoji("🫩"));
  EXPECT_EQ(EmojiHelper::ParseEmojis("\uFE0FHi 🫩🙂‍↔️ 👨‍👩‍👧 ❤️!"),
            "Hi 😩😶 👨‍👩‍👧 ❤️!");
  EXPECT_EQ(EmojiHelper::ParseEmojis(""), "");
}

}  // namespace
}  // namespace game
