#include "social/page/ask_life_button.h"

#include <algorithm>
#include <cmath>

#include "data/fast_properties_helper.h"
#include "data/inbox_dao.h"
#include "data/life_status_helper.h"
#include "engine/clock.h"
#include "engine/fields.h"
#include "engine/guard.h"
#include "engine/label.h"
#include "engine/tween.h"
#include "shell/log_manager.h"
#include "shell/string_format_utils.h"
#include "shell/task.h"
#include "social/chat_tab.h"
#include "social/social_helper.h"
#include "social/social_session.h"
#include "ui/toast_manager.h"

namespace game {
namespace {

const engine::Register<AskLifeButton> registered{"AskLifeButton"};

constexpr int SecondsBetweenRequests = 4 * 60 * 60;

bool DoTeamsGiveLives() { return !LifeStatusHelper::Instance()->IsManagedByRewardServer(); }

}  // namespace

void AskLifeButton::Describe(engine::Fields& fields) {
  fields("AskLifeActiveButton", AskLifeActiveButton);
  fields("AskLifePassiveButton", AskLifePassiveButton);
  fields("AskLifeTimeLeftText", AskLifeTimeLeftText);
  fields("ClockHand", ClockHand);
  fields.Action("AskForLife", [this] { AskForLife(); });
  fields.Action("ShowAskLifeWaitWarning", [] { ToastManager::ShowTerm("Error_Wait"); });
}

void AskLifeButton::OnCreated() { AskLifeActiveButton->SetActive(DoTeamsGiveLives()); }

bool AskLifeButton::CanAsk() const { return !_timeCounter.Running() && DoTeamsGiveLives(); }

void AskLifeButton::AskForLife() {
  const int waiting = InboxDAO::Instance()->GetCount(), limit = InboxDAO::INBOX_LIVES_SOFT_LIMIT;
  if (waiting >= limit)
    return ToastManager::ShowTerm(waiting == limit ? "InformInboxMaxLimit" : "InformInboxMoreThanMaxLimit");
  SetAskLifeTime(0, SecondsBetweenRequests * 1000);
  SocialHelper::Instance()->CurrentSession->TeamModule.RequestLifeHelp();
}

// Sets the time until which the player has to wait, and starts the countdown.
void AskLifeButton::SetAskLifeTime(int64_t serverTimeMs, int64_t endTimeMs) {
  const int secondsLeft =
      int(std::clamp<int64_t>((endTimeMs - serverTimeMs) / 1000, 0, SecondsBetweenRequests));
  LogManager::Debug(LogTags::ChatTab, "Set AskLife End Time:{0} seconds from now.", secondsLeft);
  _timeCounter.Stop();
  if (secondsLeft > 0) {
    const engine::Clock& clock = engine::Clock::Current();
    _timeCounter = StartTask(UpdateTimeLeft(*this, clock.SecondsSinceStart() + secondsLeft));
    // Only for a notification. If the disk is full, the player can still ask for lives.
    engine::RunGuarded("AskLifeButton", [&] {
      FastPropertiesHelper::Instance()->UpdateAskLifeAvailableTime(clock.UtcSeconds() + secondsLeft);
    });
  }
  UpdateButtons(secondsLeft);
}

// Updates the countdown every second. `button` is never null here, because OnDestroyed stops this routine.
engine::Routine AskLifeButton::UpdateTimeLeft(engine::Ref<AskLifeButton> button, double end) {
  for (;;) {
    co_await engine::Seconds(1);
    const int secondsLeft = int(std::lround(end - engine::Clock::Current().SecondsSinceStart()));
    if (secondsLeft <= 0) break;
    button->UpdateButtons(secondsLeft);
  }
  button->_timeCounter = {};
  button->UpdateButtons(0);
}

// Shows the green button, or the grey one with the countdown. Also updates the badge on the button of the
// team page, which says whether the player can ask for lives.
void AskLifeButton::UpdateButtons(int secondsLeft) {
  const bool isWaiting = secondsLeft > 0;
  AskLifeActiveButton->SetActive(!isWaiting && DoTeamsGiveLives());
  AskLifePassiveButton->SetActive(isWaiting && DoTeamsGiveLives());
  if (ChatTab* chat = ChatTab::Instance()) chat->UpdateHelpNotification();
  if (!isWaiting) return;
  AskLifeTimeLeftText->SetText(StringFormatUtils::FormatTimeLeftString(secondsLeft));
  const float angle = float(secondsLeft % 4) * 90;  // a quarter turn every second
  engine::KillTweens(*ClockHand);
  engine::RotateTo(*ClockHand, angle, 0.2f).SetEase(engine::Ease::OutBack);
}

}  // namespace game
