#include "social/page/write_line.h"

#include <algorithm>

#include "data/user_settings.h"
#include "engine/camera.h"
#include "engine/collider.h"
#include "engine/fields.h"
#include "engine/node.h"
#include "engine/touch.h"
#include "shell/camera_helper.h"
#include "social/bad_word_filter.h"
#include "social/social_helper.h"
#include "ui/input_field.h"
#include "ui/toast_manager.h"

namespace game {
namespace {
const engine::Register<WriteLine> registered{"WriteLine"};
}

void WriteLine::Describe(engine::Fields& fields) {
  fields("Field", Field);
  fields.Action("SendLine", [this] { SendLine(); });
}

void WriteLine::Open() {
  Host().SetActive(true);
  if (Field->IsLive()) Field->Open();
}

// Opens the input field when the chat's input line appears for the first time. WriteLine::Open can't do that,
// because the field isn't live yet.
void WriteLine::OnStart() { Field->Open(); }

void WriteLine::Hide() {
  Field->Close();
  Host().SetActive(false);
}

void WriteLine::Close() {
  Hide();
  Field->SetText("");
}

// Closes the input line when the chat is hidden, for example because the connection is lost. Otherwise, the
// line would still be open when the chat appears again.
void WriteLine::OnDisabled() { Host().SetActive(false); }

void WriteLine::OnFrame() {
  if (!Field->IsOpen() || IsTappedOutside()) Hide();
}

bool WriteLine::IsTappedOutside() const {
  const engine::Touch& touch = engine::Input::Instance().Current();
  const engine::Camera* camera = CameraHelper->CurrentCamera.Get();
  if (!camera || touch.Phase != engine::TouchPhase::Began) return false;
  const engine::Vec2 touchPosition = camera->ToWorld(touch.Position);
  return std::ranges::none_of(
      Host().GetAllInChildren<engine::BoxCollider>(),
      [touchPosition](const engine::BoxCollider* box) { return box->Contains(touchPosition); });
}

// Closes the field first, so that text which the input method is still composing is also sent.
void WriteLine::SendLine() {
  Field->Close();
  const std::string line = Field->Text();
  Close();  // also deletes the text, even if it turns out to contain bad words
  if (line.empty()) return;
  const BadWordFilter& filter = BadWordFilter::GetFilter();
  if (!filter.FreeChat && !filter.IsMessageValid(line, UserSettings::Instance()->GetLanguage()))
    return ToastManager::ShowTerm("BadWordWarning");
  SocialHelper::Instance()->SendChatMessage(line);
}

}  // namespace game
