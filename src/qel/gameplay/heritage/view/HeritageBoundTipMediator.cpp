/*
 * Shows the skill of one hall at its present and its next level, and asks for the raise. Only the
 * hall's id is kept; refresh looks the hall up again on entry and whenever the player is
 * synchronized, so it draws the current state. A tap goes to onClickUp, which checks the costs and
 * sends the request. The success events add just a sound and a movement, as the new numbers come
 * with the synchronization.
 */
#include "qel/gameplay/heritage/view/HeritageBoundTipMediator.h"

#include <algorithm>

#include "engine/widgets/Bar.h"
#include "engine/widgets/Button.h"
#include "engine/widgets/Cell.h"
#include "qel/base/Events.h"
#include "qel/gameplay/common/GrowthCostsWidget.h"
#include "qel/gameplay/common/StrengthWidget.h"
#include "qel/gameplay/develop/BagSystem.h"
#include "qel/gameplay/develop/model/PrototypeFactory.h"
#include "qel/gameplay/develop/model/skill/SkillPrototype.h"
#include "qel/gameplay/develop/model/team/CombatSystem.h"
#include "qel/utils/Audio.h"
#include "qel/utils/Movements.h"

namespace qel {
namespace {

std::string effectOf(const Actor& actor, const HeritageHallSkill& skill, int level) {
  return actor.world().get<PrototypeFactory>().getSkillPrototype(skill.getSkillId()).getDesc(level);
}

}  // namespace

void HeritageBoundTipMediator::enterWithData(const OpenHall& data) {
  _hallId = data.hallId;
  // The popup closes through a zero delay, after this method has returned. Returning here also
  // keeps refresh from being connected, which would dereference the missing hall.
  if (!get<HeritageSystem>().getHallById(_hallId)) return after(0, [this] { close(); });
  _costs = &bindWidget<GrowthCostsWidget>("main.costs");
  _costs->setPayButton(view().child<Button>("main.upbtn"));
  _strength = &bindWidget<StrengthWidget>("main.strength");
  onTap("main.upbtn", &HeritageBoundTipMediator::onClickUp);
  // In refresh the button is disabled for too low a worth, so the hint asks for more masks.
  keep(view().child<Button>("main.upbtn").refused().connect([this] { showTip(text("Heritage_MoreMasks")); }));
  mapEvent(EVT_PLAYER_SYNCHRONIZED, &HeritageBoundTipMediator::refresh);
  for (const auto& event : {EVT_HERITAGEUNLOCKSKILL_SUCC, EVT_HERITAGEUPSKILL_SUCC})
    mapEvent<HeritageChanged>(event, [this](const HeritageChanged&) {
      get<Audio>().play("Se_Click_Levelup");
      Movements::pop(child("main.head.item"));
    });
  refresh();
  setClickEnv("HeritageBoundTipView.up_btn", "main.upbtn");
  notifyWaiting("enter_heritageHallSkill_view");
}

void HeritageBoundTipMediator::refresh() {
  HeritageHallModel& hall = *get<HeritageSystem>().getHallById(_hallId);
  const HeritageHallSkill& skill = hall.getSkill();
  const int level = skill.getLevel();
  // At the highest level the next effect, the worth, the costs and the button are all hidden,
  // because nothing is left to raise.
  const bool done = level >= skill.getMaxLevel();
  Cell& cell = view().child<Cell>("main.head.item");
  cell.setIcon(skill.getId());
  cell.setQuality(5);
  setText("main.head.words.name", skill.getName());
  setText("main.head.words.level", text("Hero_LevelNum", Value::map({{"level", level}})));
  child("main.now").setVisible(level > 0);
  // Level 0 means not learnt yet, so there is no present effect to show. At level 2 of 5 the popup
  // shows the effects of levels 2 and 3.
  if (level > 0) setText("main.now.text", effectOf(*this, skill, level));
  child("main.next").setVisible(!done);
  if (!done) setText("main.next.text", effectOf(*this, skill, level + 1));

  const double needed = skill.getNeedValue(), worth = hall.getTotalValue();
  child("main.worth").setVisible(!done);
  // A need of 0 counts as met, which also avoids dividing by it. A worth of 30 with a need of 120
  // fills 25 percent.
  view()
      .child<Bar>("main.worth.bar")
      .setPercent(needed > 0 ? static_cast<float>(std::min(100.0, 100 * worth / needed)) : 100);
  setText("main.worth.text", text("Heritage_WorthOf", Value::map({{"num", worth}, {"need", needed}})));
  const CombatSystem combat(world());
  const auto now = static_cast<std::int64_t>(combat.getSimpleTeamCombat(TeamType::kMain));
  std::int64_t then = now;
  // The combat with the next level is measured inside the callback. It writes to a local that is
  // read right below, so previewSkill must run it before returning. At the highest level both
  // numbers stay equal.
  if (!done)
    hall.previewSkill(level + 1,
                      [&] { then = static_cast<std::int64_t>(combat.getSimpleTeamCombat(TeamType::kMain)); });
  _strength->show(now, then);
  _costs->setVisible(!done);
  _costs->show(done ? Amounts() : skill.getCost());
  child("main.upbtn").setVisible(!done);
  // Only the worth counts here; the costs are checked at the tap.
  view().child<Button>("main.upbtn").setEnabled(worth >= needed);
  setText("main.upbtn", text(level == 0 ? "Heritage_Learn" : "Heritage_Raise"));
}

void HeritageBoundTipMediator::onClickUp() {
  const HeritageHallModel& hall = *get<HeritageSystem>().getHallById(_hallId);
  if (get<BagSystem>().checkCostEnough(hall.getSkill().getCost(), Shortage::Source))
    get<HeritageSystem>().requestUpHeritageSkill(_hallId);
}

}  // namespace qel
