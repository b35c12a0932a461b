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

// The camera shows at least the width that the scene was drawn for. On wide screens the panels grow with it,
// up to the size that they have on a tablet, and from there on only their grounds get wider; in the room
// between them, which is never too low for the board, the centre panel stands in the middle. What the device
// covers (ConfigService) lies outside of the panels. Publishes CameraHelper.
class CameraSizer : public engine::Component {
 public:
  void Describe(engine::Fields& fields) override;
  void OnCreated() override;
  // Fits everything again when the window has got another size.
  void OnFrame() override;

  float DesiredWidth = 7;
  // At scale 1.
  float HeightOfTopPanel = 1.5f, HeightOfBottomPanel = 1.5f;
  engine::Link<engine::Camera> CurrentMainCamera;  // else the one on this node
  engine::Link<engine::Node> TopPanel, CenterPanel, BottomPanel;
  // What lies below all that stands on the panels, as wide as the screen.
  std::vector<engine::Link<engine::Sprite>> Grounds;
  // Covers the whole screen, whatever its shape.
  engine::Link<engine::Sprite> CurrentBackgroundSpriteRenderer;
  // The window has got another size, and the camera and its panels fit it.
  engine::Signal<> Resized;

  // How much larger the panels are than they were drawn, and how large they get.
  float PanelScale() const;
  static constexpr float LargestPanels = 1.233f;
  // How far the panels reach into the screen, in world units.
  float TopPanelReach() const;
  float BottomPanelReach() const;
  // How far from the screen's upper edge the highest board begins.
  float RoomAboveBoard() const;

  // Whether a screen of that width by height is that of a tablet.
  static bool IsTablet(float aspect);
  // How high a camera must see so that the width and both panels are on the screen.
  static float FitHeight(float aspect, float width, float heightOfPanels);

 private:
  void SetCameraSize();
  float LeastHeight() const;
  void PlacePanels() const;
  void WidenGrounds();
  void Publish() const;

  engine::PixelSize _screen;
  float _widened = 1;  // the grounds, so many times
};

}  // namespace game
