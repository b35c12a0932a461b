#include "shell/photographer.h"

#include "engine/application.h"
#include "engine/camera.h"
#include "engine/fields.h"
#include "engine/loop.h"
#include "engine/sprite.h"

namespace game {
namespace {

const engine::Register<Photographer> registered{"Photographer"};

void RemovePhotographed(engine::Node& node) {
  if (node.Tag == "ToBePhotographed") return node.Destroy();
  node.ForEachChild(RemovePhotographed);
}

}  // namespace

void Photographer::Describe(engine::Fields& fields) {
  fields("MasterCamera", MasterCamera);
  fields("SelfCamera", SelfCamera);
  fields("BackgroundDisplayer", BackgroundDisplayer);
  fields.Action("TakeShot", [this] { TakeShot(); });
}

void Photographer::TakeShot() {
  engine::Application* application = engine::Application::Instance();
  if (!application) return;  // there is no screen
  // Both cameras show the same area, but SelfCamera only shows the layers to photograph.
  SelfCamera->Host().SetWorldPosition(MasterCamera->Host().WorldPosition());
  SelfCamera->HalfHeight = MasterCamera->HalfHeight;
  BackgroundDisplayer->Picture = application->Painter().CaptureView("PhotoBackgroundSprite", *SelfCamera);
  BackgroundDisplayer->Size = {MasterCamera->Width(), MasterCamera->Height()};
  BackgroundDisplayer->Host().SetActive(true);
  SelfCamera->SetEnabled(false);
  for (const auto& root : engine::Loop::Instance()->Roots()) RemovePhotographed(*root);
  Host().Destroy();
}

}  // namespace game
