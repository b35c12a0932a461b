#include "social/friends/select_friend_display.h"

#include "engine/fields.h"
#include "engine/label.h"
#include "engine/sprite.h"
#include "social/friends/friend_picture.h"
#include "social/friends/invite_friends_dialog.h"

namespace game {
namespace {
const engine::Register<SelectFriendDisplay> registered{"SelectFriendDisplay"};
}

void SelectFriendDisplay::Describe(engine::Fields& fields) {
  fields("FrameSpriteRenderer", FrameSpriteRenderer);
  fields("SelectedFrameSprite", SelectedFrameSprite);
  fields("UnSelectedFrameSprite", UnSelectedFrameSprite);
  fields("FacebookImage", FacebookImage);
  fields("NameText", NameText);
  fields("CheckMark", CheckMark);
  fields.Action("SwitchSelected", [this] { SwitchSelected(); });
}

void SelectFriendDisplay::SetContent(const FacebookFriend& shown, InviteFriendsDialog& dialog) {
  _fbId = shown.Id;
  _dialog = dialog;
  NameText->SetPlain(shown.Name);
  FacebookImage->Show(shown.Id, shown.ImagePath, true);
  Show(dialog.IsSelected(_fbId));
}

void SelectFriendDisplay::SwitchSelected() {
  const bool selected = !_dialog->IsSelected(_fbId);
  _dialog->UpdateSelectedList(_fbId, selected);
  Show(selected);
}

void SelectFriendDisplay::Show(bool selected) {
  CheckMark->SetActive(selected);
  FrameSpriteRenderer->Picture = selected ? SelectedFrameSprite : UnSelectedFrameSprite;
}

}  // namespace game
