// Tab for finding teams by name.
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
  void ResetView() override;

  void Search();
  // Show the results, or say that the search has failed.
  void CreateEntries(std::vector<SuggestedTeam> teams);
  void ShowError();
  // Clears the text and the results.
  void ClearText();

  engine::Link<NameInput> SearchTextInputField;
  engine::Link<engine::Node> SearchTeamButton, SearchTeamButtonOff;  // one of them is shown
  engine::Link<engine::Label> NoResultsWarning;
  engine::Link<TeamList> Results;
  engine::Link<engine::Node> ShownWithoutTeams;  // visible while the list of results is empty

 private:
  void EnableSendButton(bool enabled);
  void FadeInWarning();
  void HideWarning();
  void Show(std::vector<SuggestedTeam> teams);

  engine::Tween _fadeNoResults;
};

}  // namespace game
