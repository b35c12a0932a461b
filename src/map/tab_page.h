// Pages that share one place, and the buttons above them.
#pragma once

#include <vector>

#include "engine/component.h"
#include "engine/node.h"
#include "engine/object.h"

namespace game {

class TabButton;

// One of the pages.
class TabPage : public engine::Component {
 public:
  // It comes into sight, and goes.
  virtual void Activate() { Host().SetActive(true); }
  virtual void Deactivate() { Host().SetActive(false); }
  // The player goes to another page of the map.
  virtual void Leave() {}
  // Once, when the scene is made.
  virtual void Prepare() {}
};

// Shows one page at a time; always the first one when it is switched on.
class TabContainer : public engine::Component {
 public:
  void Describe(engine::Fields& fields) override;
  void OnCreated() override;
  void OnEnabled() override { InitTabs(0); }

  void InitTabs(int tabIndex);
  // As if its button had been tapped.
  void SelectTab(int tabIndex);
  int SelectedTabIndex() const { return _selectedTabIndex; }

  // Button i selects page i.
  std::vector<engine::Link<TabButton>> TabButtons;
  std::vector<engine::Link<TabPage>> TabPages;

 protected:
  // Another page is shown.
  virtual void TabChanged() {}

 private:
  int _selectedTabIndex = 0;
};

}  // namespace game
