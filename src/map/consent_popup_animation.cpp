#include "map/consent_popup_animation.h"

#include "backend/consent_helper.h"

namespace game {
namespace {
constexpr float PopupDelay = 0.5f;  // seconds; the player sees the map first
}

void ConsentPopupAnimation::Process(bool, bool, Completion onComplete) {
  ConsentHelper& consent = *ConsentHelper::Instance();
  if (!consent.ShouldShowConsentPopup()) {
    consent.SendConsentData();
    return onComplete(false);
  }
  RunLater(PopupDelay, [onComplete, &consent] {
    consent.AddConsentAcceptCallback([onComplete] { onComplete(true); });
    consent.ShowConsentPopup();
    DidShowConsent = true;
  });
}

}  // namespace game
