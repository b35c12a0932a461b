#include <sys/utsname.h>

#include "engine/application.h"
#include "engine/routine.h"
#include "shell/log_manager.h"
#include "shell/task.h"
#include "shell/tessary_native_tools.h"

namespace game {
namespace {

template <class... Args>
void Log(std::string_view format, const Args&... args) {
  LogManager::Debug(LogTags::NativeToolsSupport, format, args...);
}

engine::Routine RespondEmptyLater(std::function<void(std::string)> onRead) {
  co_await engine::Seconds(0.5f);
  onRead("");
}

}  // namespace

DeviceNames EditorTessaryNativeTools::Names() const {
  utsname kernel{};
  uname(&kernel);
  return {kernel.machine, kernel.sysname, std::string(kernel.sysname) + " " + kernel.release};
}

void EditorTessaryNativeTools::CreateLocalNotification(const LocalNotification& notification) {
  Log("Editor: Create local notification with title: {0} with delay of {1} secs.", notification.Title,
      notification.DelaySeconds);
}

void EditorTessaryNativeTools::CancelNotifications() { Log("Editor: Cancel all notifications."); }

void EditorTessaryNativeTools::ShowNativeForceUpdateMessage(std::string_view title, std::string_view message,
                                                            std::string_view button, std::string_view url) {
  Log("Editor: Show native force update popup: {0} - {1} - {2} - {3}", title, message, button, url);
  if (!engine::Application::Instance()) return;
  engine::Application::ShowMessage(std::string(title), std::string(message));
  engine::Application::OpenInBrowser(std::string(url));
}

void EditorTessaryNativeTools::CancelNativeForceUpdateMessage() {
  Log("Editor: Dismiss native force update popup if exists.");
}

bool EditorTessaryNativeTools::CanShowNativeReviewPopup() {
  Log("Editor: Native request review popup is not supported.");
  return false;
}

bool EditorTessaryNativeTools::ShowNativeReviewPopup() { return CanShowNativeReviewPopup(); }

void EditorTessaryNativeTools::StartTraceroute(std::string_view) {
  Log("Editor: Traceroute is not supported.");
}

void EditorTessaryNativeTools::ReadDataFromCloud(std::string_view, std::function<void(std::string)> onRead) {
  Log("Editor: Cloud read triggered.");
  StartTask(RespondEmptyLater(std::move(onRead)), LifeTime::App);
}

void EditorTessaryNativeTools::WriteDataToCloud(std::string_view, std::string_view) {
  Log("Editor: Write to cloud.");
}

void EditorTessaryNativeTools::ShowConsentPopup(const ConsentTexts&, std::function<void()>,
                                                std::function<void()> onAccept) {
  Log("Editor: Show Consent Popup is not supported.");
  onAccept();
}

void EditorTessaryNativeTools::HideNativePopup() { Log("Editor: Hide Native Popup is not supported."); }

}  // namespace game
