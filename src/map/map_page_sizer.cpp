#include "map/map_page_sizer.h"

#include <algorithm>

#include "engine/fields.h"
#include "engine/sprite.h"
#include "shell/camera_helper.h"
#include "ui/camera_sizer.h"

namespace game {
namespace {

const engine::Register<MapPageSizer> registered{"MapPageSizer"};

constexpr float PageHeight = 14.35f;  // height that the pages were designed for

}  // namespace

void MapPageSizer::Describe(engine::Fields& fields) {
  fields("Containers", Containers);
  fields("Stretched", Stretched);
  fields("CurrentCameraSizer", CurrentCameraSizer);
}

void MapPageSizer::FitToScreen() {
  const float width = CameraHelper->Width, height = CameraHelper->Height;
  TopPanelHeight = CurrentCameraSizer->TopPanelReach();
  BottomPanelHeight = CurrentCameraSizer->BottomPanelReach();
  CenterPanelHeight = height - TopPanelHeight - BottomPanelHeight;
  CenterPanelExtend = CenterPanelHeight - PageHeight;
  const float scale = std::min(CenterPanelHeight / PageHeight, 1.0f);
  CurrentWidth = width / scale;
  for (auto& container : Containers) {
    container->SetScale(scale);
    container->SetPosition({0, height / 2 - TopPanelHeight, 0});
  }
  for (auto& sprite : Stretched) sprite->Size.x = width / sprite->Host().Parent()->WorldScale().x;
  OnResize(CurrentWidth);
}

}  // namespace game
