// Tabs: pages that share the same place on the screen, each with its own button.
#pragma once

#include <vector>

#include "engine/component.h"
#include "engine/node.h"
#include "engine/object.h"

namespace game {

class TabButton;

// Base class of pages that are selected with a tab button.
class TabPage : public engine::Component {
 public:
  // Activate is called to show the page, Deactivate to hide it.
  virtual void Activate() { Host().SetActive(true); }
  virtual void Deactivate() { Host().SetActive(false); }
  // Only for tabs of the team page: called when the player goes to another page of the map. The chat tab also
  // gets this call when the player has left the team or has none.
  virtual void ResetView() {}
  // Only called on tabs of the rankings page, once, when the scene starts.
  virtual void Prepare() {}
};

// Shows one page at a time. Starts with the first page whenever its node is activated.
class TabContainer : public engine::Component {
 public:
  void Describe(engine::Fields& fields) override;
  void OnCreated() override;
  void OnEnabled() override { InitTabs(0); }

  void InitTabs(int tabIndex);
  // Selects a page as if its button had been tapped.
  void SelectTab(int tabIndex);
  int SelectedTabIndex() const { return _selectedTabIndex; }

  // Button i selects page i.
  std::vector<engine::Link<TabButton>> TabButtons;
  std::vector<engine::Link<TabPage>> TabPages;

 protected:
  // Called after a page has been activated, including the initial one.
  virtual void OnTabChanged() {}

 private:
  int _selectedTabIndex = 0;
};

}  // namespace game
