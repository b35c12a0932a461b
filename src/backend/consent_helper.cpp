#include "backend/consent_helper.h"

#include <algorithm>
#include <utility>

#include "analytics/event_sender.h"
#include "backend/account_commands.h"
#include "backend/backend_caller.h"
#include "data/level_helper.h"
#include "data/preference_keys.h"
#include "data/user_id_helper.h"
#include "engine/format.h"
#include "engine/preferences.h"
#include "engine/texts.h"
#include "shell/addresses.h"
#include "shell/date_time_extensions.h"
#include "shell/log_manager.h"
#include "shell/string_extensions.h"
#include "shell/task.h"
#include "shell/tessary_native_tools.h"

namespace game {
namespace {

enum ConsentStatus { STATUS_SHOW, STATUS_ACCEPTED };
// What the player has done in the pop-up, as reported to analytics.
enum ConsentAnswer { OpenedLink, Accepted };

engine::Preferences& Preferences() { return engine::Preferences::Current(); }

void ReportAnswer(ConsentAnswer answer) {
  EventSender::SendEventThreaded("ConsentPopup", LevelHelper::Instance()->GetHighestLevelUserWon() + 1,
                                 answer, engine::ToText(UserIdHelper::Instance()->UserId));
}

}  // namespace

std::optional<ConsentData> ConsentData::Parse(std::string_view text) {
  const auto parts = StringExtensions::Split(text, ':');
  const auto userId = engine::ToNumber<int64_t>(parts[0]);
  if (parts.size() != 3 || !userId || *userId == 0) return {};
  return ConsentData{*userId, engine::ToNumber<int64_t>(parts[1]).value_or(0), parts[2] == "1"};
}

std::string ConsentData::Text() const {
  const std::string time = Timestamp > 0 ? engine::ToText(Timestamp) : "";
  return engine::Format("{0}:{1}:{2}", UserId, time, Sent ? 1 : 0);
}

std::vector<ConsentData> ConsentHelper::ReadRecords() {
  const std::string text = Preferences().GetString(PreferenceKeys::CONSENT_USERS);
  std::vector<ConsentData> records;
  for (std::string_view part : StringExtensions::Split(text, ','))
    if (const auto record = ConsentData::Parse(part)) records.push_back(*record);
  return records;
}

void ConsentHelper::SaveRecords(const std::vector<ConsentData>& records) {
  std::string text;
  for (const ConsentData& record : records) text += (text.empty() ? "" : ",") + record.Text();
  Preferences().SetString(PreferenceKeys::CONSENT_USERS, text);
  Preferences().Save();
}

void ConsentHelper::ShowConsentPopup() {
  TessaryNativeTools::Instance()->ShowConsentPopup(
      {engine::Term("ConsentTitle"), engine::Term("ConsentContent"), engine::Term("ConsentOkButton"),
       engine::Term("ConsentTerms"), engine::Term("ConsentPrivacy"), Address("PrivacyPolicy"),
       Address("TermsOfService")},
      [] { Instance()->OnTapConsentPopup(); }, [] { Instance()->OnAcceptConsentPopup(); });
}

void ConsentHelper::MarkShowConsent() { Preferences().SetInt(PreferenceKeys::CONSENT_STATUS, STATUS_SHOW); }

bool ConsentHelper::IsInitialConsentAccepted() const {
  return Preferences().GetInt(PreferenceKeys::CONSENT_INITIAL) == 1;
}

void ConsentHelper::AcceptInitialConsent() { Preferences().SetInt(PreferenceKeys::CONSENT_INITIAL, 1); }

void ConsentHelper::AddConsentData(const ConsentData& added) {
  if (added.UserId == 0) return;
  auto records = ReadRecords();
  if (std::any_of(records.begin(), records.end(),
                  [&](auto& record) { return record.UserId == added.UserId; }))
    return;
  records.push_back(added);
  SaveRecords(records);
}

void ConsentHelper::UpdateConsentUserTimestamps() {
  const std::string text = Preferences().GetString(PreferenceKeys::CONSENT_TIMESTAMP);
  auto records = ReadRecords();
  for (ConsentData& record : records)
    if (record.Timestamp <= 0) record.Timestamp = engine::ToNumber<int64_t>(text).value_or(0);
  SaveRecords(records);
}

void ConsentHelper::ConsumeConsentUser(int64_t userId) {
  auto records = ReadRecords();
  for (ConsentData& record : records)
    if (record.UserId == userId) record.Sent = true;
  SaveRecords(records);
}

// Sends nothing if there is no server: each request would then fail and be retried every few seconds.
void ConsentHelper::SendConsentData() {
  auto records = ReadRecords();
  std::erase_if(records, [](const ConsentData& record) { return record.Sent || record.Timestamp <= 0; });
  LogManager::Debug(LogTags::ConsentHelper, "Consents to send: {0}", records.size());
  if (records.empty() || !BackendCaller::HasServer()) return;
  CommandList commands;
  for (const ConsentData& record : records) commands.Add<ConsentAddCommand>(record.Timestamp, record.UserId);
  BackendCaller::Send(std::move(commands));
}

void ConsentHelper::TrySendCommandsAgain() {
  if (!_sendConsentTask.Running()) _sendConsentTask = StartTask(WaitAndSendConsentData(*this), LifeTime::App);
}

engine::Routine ConsentHelper::WaitAndSendConsentData(engine::Ref<ConsentHelper> helper) {
  co_await engine::Seconds(6);
  if (helper) helper->SendConsentData();
}

void ConsentHelper::OnTapConsentPopup() { ReportAnswer(OpenedLink); }

// Stores the consent, and sends it for the player's account. If they have no account yet, the first login
// sends it.
void ConsentHelper::OnAcceptConsentPopup() {
  ReportAnswer(Accepted);
  const int64_t now = DateTimeExtensions::NowInTotalSeconds() * 1000;
  Preferences().SetString(PreferenceKeys::CONSENT_TIMESTAMP, engine::ToText(now));
  Preferences().SetInt(PreferenceKeys::CONSENT_STATUS, STATUS_ACCEPTED);
  UpdateConsentUserTimestamps();
  const int64_t userId = UserIdHelper::Instance()->UserId;
  if (userId != 0) {
    AcceptInitialConsent();
    AddConsentData({userId, now});
    SendConsentData();
  }
  Preferences().Save();
  const std::function<void()> onAccept = std::exchange(_onAcceptCallback, nullptr);
  if (onAccept) onAccept();
}

}  // namespace game
