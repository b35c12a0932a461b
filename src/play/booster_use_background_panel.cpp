#include "play/booster_use_background_panel.h"

#include <algorithm>

#include "data/booster_catalogue.h"
#include "engine/fields.h"
#include "engine/label.h"
#include "engine/sprite.h"
#include "play/tutorial_manager.h"
#include "shell/config_service.h"
#include "ui/camera_sizer.h"

namespace game {
namespace {

const engine::Register<BoosterUseBackgroundPanel> registered{"BoosterUseBackgroundPanel"};

// `ShownY`, `HiddenY`: vertical positions of the panel with the explanation. `UpperEdgeY`: position of the
// screen's upper edge. `RequiredHeight`: height that the panel needs above the board.
constexpr float ShownY = 0.52f, HiddenY = 4.3f, UpperEdgeY = 2.1f, RequiredHeight = 3;
constexpr float OverlayAlpha = 0.8f, FadeSeconds = 0.2f;

}  // namespace

void BoosterUseBackgroundPanel::Describe(engine::Fields& fields) {
  fields("TopPanel", TopPanel);
  fields("CenterPanel", CenterPanel);
  fields("BottomPanel", BottomPanel);
  fields("Edges", Edges);
  fields("InfoPanel", InfoPanel);
  fields("BoosterImage", BoosterImage);
  fields("BoosterName", BoosterName);
  fields("BoosterDescription", BoosterDescription);
  fields("CurrentCameraSizer", CurrentCameraSizer);
}

void BoosterUseBackgroundPanel::OnStart() {
  InfoPanel->SetActive(false);
  InfoPanel->SetPosition(engine::Vec2(InfoPanel->Position().x, HiddenY));
  SetAlpha(0);
  CurrentCameraSizer->Resized.Subscribe(*this, [this] {
    if (_isVisible) MoveIn();
  });
}

void BoosterUseBackgroundPanel::Show(InventoryItemType itemType) {
  const bool isAllowed = TutorialManager::ShowBoosterPanel;
  if (!isAllowed || _isVisible) return;
  _isVisible = true;
  if (const BoosterKind* booster = FindBooster(itemType)) {
    BoosterName->SetTerm(booster->Name);
    BoosterDescription->SetTerm(booster->Explanation);
    BoosterImage->Picture = engine::Picture(booster->Picture);
  }
  InfoPanel->SetActive(true);
  MoveIn();
  Fade(OverlayAlpha);
}

// Makes the panel smaller if there is little room above the board, as on tablets.
void BoosterUseBackgroundPanel::MoveIn() {
  const float availableHeight = CurrentCameraSizer->SpaceAboveBoard() - ConfigService::GetScreenOffsetY();
  const float scale = std::min(availableHeight / CurrentCameraSizer->PanelScale() / RequiredHeight, 1.f);
  InfoPanel->SetScale(scale);
  const float distanceFromEdge = (UpperEdgeY - ShownY) * scale;  // a smaller panel is nearer to the edge
  _infoTween.Kill();
  _infoTween =
      engine::MoveToY(*InfoPanel, UpperEdgeY - distanceFromEdge, 0.4f).SetEase(engine::Ease::OutBack, 1);
}

void BoosterUseBackgroundPanel::Hide() {
  if (!_isVisible) return;
  _isVisible = false;
  _infoTween.Kill();
  _infoTween = engine::MoveToY(*InfoPanel, HiddenY, 0.2f).OnComplete([this] { InfoPanel->SetActive(false); });
  Fade(0);
}

void BoosterUseBackgroundPanel::Fade(float alpha) {
  _alphaTween.Kill();
  _alphaTween = engine::Animate(
      this, [this] { return _alpha; }, [this](float value) { SetAlpha(value); }, alpha, FadeSeconds);
}

void BoosterUseBackgroundPanel::SetAlpha(float alpha) {
  _alpha = alpha;
  for (const engine::Link<engine::Sprite>& sheet : {TopPanel, CenterPanel, BottomPanel}) {
    sheet->Color = engine::Color{0, 0, 0, alpha};
    sheet->Host().SetActive(alpha > 0);
  }
  for (const auto& edge : Edges) edge->Color.A = alpha;
}

}  // namespace game
