// Input field for the description of a team.
#pragma once

#include <string>

#include "engine/component.h"
#include "engine/object.h"

namespace game {

class InputField;

// Removes line breaks, markup, and everything beyond the maximum length from the text of the InputField on
// the same node.
class DescriptionInput : public engine::Component {
 public:
  static constexpr int CharacterLimit = 79;

  void OnCreated() override;

  std::string Text() const;
  void SetText(const std::string& text);
  // Returns whether the text may be sent. If it contains a bad word, tells the player.
  bool Validate() const;
  // Enables the input, or disables it while the text is being sent.
  void EnableInput(bool enabled);

 private:
  void OnChanged();

  InputField& Field() const;
};

}  // namespace game
