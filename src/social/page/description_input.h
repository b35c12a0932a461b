// What a team says about itself.
#pragma once

#include <string>

#include "engine/component.h"
#include "engine/object.h"

namespace game {

class InputField;

// Sits on an InputField and keeps what is written in order: one line without markup, and not too long.
class DescriptionInput : public engine::Component {
 public:
  static constexpr int CharacterLimit = 79;

  void OnCreated() override;

  std::string Text() const;
  void SetText(const std::string& text);
  // Whether it may be sent. The player is told when others don't want to read it.
  bool IsAllowed() const;
  // Switched off while it is on its way.
  void EnableInput(bool enabled);

 private:
  void Changed();

  InputField& Field() const;
};

}  // namespace game
