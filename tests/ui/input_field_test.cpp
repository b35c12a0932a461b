// Typing into an InputField, simulated with SDL events.
#include <SDL.h>
#include <gtest/gtest.h>

#include <cstring>

#include "app/game_run.h"
#include "engine/application.h"
#include "engine/label.h"
#include "engine/template.h"
#include "support/temporary_folder.h"
#include "ui/input_field.h"

namespace game {
namespace {

void Push(const SDL_Event& event) { engine::Application::Instance()->HandleEvent(event); }
void PressKey(SDL_Keycode key, int repeats = 0, Uint16 modifiers = 0) {
  for (int i = 0; i <= repeats; ++i)
    Push({.key = {.type = SDL_KEYDOWN, .repeat = Uint8(i > 0), .keysym = {.sym = key, .mod = modifiers}}});
}
// Presses Ctrl and a key of a Russian keyboard, which also types a letter.
void PressRussianKey(SDL_Scancode key, char32_t letter) {
  SDL_Event typed{.text = {.type = SDL_TEXTINPUT, .text = "?"}};
  SDL_PeepEvents(&typed, 1, SDL_ADDEVENT, 0, 0);  // SDL_PushEvent crashes if SDL 2 runs on top of SDL 3
  Push({.key = {.type = SDL_KEYDOWN, .keysym = {key, SDL_Keycode(letter), KMOD_LCTRL}}});
}
// Types the text. Long text arrives in several events, and a character may be split between two of them.
void Type(std::string text) {
  for (; !text.empty(); text.erase(0, 31)) {
    SDL_Event event{.text = {.type = SDL_TEXTINPUT}};
    std::strncpy(event.text.text, text.c_str(), 31);
    Push(event);
  }
}
void Compose(const char* text, int start = 0) {
  SDL_Event event{.edit = {.type = SDL_TEXTEDITING, .start = start}};
  std::strncpy(event.edit.text, text, 31);
  Push(event);
}
// Touches the middle of the screen's width at this height, from 0 (top) to 1 (bottom).
void Touch(float y) {
  Push({.tfinger = {.type = SDL_FINGERDOWN, .x = 0.5f, .y = y}});
  Push({.tfinger = {.type = SDL_FINGERUP, .x = 0.5f, .y = y}});
}
constexpr float NameField = 0.5f, MessageField = 0.74f, OutsideFields = 0.1f;

// Runs the actions one after the other, with enough frames between them for the fields to handle the input.
class ActionRunner : public engine::Component {
 public:
  std::vector<std::function<void()>> Actions;
  void OnFrame() override {
    if (++_frames % FramesPerAction) return;
    if (_next == Actions.size()) return engine::Application::Instance()->End();
    Actions[_next++]();
  }

 private:
  static constexpr int FramesPerAction = 6;
  int _frames = 0;
  size_t _next = 0;
};

class InputFieldTest : public testing::Test {
 protected:
  InputFieldTest() {
    engine::Template::FromText("scene", R"({ "name": "scene", "children": [
      { "components": { "Camera": {}, "CameraSizer": {}, "SpriteButtonListener": {} } },
      { "name": "Name", "use": "Kit/text_input", "tag": "SpriteButton", "components": { "InputField": { "CharacterLimit": 15 } },
        "set": { "Text/Placeholder": { "label": { "text": "TeamName", "width": 4 } } } },
      { "name": "Message", "use": "Kit/text_input", "tag": "SpriteButton", "at": [0, -3], "sprite": { "size": [5, 2] },
        "set": { "Text": { "label": { "lines": 3, "fromTop": true } } } } ]})")
        ->Instantiate();
  }
  void Run(std::initializer_list<std::function<void()>> actions) {
    engine::Node::Make("Player").Add<ActionRunner>().Actions = actions;
    application.Run();
  }
  InputField& Field(const char* name) {
    return *engine::Loop::Instance()->FindRoot("scene")->Find(name)->Get<InputField>();
  }
  const std::string& Text() { return Field("Name").Text(); }

  support::TemporaryFolder folder;
  engine::Application application{{.Size = {540, 960}, .HasScreen = false, .DataFolder = folder.Path()}};
  GameRun run;
};

TEST_F(InputFieldTest, ATapOpensTheFieldWhichReceivesKeysUntilItCloses) {
  InputField& name = Field("Name");
  int changes = 0;
  name.OnValueChanged = engine::Action([&] { ++changes; });
  Run({
      [&] { Type("lost"); },
      [&] {
        EXPECT_EQ(Text(), "");
        EXPECT_FALSE(SDL_IsTextInputActive()) << "no input method may take keys from the game";
        EXPECT_TRUE(name.Placeholder->Host().Active());
        Touch(NameField);
      },
      [&] {
        EXPECT_TRUE(SDL_IsTextInputActive());
        EXPECT_TRUE(name.Caret->Active());
        EXPECT_FALSE(name.Placeholder->Host().Active());
        Type("Gorvin B");
        PressKey(SDLK_BACKSPACE, 2);
      },
      [&] {
        EXPECT_EQ(Text(), "Gorvi") << "held keys repeat";
        EXPECT_EQ(changes, 1);
        EXPECT_NEAR(name.Caret->Position().x, name.Label->TextWidth(), 0.1f);
        PressKey(SDLK_ESCAPE);
      },
      [&] {
        EXPECT_FALSE(name.IsOpen());
        EXPECT_EQ(run.Dialogs.GetActiveDialog(), nullptr) << "the back key must only close the field";
        PressKey(SDLK_ESCAPE);
      },
      [&] { EXPECT_NE(run.Dialogs.GetActiveDialog(), nullptr) << "the field is closed"; },
  });
}

