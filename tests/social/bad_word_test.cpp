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
  "dflt": { "justWord": ["42x"], "wholeSentence": ["плохо", "злой"], "regex": [""], "whitelist": ["badge"] } })";

struct BadWordTest : BackendTest {
  // Responds to the game's request for newer lists.
  void Respond(int version, const char* json) {
    server.Respond(200, wire::Write(wire::RemoteConfigData{version, json, {}}));
  }
  BadWordFilter& filter = BadWordFilter::GetFilter();
};

TEST_F(BadWordTest, WordsAreCheckedAgainstTheListsOfTheLanguage) {
  ASSERT_TRUE(filter.LoadData(lists));
  struct Case {
    const char *Text, *Language;
    bool Valid;
    const char* Why;
  };
  for (const Case& testCase : {Case{"A55", "en", false, "look-alikes of letters"},
                               {"assi", "en", false, "one more letter at the end"},
                               {"asse", "en", true, "on the whitelist"},
                               {"assess", "en", true, "contains a word on the whitelist"},
                               {"bass", "en", true, "the bad word isn't at the beginning"},
                               {"a$s", "en", true, "symbols don't count"},
                               {"r o tten", "en", false, "blocked even with spaces"},
                               {"FLLLUB", "en", false, "matches a pattern"},
                               {"xflub", "en", true, "matches the pattern only in part"},
                               {"b\u200Ba\u0301\u2060\u3164d", "en", false, "invisible characters"},
                               {"b\ta\r\u200Ad", "en", false, "invisible spaces"},
                               {"so\u00A0bad", "en", false, "another kind of space"},
                               {"ПЛОХО", "RU", false, "on the list for everybody"},
                               {"зло\u0438\u0306", "ru", false, "an accent that is a separate character"},
                               {"плохо", "ja", false, "on the list for everybody"},
                               {"плохо", "pl", true, "a language without a filter"},
                               {"feio", "pt-BR", false, "a bad word in this language"},
                               {"feio", "en", true, "a bad word in another language"},
                               {"", "en", true, "no text"}})
    EXPECT_EQ(filter.IsWordValid(testCase.Text, testCase.Language), testCase.Valid)
        << testCase.Text << " " << testCase.Language << ": " << testCase.Why;
}

TEST_F(BadWordTest, MessagesAreCheckedWordByWord) {
  ASSERT_TRUE(filter.LoadData(lists));
  EXPECT_TRUE(filter.IsMessageValid("b a d", "en"));
  EXPECT_FALSE(filter.IsMessageValid("what a bad day", "en"));
  std::string far = "so";
  for (int i = 0; i < 150; ++i) far += "\u00A0";  // a space that doesn't separate words
  EXPECT_FALSE(filter.IsMessageValid(far + "bad", "en")) << "a long text must be checked to its end";
}

TEST_F(BadWordTest, BadWordsInReceivedMessagesAreMasked) {
  ASSERT_TRUE(filter.LoadData(lists));
  EXPECT_EQ(filter.ReplaceWordsWithCharacters("b\u200Dad ❤\uFE0F ", '*', "en"), "**** ❤\uFE0F  ");
  EXPECT_EQ(filter.ReplaceWordsWithCharacters("зло\u0438\u0306", '*', "ru"), "***** ");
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

TEST_F(BadWordTest, InvalidListsFromTheServerAreIgnored) {
  BadWordController::Init();
  const int included = BadWordController::CurrentVersion;
  Respond(included + 1, "{ broken");
  EXPECT_EQ(BadWordController::CurrentVersion, included);
  EXPECT_FALSE(engine::Files::Current().Exists(BadWordController::LocalFilePath()));
}

TEST_F(BadWordTest, NewListsFromTheServerAreUsedAtOnceAndInTheNextRun) {
  BadWordController::Init();
  const int newest = BadWordController::CurrentVersion + 1;
  Respond(newest, R"({ "freeChat": true, "en": { "justWord": ["drat"] } })");
  EXPECT_FALSE(filter.IsWordValid("drat", "en"));
  EXPECT_TRUE(filter.FreeChat);

  engine::ResetPerRun();
  SetAddress("GameServer", "https://game.example/");
  BadWordController::Init();
  EXPECT_EQ(BadWordController::CurrentVersion, newest);
  EXPECT_FALSE(BadWordFilter::GetFilter().IsWordValid("drat", "en"));
  EXPECT_EQ(server.Requests().front().Request.Fields.at(0).Value, std::to_string(newest));
}

TEST_F(BadWordTest, IfTheStoredListsAreDamagedTheIncludedOnesAreUsed) {
  BadWordController::Init();
  const int included = BadWordController::CurrentVersion;
  engine::Files::Current().Write(BadWordController::LocalFilePath(), std::string("\0\0\0\x09rubbish", 11));
  engine::ResetPerRun();
  BadWordController::Init();
  EXPECT_EQ(BadWordController::CurrentVersion, included);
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
