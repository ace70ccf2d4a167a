/*
 * Lets the player arrange one team at a time for a hard point, then starts the fight there. The
 * tab callback swaps the editor page, and that page's battle callback leads to fight(). _data
 * carries the point and the starting team from entry to fight; switching tabs doesn't change
 * either.
 */
#include "qel/gameplay/stage/view/HardStageEmbattleMediator.h"

#include <algorithm>

#include "qel/base/widgets/TabBtnWidget.h"
#include "qel/gameplay/common/TopInfoWidget.h"
#include "qel/gameplay/develop/model/GameTypes.h"
#include "qel/gameplay/stage/controller/StageSystem.h"
#include "qel/gameplay/stage/model/HardStagePoint.h"
#include "qel/gameplay/team/api.h"

namespace qel {

void HardStageEmbattleMediator::enterWithData(const HardStageEmbattle& data) {
  _data = data;
  // With a selectIndex of 0 the point's own start index is used, raised to at least 1: a stored 0
  // becomes 1, a stored 2 stays 2.
  if (const auto* point = dynamic_cast<HardStagePoint*>(get<StageSystem>().getPointById(data.pointId));
      point && data.selectIndex == 0)
    _data.selectIndex = std::max(1, point->getStartBattleIndex());
  showTopInfo(*this, text("Stage_Hard_Teams"));
  bindWidget<TabBtnWidget>(
      "tab_panel", {.btnDatas = {{text("Stage_Hard_UI_2"), "weatherSun"}, {text("Stage_Hard_UI_3"), "weatherMoon"}},
                    .onClickTab = [this](int team) { showTab(team); },
                    .selected = _data.selectIndex == 2 ? 2 : 1});
}

void HardStageEmbattleMediator::showTab(int team) {
  // Removing the other team's page saves that team. The page is made anew when its tab is selected again.
  const std::string slots[] = {"editors.sun", "editors.moon"};
  // For team 1, slots[2 - 1] is the moon slot to empty and slots[1 - 1] the sun slot to fill. Only
  // 1 and 2 are valid here.
  removePages(slots[2 - team]);
  child(slots[2 - team]).setVisible(false);
  child(slots[team - 1]).setVisible(true);
  showPage(slots[team - 1], kSpStageTeamView,
           {.teamType = std::string(TeamType::kHard),
            .environment = std::string(GameEnvType::kHard),
            .battleCallback = [this] { fight(); },
            .wave = team});
}

void HardStageEmbattleMediator::fight() {
  auto* point = dynamic_cast<HardStagePoint*>(get<StageSystem>().getPointById(_data.pointId));
  if (!point) return dismiss();
  // Must come before requestEnter, which is given the point's id but not the starting team.
  point->setStartBattleIndex(_data.selectIndex);
  get<StageSystem>().requestEnter(_data.pointId);
}

}  // namespace qel
