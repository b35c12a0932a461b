// The name of a player or of a team.
#pragma once

#include <string>

#include "engine/component.h"
#include "engine/math.h"
#include "engine/object.h"

namespace engine {
class Node;
}

namespace game {

class InputField;

// Sits on an InputField and keeps what is written in order: letters that others can't read, blanks at the
// beginning, and whatever is too long. A name needs three letters or digits: until then, and while
// something is on its way, the grey button is shown.
class NameInput : public engine::Component {
 public:
  static constexpr int CharacterLimit = 15;

  void Describe(engine::Fields& fields) override;
  void OnCreated() override;

  // What is written, without blanks at both ends.
  std::string Name() const;
  bool IsLongEnough() const;
  // Whether it may be sent. The player is told when it is too short, or a word that nobody wants to read.
  bool IsAllowed() const;
  // Empties it.
  void Clear();
  // Opens the field, where it is to be open from the beginning: once its dialog stands still.
  void Open();
  // Switched off while the name is on its way to a server.
  void EnableInput(bool enabled);

  // The two looks of the button that sends the name; may be none.
  engine::Link<engine::Node> ActiveButton, DeactiveButton;
  // Emoji and all other letters are welcome.
  bool AllowsAllLetters = false;
  // Where the player is told that a letter can't be used.
  engine::Vec2 WarningPosition{0, -0.5f};

 private:
  void Changed();
  void ShowButton();
  std::string Clean(const std::string& text) const;

  InputField& Field() const;
};

}  // namespace game
