#include "map/tall_screen_stretch.h"

#include <algorithm>

#include "engine/clip_area.h"
#include "engine/collider.h"
#include "engine/fields.h"
#include "engine/sprite.h"
#include "map/map_page_sizer.h"
#include "shell/camera_helper.h"
#include "ui/vertical_scroll_controller.h"

namespace game {
namespace {
const engine::Register<TallScreenStretch> registered{"TallScreenStretch"};
constexpr float UsualHeightToWidth = 16.0f / 9;  // height of a 9:16 screen, divided by its width
}  // namespace

void TallScreenStretch::Describe(engine::Fields& fields) {
  fields("Stretched", Stretched);
  fields("Lowered", Lowered);
  fields("Centered", Centered);
  fields("Part", Part);
}

float TallScreenStretch::ExtraHeight() const {
  if (const auto* page = Host().GetInParents<MapPageSizer>()) return std::max(0.0f, page->CenterPanelExtend);
  const float extraHeight = CameraHelper->Height - CameraHelper->Width * UsualHeightToWidth;
  return std::max(0.0f, extraHeight * Part / Host().WorldScale().y);
}

// Fits the nodes to the current height of the screen. Called in each frame, because the window can be
// resized.
void TallScreenStretch::Fit() {
  const float extraHeight = ExtraHeight(), growth = extraHeight - _extraHeight;
  _extraHeight = extraHeight;
  if (std::abs(growth) < 0.001f) return;
  for (const auto& node : Lowered) node->SetPosition(node->Position() - engine::Vec3(0, growth, 0));
  for (const auto& node : Centered) node->SetPosition(node->Position() - engine::Vec3(0, growth / 2, 0));
  for (const auto& node : Stretched) Stretch(*node, growth);
}

// Makes the node taller by `growth`. Its upper edge stays where it is, so its middle moves down. A node
// inside another stretched node already moves together with that one.
void TallScreenStretch::Stretch(engine::Node& node, float growth) const {
  const bool hasStretchedAncestor = std::ranges::any_of(
      Stretched, [&](const auto& other) { return other != &node && node.IsDescendantOf(*other); });
  if (!hasStretchedAncestor) node.SetPosition(node.Position() - engine::Vec3(0, growth / 2, 0));
  if (auto* sprite = node.Get<engine::Sprite>()) sprite->Size = sprite->DrawnSize() + engine::Vec2(0, growth);
  if (auto* box = node.Get<engine::BoxCollider>()) box->Size.y += growth;
  if (auto* area = node.Get<engine::ClipArea>()) area->Size.y += growth;
  if (auto* list = node.Get<VerticalScrollController>()) list->FitToArea();
}

}  // namespace game
