// Explains the special items of the dialog before a level, over that dialog.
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

  // Called right after it was made; gives the dialog its buttons back once it stands.
  void Init(PrelevelDialog& dialog);
  void Close();

  std::vector<engine::Link<engine::Sprite>> FadeImages;
  engine::Link<engine::Node> Dialog;

 private:
  bool _isInteractable = false;
};

}  // namespace game
