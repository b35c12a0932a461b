// Where a message is typed, in the place of the buttons below the chat.
#pragma once

#include "engine/component.h"
#include "engine/object.h"

namespace game {

class InputField;

// Closes when the line was sent, at a touch beside it, and with the keyboard. Until the line is sent or the
// player leaves the chat, the words are there again the next time.
class WriteLine : public engine::Component {
 public:
  void Describe(engine::Fields& fields) override;
  void OnStart() override;
  void OnFrame() override;
  void OnDisabled() override;

  void Open();
  void Close();  // and forgets the words
  void SendLine();

  engine::Link<InputField> Field;

 private:
  void Hide();
  bool IsLeft() const;
};

}  // namespace game
