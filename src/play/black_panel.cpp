#include "play/black_panel.h"

#include "engine/collider.h"
#include "engine/fields.h"
#include "engine/mesh.h"
#include "engine/visual_tweens.h"

namespace game {
namespace {

const engine::Register<BlackPanel> registered{"BlackPanel"};

constexpr float ShownAlpha = 0.8f, FadeSeconds = 0.35f;

}  // namespace

void BlackPanel::Describe(engine::Fields& fields) {
  fields("CurrentBlackwindow", CurrentBlackwindow);
  fields("CurrentCollider", CurrentCollider);
}

void BlackPanel::ShowPanel() {
  CurrentCollider->SetEnabled(true);
  CurrentBlackwindow->SetEnabled(true);
  Fade(ShownAlpha);
}

void BlackPanel::HidePanel() {
  CurrentCollider->SetEnabled(false);
  Fade(0);
  _backgroundFadeTween.OnComplete([this] { CurrentBlackwindow->SetEnabled(false); });
}

void BlackPanel::HidePanelFast() {
  CurrentCollider->SetEnabled(false);
  CurrentBlackwindow->SetEnabled(false);
  _backgroundFadeTween.Kill();
  CurrentBlackwindow->Color.A = 0;
}

// Fades to `alpha` from the current transparency, even if the last fade hasn't finished.
void BlackPanel::Fade(float alpha) {
  _backgroundFadeTween.Kill();
  _backgroundFadeTween = engine::FadeTo(*CurrentBlackwindow, alpha, FadeSeconds);
}

}  // namespace game
