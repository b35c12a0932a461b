#include "ui/countdown.h"

#include <algorithm>
#include <utility>

#include "engine/clock.h"
#include "engine/fields.h"
#include "engine/label.h"
#include "engine/tween.h"
#include "shell/string_format_utils.h"

namespace game {
namespace {
const engine::Register<Countdown> registered{"Countdown"};

constexpr int64_t MaxSeconds = 365 * 24 * 60 * 60;  // one year; a limit in case a clock is wrong

}  // namespace

void Countdown::Describe(engine::Fields& fields) {
  fields("Time", Time);
  fields("Hand", Hand);
  fields("ShowsSeconds", ShowsSeconds);
  fields("FinishedText", FinishedText);
}

// Starts the countdown. It ends on a whole second of the device's clock, because the rest of the game
// compares times in whole seconds.
void Countdown::Start(int64_t seconds, std::function<void()> onFinished) {
  _end = (engine::Clock::Current().UtcSeconds() + std::clamp<int64_t>(seconds, 0, MaxSeconds)) * 1000;
  _onFinished = std::move(onFinished);
  _shownSeconds = -1;
  OnFrame();
}

int64_t Countdown::SecondsLeft() const {
  const int64_t milliseconds = _end ? _end - engine::Clock::Current().UtcMilliseconds() : 0;
  return std::clamp<int64_t>((milliseconds + 999) / 1000, 0, MaxSeconds);
}

void Countdown::OnFrame() {
  if (!_end) return;
  const int64_t secondsLeft = SecondsLeft();
  if (secondsLeft != _shownSeconds) {
    _shownSeconds = secondsLeft;
    Show(secondsLeft);
  }
  if (secondsLeft > 0) return;
  Stop();
  const std::function<void()> onFinished = std::exchange(_onFinished, {});
  if (onFinished) onFinished();
}

void Countdown::Show(int64_t secondsLeft) {
  if (secondsLeft == 0) return Time->SetTerm(FinishedText);
  ShowTime(int(secondsLeft));
  if (Hand) engine::RotateTo(*Hand, float(secondsLeft % 4) * 90, 0.2f).SetEase(engine::Ease::OutBack);
}

void Countdown::ShowTime(int seconds) {
  constexpr bool forceShowHours = true, withLeftText = true;
  if (ShowsSeconds) return Time->SetText(StringFormatUtils::FormatSeconds(seconds, forceShowHours));
  Time->SetText(StringFormatUtils::FormatTimeLeftString(seconds, withLeftText));
  // In some languages, the word for "left" makes the text too long for the label. Then only the time is
  // shown.
  const bool fits = Time->Width == 0 || Time->TextWidth() <= Time->Width;
  if (!fits) Time->SetText(StringFormatUtils::FormatTimeLeftString(seconds));
}

}  // namespace game
