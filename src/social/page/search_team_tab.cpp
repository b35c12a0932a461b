#include "social/page/search_team_tab.h"

#include <utility>

#include "engine/fields.h"
#include "engine/label.h"
#include "engine/utf8.h"
#include "shell/log_manager.h"
#include "social/join_reason.h"
#include "social/name_input.h"
#include "social/page/team_list.h"
#include "social/social_helper.h"
#include "ui/toast_manager.h"

namespace game {
namespace {
const engine::Register<SearchTeamTab> registered{"SearchTeamTab"};
constexpr float FadeSeconds = 0.8f;
}  // namespace

void SearchTeamTab::Describe(engine::Fields& fields) {
  fields("SearchTextInputField", SearchTextInputField);
  fields("SearchTeamButton", SearchTeamButton);
  fields("SearchTeamButtonOff", SearchTeamButtonOff);
  fields("NoResultsWarning", NoResultsWarning);
  fields("Results", Results);
  fields("ShownWithoutTeams", ShownWithoutTeams);
  fields.Action("Search", [this] { Search(); });
}

void SearchTeamTab::Search() {
  HideWarning();
  const std::string text = SearchTextInputField->Name();
  // Unlike in new names, punctuation counts as well: "R&B" is long enough. So are two Chinese characters.
  const bool isTooShort = engine::TruncateText(text, 2) == text && !SearchTextInputField->IsLongEnough();
  if (isTooShort) return ToastManager::ShowTerm("Error_ThreeCharacters");
  EnableSendButton(false);
  SocialHelper::Instance()->RequestSearchTeams(text);
}

void SearchTeamTab::EnableSendButton(bool enabled) {
  SearchTeamButton->SetActive(enabled);
  SearchTeamButtonOff->SetActive(!enabled);
}

// Tells the player that no team was found.
void SearchTeamTab::FadeInWarning() {
  engine::Label& label = *NoResultsWarning;
  label.Host().SetActive(true);
  label.Color.A = 0;
  _fadeNoResults = engine::Animate(
      &label, [&label] { return label.Color.A; }, [&label](float alpha) { label.Color.A = alpha; }, 1,
      FadeSeconds);
}

void SearchTeamTab::HideWarning() {
  _fadeNoResults.Kill();
  NoResultsWarning->Host().SetActive(false);
}

void SearchTeamTab::CreateEntries(std::vector<SuggestedTeam> teams) {
  LogManager::Debug(LogTags::SearchTeamAction, "Search result count is: {0}", teams.size());
  EnableSendButton(true);
  HideWarning();
  if (teams.empty()) FadeInWarning();
  Show(std::move(teams));
}

void SearchTeamTab::Show(std::vector<SuggestedTeam> teams) {
  ShownWithoutTeams->SetActive(teams.empty());
  Results->Show(std::move(teams), JoinReason::REF_SEARCH);
}

void SearchTeamTab::ShowError() {
  EnableSendButton(true);
  ToastManager::ShowTerm("Error_TryAgain");
}

void SearchTeamTab::ResetView() { Results->ScrollToTop(); }

void SearchTeamTab::ClearText() {
  HideWarning();
  SearchTextInputField->Clear();
  Show({});
}

}  // namespace game
