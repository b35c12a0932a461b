// A friend who can be invited. A tap selects or deselects them.
#pragma once

#include <string>

#include "engine/component.h"
#include "engine/object.h"
#include "engine/picture.h"

namespace engine {
class Label;
class Node;
class Sprite;
}  // namespace engine

namespace game {

class FriendPicture;
class InviteFriendsDialog;
struct FacebookFriend;

class SelectFriendDisplay : public engine::Component {
 public:
  void Describe(engine::Fields& fields) override;
  void SetContent(const FacebookFriend& shown, InviteFriendsDialog& dialog);
  void SwitchSelected();

  engine::Link<engine::Sprite> FrameSpriteRenderer;
  engine::Picture SelectedFrameSprite, UnSelectedFrameSprite;
  engine::Link<FriendPicture> FacebookImage;
  engine::Link<engine::Label> NameText;
  engine::Link<engine::Node> CheckMark;

 private:
  void Show(bool selected);

  std::string _fbId;
  engine::Ref<InviteFriendsDialog> _dialog;
};

}  // namespace game
