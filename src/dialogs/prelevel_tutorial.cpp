#include "dialogs/prelevel_tutorial.h"

#include "dialogs/prelevel_dialog.h"
#include "engine/fields.h"
#include "engine/sprite.h"
#include "engine/visual_tweens.h"

namespace game {
namespace {

const engine::Register<PrelevelTutorial> registered{"PrelevelTutorial"};

constexpr float OverlayAlpha = 160 / 255.0f, PanelScale = 0.85f;

}  // namespace

void PrelevelTutorial::Describe(engine::Fields& fields) {
  fields("FadeImages", FadeImages);
  fields("Dialog", Dialog);
  fields.Action("Close", [this] { Close(); });
}

void PrelevelTutorial::Init(PrelevelDialog& dialog) {
  for (auto& image : FadeImages) {
    image->Color.A = 0;
    engine::FadeTo(*image, OverlayAlpha, 0.3f);
  }
  Dialog->SetScale(PanelScale / 2);
  engine::ScaleTo(*Dialog, PanelScale, 0.4f)
      .SetEase(engine::Ease::OutBack)
      .OnComplete([this, opened = engine::Ref<PrelevelDialog>(dialog)] {
        _isInteractable = true;
        if (opened) opened->EnableButtons();
      });
}

void PrelevelTutorial::Close() {
  if (_isInteractable) Host().Destroy();
}

}  // namespace game
