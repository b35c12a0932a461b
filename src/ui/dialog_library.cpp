#include "ui/dialog_library.h"

#include "engine/backdrop.h"
#include "engine/fields.h"
#include "engine/mesh.h"
#include "engine/visual_tweens.h"

namespace game {
namespace {

const engine::Register<DialogLibrary> registered{"DialogLibrary"};

constexpr float DimAlpha = 0.8f, LightDimAlpha = 0.2f, DarkDimAlpha = 0.89f;

}  // namespace

void DialogLibrary::Describe(engine::Fields& fields) { fields("DialogBackground", DialogBackground); }

void DialogLibrary::OnCreated() { DialogBackground->SetEnabled(false); }

void DialogLibrary::ShowDialogBackground(bool lighter, float seconds, float delay) {
  if (_isBackgroundActive) return;
  _isBackgroundActive = true;
  FadeTo(lighter ? LightDimAlpha : DimAlpha, seconds, delay);
}

void DialogLibrary::ShowDialogBackgroundFast() {
  if (_isBackgroundActive) return;
  _isBackgroundActive = true;
  _backgroundFadeTween.Kill();
  SetAlpha(DimAlpha);
}

void DialogLibrary::DarkenBackground() { FadeTo(DarkDimAlpha, FadeDuration); }

void DialogLibrary::HideDialogBackground() {
  if (!_isBackgroundActive) return;
  _isBackgroundActive = false;
  FadeTo(0, FadeDuration);
}

// Fades the dark overlay to `alpha`. Starts from its current alpha, even if another fade is in progress.
void DialogLibrary::FadeTo(float alpha, float seconds, float delay) {
  _backdropHold.Release();
  _backgroundFadeTween.Kill();
  DialogBackground->SetEnabled(true);
  _backgroundFadeTween = engine::FadeTo(*DialogBackground, alpha, seconds).SetDelay(delay);
  _backgroundFadeTween.OnComplete([this, alpha] { SetAlpha(alpha); });
}

void DialogLibrary::SetAlpha(float alpha) {
  DialogBackground->SetEnabled(alpha > 0);
  DialogBackground->Color.A = alpha;
  if (alpha >= DimAlpha) _backdropHold = engine::Backdrop::Dimming().Take();
}

}  // namespace game
