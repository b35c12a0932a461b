// Teams by their name.
#pragma once

#include <cstdint>
#include <vector>

#include "engine/tween.h"
#include "map/tab_page.h"
#include "social/suggested_team.h"

namespace engine {
class Label;
}

namespace game {

class NameInput;
class TeamList;

class SearchTeamTab : public TabPage {
 public:
  void Describe(engine::Fields& fields) override;
  void Leave() override;

  void Search();
  // What was found, or that the search failed.
  void CreateEntries(std::vector<SuggestedTeam> teams);
  void ShowError();
  // Begins anew.
  void ClearText();

  engine::Link<NameInput> SearchTextInputField;
  engine::Link<engine::Node> SearchTeamButton, SearchTeamButtonOff;  // one of them is shown
  engine::Link<engine::Label> NoResultsWarning;
  engine::Link<TeamList> Results;
  engine::Link<engine::Node> ShownWithoutTeams;  // before the first search, too

 private:
  void EnableSendButton(bool enabled);
  void HideWarning();
  void Show(std::vector<SuggestedTeam> teams);

  engine::Tween _fadeNoResults;
};

}  // namespace game
