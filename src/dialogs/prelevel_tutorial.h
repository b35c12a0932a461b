// Explains that the player can take special items into a level. Shown in front of PrelevelDialog.
#pragma once

#include <vector>

#include "engine/component.h"

namespace engine {
class Sprite;
}

namespace game {

class PrelevelDialog;

class PrelevelTutorial : public engine::Component {
 public:
  void Describe(engine::Fields& fields) override;

  // Called right after creation. Opens the tutorial, then enables the dialog's buttons again.
  void Init(PrelevelDialog& dialog);
  void Close();

  std::vector<engine::Link<engine::Sprite>> FadeImages;
  engine::Link<engine::Node> Dialog;

 private:
  bool _isInteractable = false;
};

}  // namespace game