TEST_F(InputFieldTest, AFieldClosesWhenThePlayerTurnsToSomethingElse) {
  InputField &name = Field("Name"), &message = Field("Message");
  Run({
      [&] { Touch(NameField); },
      [&] { Touch(MessageField); },
      [&] {
        EXPECT_FALSE(name.IsOpen()) << "only one field may be open at a time";
        EXPECT_TRUE(message.IsOpen());
        Touch(OutsideFields);
      },
      [&] {
        EXPECT_FALSE(SDL_IsTextInputActive());
        Touch(NameField);
      },
      [&] { SDL_StopTextInput(); },
      [&] {
        EXPECT_FALSE(name.IsOpen()) << "the player has hidden the phone's keyboard";
        Touch(NameField);
      },
      [&] {
        EXPECT_TRUE(name.IsOpen());
        run.Dialogs.ShowDialog("QuitDialog");
      },
      [&] { EXPECT_FALSE(name.IsOpen()) << "a dialog in front must close the field"; },
  });
}

// The character limit counts code points. The characters below consist of 7, 2, 2 and 2 code points.
TEST_F(InputFieldTest, NoCharacterIsCutInTwo) {
  const std::string family = "👨‍👩‍👧‍👦", flag = "🇩🇪", hand = "👋🏽", accent = "e\u0301";
  Run({
      [&] { Touch(NameField); },
      [&] { Type("01" + family + flag + hand + accent + hand); },
      [&] {
        EXPECT_EQ(Text(), "01" + family + flag + hand + accent);
        PressKey(SDLK_BACKSPACE, 2);
      },
      [&] {
        EXPECT_EQ(Text(), "01" + family);
        PressKey(SDLK_BACKSPACE);
      },
      [&] { EXPECT_EQ(Text(), "01"); },
  });
}

TEST_F(InputFieldTest, ComposedTextIsVisibleButOnlyAddedOnceItIsFinished) {
  InputField& name = Field("Name");
  int submitted = 0;
  name.OnSubmit = engine::Action([&] { ++submitted; });
  Run({
      [&] { Touch(NameField); },
      [&] {
        Type("A");
        Compose("ㅎ");
        Compose("하");
        PressKey(SDLK_RETURN);
      },
      [&] {
        EXPECT_EQ(Text(), "A");
        EXPECT_EQ(name.Label->Text(), "A하");
        EXPECT_EQ(submitted, 0);
        Compose("");
        Type("한");
        Compose("0123456789012345678901234567890");  // a long composition arrives in several events
        Compose("12", 31);
      },
      [&] {
        EXPECT_EQ(name.Label->Text(), "A한012345678901234567890123456789012");
        Compose("글");
      },
      [&] { name.Close(); },
      [&] {
        EXPECT_EQ(Text(), "A한글") << "closing the field must finish the composition";
        Touch(NameField);
      },
      [&] { PressKey(SDLK_RETURN); },
      [&] { EXPECT_EQ(submitted, 1); },
  });
}

TEST_F(InputFieldTest, PastedTextStaysOnOneLine) {
  SDL_SetHint(SDL_HINT_VIDEODRIVER, "dummy");
  ASSERT_EQ(SDL_VideoInit(nullptr), 0) << "the clipboard needs a video driver";
  SDL_SetClipboardText("two\nli\xC3nes");
  Run({
      [&] { Touch(NameField); },
      [&] { PressKey(SDLK_v, 0, KMOD_LCTRL); },
      [&] {
        EXPECT_EQ(Text(), "two lines");
        PressKey(SDLK_BACKSPACE, 8);
        PressRussianKey(SDL_SCANCODE_V, U'м');
      },
      [&] { PressRussianKey(SDL_SCANCODE_C, U'с'); },
      [&] { EXPECT_EQ(Text(), "two lines") << "shortcuts must work on all keyboards and type no letters"; },
  });
  SDL_VideoQuit();
  SDL_ResetHint(SDL_HINT_VIDEODRIVER);
}

TEST_F(InputFieldTest, ALongTextShowsItsEnd) {
  InputField& name = Field("Name");
  Run({
      [&] { Touch(NameField); },
      [&] {
        const float startX = name.Label->Host().Position().x;
        name.SetText(std::string(30, 'W'));
        EXPECT_LT(name.Label->Host().Position().x, startX);
        const float caretX = name.Label->Host().Position().x + name.Caret->Position().x;
        EXPECT_NEAR(caretX, startX + name.Label->Width, 0.2f) << "the caret must be at the right edge";
        name.SetText("");
        EXPECT_FLOAT_EQ(name.Label->Host().Position().x, startX);
        name.SetText("שלום    ");
        EXPECT_GE(name.Caret->Position().x, 0) << "from right to left, the caret must stay in the field";
        name.SetText("a שלום");
        const float wordEnd = name.Caret->Position().x;
        name.SetText("a שלום ");
        EXPECT_EQ(name.Caret->Position().x, wordEnd) << "after a space, the caret mustn't cross the word";
      },
  });
}

}  // namespace
}  // namespace game
