/*
 * Runs the page for awakening: what it costs, how much combat it adds and what each level of the
 * relation gives. refreshView redraws it all at setup and at each synchronization of the player,
 * while the success event only starts the celebration. The relation is looked up anew at each use
 * and is null when the hero has none for the piece, in which case its part of the page is hidden.
 * A tap on the main button passes blocked() and the check of the costs before the request goes
 * out.
 */
#include "qel/gameplay/equip/view/EquipEvolveMediator.h"

#include "engine/widgets/Button.h"
#include "engine/widgets/Label.h"
#include "engine/widgets/Panel.h"
#include "qel/base/Events.h"
#include "qel/gameplay/common/GrowthCostsWidget.h"
#include "qel/gameplay/common/StrengthWidget.h"
#include "qel/gameplay/develop/BagSystem.h"
#include "qel/gameplay/develop/EquipSystem.h"
#include "qel/gameplay/develop/Events.h"
#include "qel/gameplay/develop/model/bag/Bag.h"
#include "qel/gameplay/develop/model/hero/HeroNumbers.h"
#include "qel/gameplay/develop/model/hero/Relation.h"
#include "qel/gameplay/equip/view/EquipBaseShowWidget.h"
#include "qel/gameplay/equip/view/EquipPopups.h"

namespace qel {

void EquipEvolveMediator::setupView() {
  _costs = &bindWidget<GrowthCostsWidget>("costs");
  _costs->setPayButton(view().child<Button>("fate_btn"));
  _strength = &bindWidget<StrengthWidget>("strength");
  onTap("fate_btn", &EquipEvolveMediator::onClickUp);
  onTap("bond.btn_skill", &EquipEvolveMediator::onClickSkill);
  mapEvent(EVT_PLAYER_SYNCHRONIZED, &EquipEvolveMediator::refreshView);
  mapEvent(EVT_EQUIP_UPEVOLVE_SUCC, &EquipEvolveMediator::onAwakened);
  // The lambda asks for the hero and the piece when it runs, so the red point follows the piece
  // that is chosen then.
  redPoint("fate_btn", [this] { return get<EquipSystem>().hasSingleEquipRedPointByEvolve(heroId(), piece().getId()); });
  // This comes last, because it uses both widgets bound above and refreshes the red point that was
  // just registered.
  refreshView();
}

const Relation* EquipEvolveMediator::relation() const { return hero().getRelationById(piece().getRelationId()); }

std::string EquipEvolveMediator::blocked() const {
  // With a limit of 3, a piece with 2 stars gets a text that names 3, and a piece with 3 or more
  // gets "".
  const std::int64_t star = piece().getUpEvolveLimit()["Star"].integer();
  return piece().getStar() < star ? text("Equip_Text63", Value::map({{"num", star}})) : std::string();
}

void EquipEvolveMediator::refreshView() {
  const Relation* bond = relation();
  child("bond").setVisible(bond != nullptr);
  if (bond) showRelation(*bond);
  const bool done = piece().isMaxEvolve();
  // Only a change of piece makes the widget forget. A refresh of the same piece leaves it what it
  // has.
  if (_pieceId != piece().getId()) _strength->forget();
  _pieceId = piece().getId();
  // The second number is the hero's whole combat after the step, not the difference. 0 is passed
  // when the piece can't be awakened further.
  _strength->show(
      HeroNumbers::of(hero()).combat,
      done ? 0 : HeroNumbers::with(hero(), onHero(Value::map({{"evolve", piece().getEvolve() + 1}}))).combat);
  _costs->setVisible(!done);
  child("done").setVisible(done);
  child("fate_btn").setVisible(!done);
  const std::string why = done ? "" : blocked();
  _costs->show(done ? Amounts() : piece().getUpEvolveCost(), why.empty());
  view().child<Button>("fate_btn").setStyle(why.empty() ? Button::Style::Main : Button::Style::Quiet);
  setText("fate_btn", why.empty() ? text("Equip_Wear") : why);
  refreshRedPoints();
}

void EquipEvolveMediator::showRelation(const Relation& bond) {
  const int level = bond.getLevel();
  const std::string called = Relation::getName(world(), level, bond.getConfig());
  setText("bond.namelabel1", called);
  setText("bond.level", text("Hero_TieLevel", Value::map({{"level", level}, {"most", bond.getMaxLevel()}})));
  child("bond.btn_skill").setVisible(bond.getChangeSkillIds().has_value());
  Node& list = child("bonds");
  // Lines are kept and used again. After a relation with 5 levels, one with 3 leaves the last two
  // hidden, and lines are cloned only when there are too few.
  for (const auto& line : list.children()) line->setVisible(false);
  for (int step = 1; step <= bond.getMaxLevel(); ++step) {
    const auto place = static_cast<std::size_t>(step - 1);
    if (list.children().size() <= place)
      onTap(list.add(child("effect").clone()), [this] {
        if (relation()->getChangeSkillIds()) onClickSkill();
      });
    auto& line = list.children()[place]->setVisible(true).as<Panel>();
    const bool next = step == level + 1;
    line.setLook(next ? "lit flat" : "slot");
    line.setOpacity(step > level + 1 ? 150 : 255);
    line.child("tick").setVisible(step <= level);
    line.child("next").setVisible(next);
    line.child("lock").setVisible(step > level + 1);
    line.child<Label>("text").setStyle(Skin::text("small left", next ? Surface::Lit : Surface::Night));
    // The next level also tells the relation's new name, if it changes.
    const std::string name = Relation::getName(world(), step, bond.getConfig());
    const bool renames = next && name != called;
    line.child<Label>("text").setText((renames ? name + ": " : "") +
                                      Relation::getShortEffectDesc(world(), step, bond.getConfig()));
  }
}

void EquipEvolveMediator::onClickUp() {
  if (const std::string why = blocked(); !why.empty()) {
    showTip(why);
    // More stars are what is missing, so the tap leads to the tab where they are added.
    return screen().openTab(EquipViewType::kStar);
  }
  if (get<BagSystem>().checkCostEnough(piece().getUpEvolveCost(), Shortage::Source))
    get<EquipSystem>().requestFadteEquipStar(heroId(), piece().getId());
}

void EquipEvolveMediator::onClickSkill() {
  // This needs a relation that changes a skill. The button is hidden without one, and the other
  // callers check for the skills first.
  const auto skills = relation()->getChangeSkillIds();
  popup(kActiveSuperSkillTipView, {heroId(), skills->slotId, skills->before, skills->after, relation()->getIsActive()});
}

void EquipEvolveMediator::onAwakened(const EquipChanged& change) {
  // The event can be about another piece than the one shown, and without a relation there would be
  // no level for the popup to tell.
  if (change.equipId != piece().getId() || !relation()) return;
  screen().getEquipShow().runUpAnim();
  popup(kEquipUpEvolveSuccView, {heroId(), piece().getId(), relation()->getLevel()}, [this](const None&) {
    // Only the first level goes on to show the skill. The relation is read again here, as this
    // runs later than the lines above.
    if (relation()->getLevel() == 1 && relation()->getChangeSkillIds()) onClickSkill();
  });
}

}  // namespace qel
