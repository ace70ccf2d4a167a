/*
 * Shows a tab for each adventure team and below it the editor page of the chosen one. The tab
 * widget reports the number of a tapped tab, and showTab swaps the pages. The data kept on entry
 * decides there whether the page also gets a callback that starts the fight.
 */
#include "qel/gameplay/adventure/view/AdventureEmbattleMediator.h"

#include <algorithm>

#include "qel/base/widgets/TabBtnWidget.h"
#include "qel/gameplay/adventure/controller/AdventureSystem.h"
#include "qel/gameplay/adventure/model/AdventureStage.h"
#include "qel/gameplay/common/TopInfoWidget.h"
#include "qel/gameplay/develop/model/GameTypes.h"
#include "qel/gameplay/team/api.h"

namespace qel {

void AdventureEmbattleMediator::enterWithData(const AdventureTeams& data) {
  _data = data;
  // Index 0 means that the caller named no fight, so the next one at the current stop is used.
  // This has to be settled before the tabs are built, because the selected tab and the fight
  // callback depend on it.
  if (const AdventureStage stage(world()); _data.battleIndex == 0)
    _data.battleIndex = stage.getBattleIndex(stage.getAdventurePoint());
  showTopInfo(*this, text("Adventure_Teams"));
  setClickEnv("embattle.backBtn", "btn_back");
  TabBtnWidget::Data tabs{.btnDatas = {},
                          .onClickTab = [this](int team) { showTab(team); },
                          .selected = std::clamp(_data.battleIndex, 1, AdventureStage::kStars)};
  for (int team = 1; team <= AdventureStage::kStars; ++team)
    tabs.btnDatas.push_back({text("Adventure_Team", Value::map({{"num", team}})), "star"});
  bindWidget<TabBtnWidget>("tab_panel", std::move(tabs));
}

void AdventureEmbattleMediator::showTab(int team) {
  // The pages of the other teams are removed, which saves their changes, and made anew when they are needed.
  for (int other = 1; other <= AdventureStage::kStars; ++other) {
    const std::string slot = "editors.team" + std::to_string(other);
    if (other != team) removePages(slot);
    child(slot).setVisible(other == team);
  }
  // Stays empty unless a stop was given and this team is the one whose fight is next there.
  std::function<void()> fight;
  if (!_data.pointId.empty() && team == _data.battleIndex)
    fight = [this] { get<AdventureSystem>().requestEnterAdventureBattle(_data.pointId); };
  showPage("editors.team" + std::to_string(team), kSpStageTeamView,
           {.teamType = std::string(TeamType::kAdventure),
            .environment = std::string(GameEnvType::kAdventure),
            .battleCallback = fight,
            .wave = team});
}

}  // namespace qel
