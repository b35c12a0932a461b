#include "ui/dialog_library.h"

#include "engine/fields.h"
#include "engine/mesh.h"
#include "engine/visual_tweens.h"

namespace game {
namespace {

const engine::Register<DialogLibrary> registered{"DialogLibrary"};

constexpr float dark = 0.8f, lighterDark = 0.2f, darkest = 0.89f;

}  // namespace

void DialogLibrary::Describe(engine::Fields& fields) { fields("DialogBackground", DialogBackground); }

void DialogLibrary::OnCreated() { DialogBackground->SetEnabled(false); }

void DialogLibrary::ShowDialogBackground(bool lighter, float seconds, float delay) {
  if (std::exchange(_isBackgroundActive, true)) return;
  DialogBackground->SetEnabled(true);
  FadeTo(lighter ? lighterDark : dark, seconds, delay);
}

void DialogLibrary::ShowDialogBackgroundFast() {
  if (std::exchange(_isBackgroundActive, true)) return;
  _backgroundFadeTween.Kill();
  DialogBackground->SetEnabled(true);
  DialogBackground->Color.A = dark;
}

void DialogLibrary::DarkenBackground() { FadeTo(darkest, FadeDuration); }

void DialogLibrary::HideDialogBackground() {
  if (!std::exchange(_isBackgroundActive, false)) return;
  FadeTo(0, FadeDuration);
  _backgroundFadeTween.OnComplete([this] { DialogBackground->SetEnabled(false); });
}

// Goes on from wherever the last fade has come to.
void DialogLibrary::FadeTo(float alpha, float seconds, float delay) {
  _backgroundFadeTween.Kill();
  _backgroundFadeTween = engine::FadeTo(*DialogBackground, alpha, seconds).SetDelay(delay);
}

}  // namespace game
