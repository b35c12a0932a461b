// Input field for the name of a player or team.
#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

#include "engine/component.h"
#include "engine/math.h"
#include "engine/object.h"

namespace engine {
class Node;
}

namespace game {

class InputField;

// Removes invalid characters and everything beyond the maximum length from the text of the InputField on the
// same node. Enables the send button once the name is long enough.
class NameInput : public engine::Component {
 public:
  static constexpr int CharacterLimit = 15;

  void Describe(engine::Fields& fields) override;
  void OnCreated() override;

  // Commits text that the input method is still composing, and returns the whole text without leading and
  // trailing spaces.
  std::string Name() const;
  // Whether the name is long enough, counting text that the input method is still composing.
  bool IsLongEnough() const;
  // Returns whether the name may be sent. If it is too short or contains a bad word, tells the player. Also
  // returns false if the touch on the button has committed text that had to be corrected, so that the player
  // sees the name before it is sent.
  bool Validate() const;
  // Tells the player why the name can't be used, and lets them type another one. `reasonTerm`: key of the
  // text.
  void Reject(std::string_view reasonTerm) const;
  void Clear();
  // Opens the field, and keeps it open when the player taps elsewhere. Dialogs that start with an open field
  // call this when their opening animation has ended.
  void Open();
  // Enables the input, or disables it while the name is being sent to a server.
  void EnableInput(bool enabled);

  // The enabled and the disabled version of the button that sends the name. May be null.
  engine::Link<engine::Node> ActiveButton, DeactiveButton;
  // Whether all characters are allowed, including emoji.
  bool AllowsAllLetters = false;
  // Position of the message that appears if the name is invalid.
  engine::Vec2 WarningPosition{0, -0.5f};

 private:
  void OnChanged();
  void UpdateButton();
  std::string Clean(const std::string& text) const;

  InputField& Field() const;

  std::optional<uint32_t> _touchOfLastCorrection;  // number of the latest touch when the text was corrected
};

}  // namespace game
