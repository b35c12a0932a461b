#include "map/tab_page.h"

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
  const size_t selected = size_t(tabIndex);
  for (size_t i = 0; i < TabButtons.size(); ++i) {
    TabButtons[i]->Select(i == selected, false);
    if (i != selected) TabPages[i]->Deactivate();
  }
  TabPages[selected]->Activate();
  OnTabChanged();
}

void TabContainer::SelectTab(int tabIndex) {
  const size_t previous = size_t(_selectedTabIndex), selected = size_t(tabIndex);
  _selectedTabIndex = tabIndex;
  if (selected == previous) return TabButtons[selected]->Select(true, true);  // only plays its animation
  TabButtons[previous]->Select(false, true);
  TabPages[previous]->Deactivate();
  TabButtons[selected]->Select(true, true);
  TabPages[selected]->Activate();
  OnTabChanged();
}

}  // namespace game
