#include "social/page/ask_life_button.h"

#include <algorithm>
#include <cmath>

#include "data/fast_properties_helper.h"
#include "data/inbox_dao.h"
#include "data/life_status_helper.h"
#include "engine/clock.h"
#include "engine/fields.h"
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

void AskLifeButton::SetAskLifeTime(int64_t serverTimeMs, int64_t endTimeMs) {
  const int seconds = int(std::clamp<int64_t>((endTimeMs - serverTimeMs) / 1000, 0, SecondsBetweenRequests));
  LogManager::Debug(LogTags::ChatTab, "Set AskLife End Time:{0} seconds from now.", seconds);
  _timeCounter.Stop();
  if (seconds > 0) {
    FastPropertiesHelper::Instance()->UpdateAskLifeAvailableTime(engine::Clock::Current().UtcSeconds() +
                                                                 seconds);
    _timeCounter = StartTask(UpdateTimeLeft(*this, engine::Clock::Current().SecondsSinceStart() + seconds));
  }
  Show(seconds);
}

engine::Routine AskLifeButton::UpdateTimeLeft(engine::Ref<AskLifeButton> button, double end) {
  for (;;) {
    co_await engine::Seconds(1);
    const int left = int(std::lround(end - engine::Clock::Current().SecondsSinceStart()));
    if (left <= 0) break;
    button->Show(left);
  }
  button->_timeCounter = {};
  button->Show(0);
}

void AskLifeButton::Show(int secondsLeft) {
  const bool waits = secondsLeft > 0;
  AskLifeActiveButton->SetActive(!waits && DoTeamsGiveLives());
  AskLifePassiveButton->SetActive(waits && DoTeamsGiveLives());
  if (ChatTab* chat = ChatTab::Instance()) chat->UpdateHelpNotification();
  if (!waits) return;
  AskLifeTimeLeftText->SetText(StringFormatUtils::FormatTimeLeftString(secondsLeft));
  engine::KillTweens(*ClockHand);
  engine::RotateTo(*ClockHand, float(secondsLeft % 4) * 90, 0.2f).SetEase(engine::Ease::OutBack);
}

}  // namespace game
