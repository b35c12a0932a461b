#include "backend/network_helper.h"

#include "dialogs/dialog_manager.h"

namespace game {

void NetworkHelper::ShowIfConnected(std::string_view dialog, bool showAfterActiveIsClosed) {
  DialogManager::Instance()->ShowDialog(IsThereConnection() ? dialog : "NoConnectionDialog",
                                        {.ShowAfterActiveIsClosed = showAfterActiveIsClosed});
}

}  // namespace game
