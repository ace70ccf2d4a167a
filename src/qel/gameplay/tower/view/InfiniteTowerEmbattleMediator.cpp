/*
 * Lets the player edit the team in a widget and compares its combat value with what the floor
 * needs. Each edit marks the team as changed and refreshes the figures; the save button and the
 * back action then share one path, which sends the team only if that mark is set.
 */
#include "qel/gameplay/tower/view/InfiniteTowerEmbattleMediator.h"

#include <algorithm>

#include "qel/base/ResetSystem.h"
#include "qel/gameplay/common/GameStyle.h"
#include "qel/gameplay/common/TopInfoWidget.h"
#include "qel/gameplay/tower/view/TowerTeam.h"

namespace qel {

void InfiniteTowerEmbattleMediator::enterWithData(const TowerEmbattle& data) {
  showTopInfo(*this, text("Infinite_Tower_UI_2"));
  const int waves = towerLayout(world(), _tower.getFloor()).waves();
  _team = &bindWidget<BattleTeamWidget>(view(), towerTeam(world(), [this] {
                                          _changed = true;
                                          refresh();
                                        }));
  _team->setTeam(_tower.getTeam());
  _team->sortList();
  // The caller's wave may be 2 on a floor that takes one team, so it is limited to the waves there
  // are.
  _team->showWave(std::clamp(data.waveIndex, 1, waves));
  onTap("bottom.button_auto", [this] { _system.requestAutoTeamUp(); });
  onTap("bottom.btn_save", [this] { save(); });
  onTap("main.button_wave", [this, waves] {
    // Wraps around: with two waves, 1 % 2 + 1 is 2 and 2 % 2 + 1 is 1.
    _team->showWave(_team->wave() % waves + 1);
    refresh();
  });
  child("main.button_wave").setVisible(waves > 1);
  // The tower's team replaces the one in the widget, and clearing the mark keeps a later exit from
  // sending it again.
  mapEvent(EVT_INFINITETOWER_CHANGETEAM_SUCC, [this](const auto&) {
    _changed = false;
    _team->setTeam(_tower.getTeam());
    refresh();
  });
  mapEvent(EVT_RESET_DONE, [this](const auto&) {
    // On a new day the floor may take fewer heroes, so this team could not be saved.
    if (!_tower.hasBegunToday()) dismiss();
  });
  refresh();
}

void InfiniteTowerEmbattleMediator::refresh() {
  // Both figures use the team being edited, not the saved one, since the needed value also depends
  // on the team.
  const double combat = _tower.getCombat(_team->team());
  setText("main.combat.mine", GameStyle::amountText(static_cast<std::int64_t>(combat)));
  setText("main.combat.suits",
          text("Infinite_Tower_UI_6", Value::map({{"power", GameStyle::amountText(static_cast<std::int64_t>(
                                                                _tower.getNeededCombat(_team->team())))}})));
  setText("main.wave", text("Infinite_Tower_UI_5", Value::map({{"index", _team->wave()}})));
  child("main.wave").setVisible(child("main.button_wave").visible());
}

void InfiniteTowerEmbattleMediator::save() {
  if (!_changed) return dismiss();
  // A team that isn't allowed keeps the screen open with its edits still marked as changed.
  if (!_tower.allows(_team->team())) return showTip(text("Team_TEXT_5"));
  _system.requestTeamUp(_team->team(), false, bind([this] { dismiss(); }));
}

}  // namespace qel
