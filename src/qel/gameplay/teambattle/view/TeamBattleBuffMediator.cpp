/*
 * Fills a popup with one cell per buff and sends the player's choice to the server. The ids are
 * read once on entry and the cells are added in the same order, so one index serves for _buffIds,
 * the cells and _curSelectIndex. A tap on a cell only moves the selection and redraws. The choice
 * goes out with the OK button, and the popup closes when the answer comes.
 */
#include "qel/gameplay/teambattle/view/TeamBattleBuffMediator.h"

#include "config/ConfigReader.h"
#include "engine/Pictures.h"
#include "engine/widgets/Cell.h"
#include "engine/widgets/Label.h"
#include "qel/gameplay/develop/model/skill/SkillRow.h"
#include "qel/gameplay/teambattle/controller/TeamBattleSystem.h"

namespace qel {

void TeamBattleBuffMediator::enterWithData() {
  const TeamBattle& team = get<TeamBattleSystem>().getTeamBattle();
  _buffIds = team.getSortBuffs();
  for (std::size_t i = 0; i < _buffIds.size(); ++i) {
    Node& cell = child("main.buffs").add(child("buff").clone());
    const SkillRow& skill = world().config().row<SkillRow>(_buffIds[i]);
    cell.setVisible(true).setName(_buffIds[i]);
    cell.child<Label>("title").setText(text(skill.name));
    cell.child<Label>("desc").setText(text(skill.desc));
    cell.child<Cell>("icon").setPicture(Pictures::icon(skill.icon, 64));
    cell.child<Cell>("icon").setQuality(4);
    onTap(cell, [this, i] { onClickSelect(i); });
    // Without a match the index keeps its initial 0, so the first buff is marked.
    if (_buffIds[i] == team.own().buffId) _curSelectIndex = i;
  }
  onTap("main.btn_ok", [this] {
    get<TeamBattleSystem>().ask(protocol::teambattle::kSelectBuff, {_buffIds[_curSelectIndex]},
                                bind([this](const Nothing&) { close(); }));
  });
  refresh();
}

void TeamBattleBuffMediator::onClickSelect(std::size_t index) {
  // Asked anew at each tap, because a teammate may have taken the buff since the cells were last
  // drawn.
  if (get<TeamBattleSystem>().getTeamBattle().isOtherPlayerBuff(_buffIds[index]))
    return showTip(text("TeamBattle_Tip6"));
  _curSelectIndex = index;
  refresh();
}

void TeamBattleBuffMediator::refresh() {
  const auto& cells = child("main.buffs").children();
  for (std::size_t i = 0; i < cells.size(); ++i) {
    cells[i]->child<Cell>("icon").setChosen(i == _curSelectIndex);
    cells[i]->setOpacity(get<TeamBattleSystem>().getTeamBattle().isOtherPlayerBuff(_buffIds[i]) ? 110 : 255);
  }
}

}  // namespace qel
