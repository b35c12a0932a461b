// Shows a scene or a template as the game draws it: shot NAME OUT.png [SIZE [LANGUAGE [STEPS]]]
//
// SIZE is the size of the window, by default 1080x1920. STEPS is the number of game steps before the picture
// is taken (60 per second). A template without a camera is shown in the middle of a screen that is as wide as
// its design. A dialog is opened as in the game, and has come to rest after a second. Content that the game
// fills in when it opens the dialog is missing.
#include <cstdio>
#include <cstdlib>

#include "app/game_run.h"
#include "engine/camera.h"
#include "engine/design_space.h"
#include "engine/loop.h"
#include "engine/painter.h"
#include "engine/template.h"
#include "engine/texts.h"

using namespace engine;

namespace {

void AddCamera(const Node& shown) {
  const DesignSpace* space = shown.GetInChildren<DesignSpace>();
  const float width = space ? 7 * space->Scale().TextScale : 7;
  Camera& camera = Node::Make("Camera").Add<Camera>();
  camera.HalfHeight = width / camera.Aspect() / 2;
  camera.Background = {0.4f, 0.3f, 0.4f, 1};
}

// Shows the template. Returns false if it doesn't exist.
bool Show(std::string_view name, game::DialogManager& dialogs) {
  constexpr std::string_view folder = "Dialogs/";
  if (name.starts_with(folder)) {
    Template::FromText("Stage", R"({ "children": [
      { "components": { "Camera": { "Background": "#A9DCCB" }, "CameraSizer": {} } },
      { "use": "Kit/dialogs" }, { "use": "Kit/toast" }]})")
        ->Instantiate();
    return dialogs.ShowDialog(name.substr(folder.size()));
  }
  const Template* shown = Template::Find(name);
  if (!shown) return false;
  shown->Instantiate().SetActive(true);
  return true;
}

int Fail(const char* message) {
  std::fprintf(stderr, "%s\n", message);
  return 1;
}

}  // namespace

int main(int count, char** arguments) {
  if (count < 3) return Fail("usage: shot NAME OUT.png [SIZE [LANGUAGE [STEPS]]]");
  PixelSize size{1080, 1920};
  if (count > 3 && std::sscanf(arguments[3], "%dx%d", &size.Width, &size.Height) != 2)
    return Fail("write a size as 1080x1920");
  if (count > 4 && !SetLanguage(arguments[4])) return Fail("there are no texts in this language");
  const int steps = count > 5 ? std::atoi(arguments[5]) : 60;

  const auto renderer = Renderer::CreateOffscreen(size);
  if (!renderer) return Fail("cannot draw without a screen on this machine");
  const MemoryFiles files;
  Loop loop;
  game::GameRun run;
  Painter painter(*renderer);
  Camera::SetWindowSize(size);
  if (!Show(arguments[1], run.Dialogs)) return Fail("cannot show this template");
  for (int i = 0; i < steps; ++i) loop.Step(false);
  if (Camera::FromBackToFront().empty()) AddCamera(*loop.Roots().back());
  painter.Draw();
  return renderer->Read().SavePng(arguments[2]) ? 0 : Fail("cannot write the picture");
}
