// Input line for chat messages, which replaces the buttons below the chat while it is open.
#pragma once

#include "engine/component.h"
#include "engine/object.h"

namespace game {

class InputField;

// The input line closes when the message is sent, when the player taps outside it, or when the keyboard
// closes. The text is kept until the player sends it, leaves the team, or switches from the chat to another
// page of the map.
class WriteLine : public engine::Component {
 public:
  void Describe(engine::Fields& fields) override;
  void OnStart() override;
  void OnFrame() override;
  void OnDisabled() override;

  void Open();
  void Close();  // also deletes the text
  void SendLine();

  engine::Link<InputField> Field;

 private:
  void Hide();
  bool IsTappedOutside() const;
};

}  // namespace game
