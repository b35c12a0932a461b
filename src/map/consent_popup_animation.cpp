#include "map/consent_popup_animation.h"

#include "backend/consent_helper.h"
#include "shell/constants.h"

namespace game {

void ConsentPopupAnimation::Process(bool status, bool shouldWaitForNextProcess, Completion onComplete) {
  ConsentHelper& consent = *ConsentHelper::Instance();
  if (!consent.ShouldShowConsentPopup()) {
    consent.SendConsentData();
    return onComplete(false);
  }
  RunLater(Constants::PointFiveSeconds, [onComplete, &consent] {
    consent.AddConsentAcceptCallback([onComplete] { onComplete(true); });
    consent.ShowConsentPopup();
    DidShowConsent = true;
  });
}

}  // namespace game
