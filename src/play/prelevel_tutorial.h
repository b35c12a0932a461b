// Explains the special items in the dialog before a level, on top of that dialog.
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

  // Called right after creation. Enables the dialog's buttons again once the tutorial has opened.
  void Init(PrelevelDialog& dialog);
  void Close();

  std::vector<engine::Link<engine::Sprite>> FadeImages;
  engine::Link<engine::Node> Dialog;

 private:
  bool _isInteractable = false;
};

}  // namespace game
