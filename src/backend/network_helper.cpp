#include "backend/network_helper.h"

#include "dialogs/dialog_manager.h"
#include "engine/http.h"

namespace game {

bool NetworkHelper::IsThereConnection() { return Connected->value_or(engine::Http::Current().HasNetwork()); }

void NetworkHelper::ShowIfConnected(std::string_view dialog, bool showAfterActiveIsClosed) {
  DialogManager::Instance()->ShowDialog(IsThereConnection() ? dialog : "NoConnectionDialog",
                                        {.ShowAfterActiveIsClosed = showAfterActiveIsClosed});
}

}  // namespace game
