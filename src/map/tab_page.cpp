#include "map/tab_page.h"

#include <utility>

#include "engine/fields.h"
#include "map/tab_button.h"

namespace game {
namespace {
const engine::Register<TabPage> page{"TabPage"};
const engine::Register<TabContainer> container{"TabContainer"};
}  // namespace

void TabContainer::Describe(engine::Fields& fields) {
  fields("TabButtons", TabButtons);
  fields("TabPages", TabPages);
}

void TabContainer::OnCreated() {
  for (int i = 0; i < int(TabButtons.size()); ++i)
    TabButtons[size_t(i)]->OnClick = [this, i] { SelectTab(i); };
}

void TabContainer::InitTabs(int tabIndex) {
  _selectedTabIndex = tabIndex;
  for (int i = 0; i < int(TabButtons.size()); ++i) {
    TabButtons[size_t(i)]->Select(i == tabIndex, false);
    if (i != tabIndex) TabPages[size_t(i)]->Deactivate();
  }
  TabPages[size_t(tabIndex)]->Activate();
  OnTabChanged();
}

void TabContainer::SelectTab(int tabIndex) {
  const int before = std::exchange(_selectedTabIndex, tabIndex);
  if (before != tabIndex) {
    TabButtons[size_t(before)]->Select(false, true);
    TabPages[size_t(before)]->Deactivate();
  }
  TabButtons[size_t(tabIndex)]->Select(true, true);
  if (before == tabIndex) return;
  TabPages[size_t(tabIndex)]->Activate();
  OnTabChanged();
}

}  // namespace game
