#include "dialogs/new_levels_dialog.h"

#include "engine/application.h"
#include "engine/fields.h"
#include "shell/addresses.h"

namespace game {
namespace {
const engine::Register<NewLevelsDialog> registered{"NewLevelsDialog"};
}

void NewLevelsDialog::Describe(engine::Fields& fields) {
  GenericMessageDialog::Describe(fields);
  fields.Action("UpdateClicked", [this] { UpdateClicked(); });
}

void NewLevelsDialog::UpdateClicked() {
  engine::Application::OpenInBrowser(Address("Store"));
  Close();
}

}  // namespace game
