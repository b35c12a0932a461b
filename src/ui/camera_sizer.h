// Fits a scene's camera and its panels to the shape of the screen.
#pragma once

#include <vector>

#include "engine/component.h"
#include "engine/math.h"
#include "engine/object.h"
#include "engine/pixel_size.h"
#include "engine/signal.h"

namespace engine {
class Camera;
class Node;
class Sprite;
}  // namespace engine

namespace game {

// Fits the camera and its panels to the screen. The camera shows at least DesiredWidth, and enough height for
// the board between the top and bottom panels. On wider screens, these two panels are scaled up, at most to
// MaxPanelScale. The centre panel is placed halfway between the other two. The top panel stays clear of
// notches and system bars, and the bottom panel moves up if there is an advertising banner. The result is
// published in CameraHelper.
class CameraSizer : public engine::Component {
 public:
  void Describe(engine::Fields& fields) override;
  void OnCreated() override;
  // Fits the camera and its panels again if the window was resized.
  void OnFrame() override;

  float DesiredWidth = 7;
  // Heights of the panels at scale 1, in world units.
  float HeightOfTopPanel = 1.5f, HeightOfBottomPanel = 1.5f;
  engine::Link<engine::Camera> CurrentMainCamera;  // by default the camera on this node
  engine::Link<engine::Node> TopPanel, CenterPanel, BottomPanel;
  // Backgrounds of the panels, as wide as the screen.
  std::vector<engine::Link<engine::Sprite>> Grounds;
  // Background picture that covers the whole screen, whatever its shape.
  engine::Link<engine::Sprite> CurrentBackgroundSpriteRenderer;
  // Raised after the window has been resized and the camera and its panels have been fitted to it.
  engine::Signal<> Resized;

  float PanelScale() const;
  static constexpr float MaxPanelScale = 1.233f;
  // How far the panels reach into the screen, in world units.
  float TopPanelReach() const;
  float BottomPanelReach() const;
  // Distance from the upper edge of the screen to the upper edge of the tallest board.
  float SpaceAboveBoard() const;

  // Whether a screen with this aspect ratio (width divided by height) counts as a tablet.
  static bool IsTablet(float aspect);
  // Returns the height that a camera must show so that the width and both panels fit on the screen.
  static float RequiredHeight(float aspect, float width, float heightOfPanels);

 private:
  void SetCameraSize();
  float MinHeightForBoard() const;
  void PlacePanels() const;
  void WidenBackgrounds();
  void UpdateCameraHelper() const;

  engine::PixelSize _screen;
  float _backgroundScale = 1;  // current width factor of the backgrounds
};

}  // namespace game
