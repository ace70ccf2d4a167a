/*
 * Runs the screen on which a player starts, raises, breaks through and sets aside the potentials
 * of one hero. _heroId and _index say what is shown: enterWithData sets both, binds the widgets,
 * and then calls refresh, which redraws the fan and the card from the game state. onClickUp turns
 * the state of the chosen potential into a request and leaves the view alone. New numbers appear
 * when EVT_PLAYER_SYNCHRONIZED brings the next refresh, while onChanged adds only sound and
 * movement. The widget pointers are null until they are bound, so refresh can't run earlier.
 */
#include "qel/gameplay/potential/view/HeroPotentialMediator.h"

#include <array>
#include <cmath>
#include <numbers>

#include "engine/Action.h"
#include "engine/widgets/Button.h"
#include "engine/widgets/Cutout.h"
#include "engine/widgets/Label.h"
#include "qel/base/AlertView.h"
#include "qel/base/Events.h"
#include "qel/gameplay/activity/api.h"
#include "qel/gameplay/common/FittingFigure.h"
#include "qel/gameplay/common/GrowthCostsWidget.h"
#include "qel/gameplay/common/StrengthWidget.h"
#include "qel/gameplay/develop/BagSystem.h"
#include "qel/gameplay/develop/HeroSystem.h"
#include "qel/gameplay/develop/model/hero/Hero.h"
#include "qel/gameplay/develop/model/hero/HeroNumbers.h"
#include "qel/gameplay/develop/model/unlock/SystemKeeper.h"
#include "qel/gameplay/potential/view/HeroPotentialAttrlWidget.h"
#include "qel/gameplay/recruit/api.h"
#include "qel/utils/Audio.h"
#include "qel/utils/Movements.h"

namespace qel {
namespace {

using State = PotentialState;
// Indexes run from 1 to this number, in the loops and in the node names "fan.blade1" to
// "fan.blade8". kPositions is read at index - 1, so it needs one entry for each.
constexpr int kPotentials = 8;
// How far the chosen potential's part of the fan stands out, in design pixels.
constexpr float kChosenOffset = 16;
// Where each potential's part of the fan lies unless the potential is chosen, in design pixels.
constexpr std::array<Vec2, kPotentials> kPositions = {
    {{192, 300}, {211, 347}, {238, 396}, {294, 402}, {346, 402}, {393, 383}, {429, 347}, {448, 300}}};

}  // namespace

void HeroPotentialMediator::enterWithData(const OpenPotential& data) {
  _heroId = get<HeroSystem>().getOwnHero(data.heroId);
  // Leaves before any event is mapped, because refresh would otherwise use widgets that were never
  // bound.
  if (_heroId.empty()) return after(0, [this] { dismiss(); });
  // The index has to name an existing node and position, so a 9 would become 8 and choose the last
  // potential.
  _index = std::min(get<HeroPotentialSystem>().getPotentialBreakInitIndex(_heroId), kPotentials);
  child("fan.hero").add(fittingFigure(_heroId, 300, 1.9f));
  _attributes = &bindWidget<HeroPotentialAttrlWidget>("card");
  _strength = &bindWidget<StrengthWidget>("card.strength");
  _costs = &bindWidget<GrowthCostsWidget>("card.foot.costs");
  _costs->setPayButton(view().child<Button>("card.foot.btn_up"), true);
  // Leads to the draws that bring the goods for potentials.
  onTap("gotoActivity", [this] {
    isPotentialTreasureOpen(client()) ? push(kRecruitEquipView, {.tabType = 2}) : showTip(text("ActivityCommon_Tip04"));
  });
  setClickEnv("potential.goto_activity_view", "gotoActivity");
  badge(child("gotoActivity.stones"),
        [this] { child("gotoActivity.stones").setVisible(hasPotentialTreasureRedPoint(client())); });
  onTap("btn_inner", [this] { popup(kHeroInnerAttrView, {_heroId}); });
  onTap("btn_back", [this] { dismiss(); });
  onTap("card.foot.btn_up", &HeroPotentialMediator::onClickUp);
  setClickEnv("potential.view_btn", "card.break.viewbtn");
  setClickEnv("potentialStart.break_view", "card.foot.btn_up");
  // Each lambda copies its index, since the loop variable is gone by the time of a tap.
  for (int index = 1; index <= kPotentials; ++index)
    onTap("potentailpanel" + std::to_string(index), [this, index] { onClickPotential(index); });
  mapEvent(EVT_PLAYER_SYNCHRONIZED, &HeroPotentialMediator::refresh);
  mapEvent<PotentialChanged>(EVT_POTENTIAL_START_SUCC,
                             [this](const PotentialChanged& change) { onChanged(change, "Se_Effect_Unlock"); });
  mapEvent<PotentialChanged>(EVT_POTENTIAL_UP_SUCC,
                             [this](const PotentialChanged& change) { onChanged(change, "Se_Click_Levelup"); });
  // A breakthrough skips onChanged, because the popup that opens here plays a sound of its own.
  // Changes of other heroes are ignored, as they are there.
  mapEvent<PotentialChanged>(EVT_POTENTIAL_BREAK_SUCC, [this](const PotentialChanged& change) {
    if (change.heroId == _heroId) popup(kHeroPotentialBreakSuccView, {change.heroId, change.index});
  });
  mapEvent<PotentialChanged>(EVT_POTENTIAL_CANCELSKILL_SUCC,
                             [this](const PotentialChanged& change) { onChanged(change, "Se_Click_Common_Tab_2"); });
  refresh();
}

void HeroPotentialMediator::didFinishLaunching() { notifyWaiting("enter_strength_potential_view"); }

void HeroPotentialMediator::refresh() {
  // Redraws all the parts and not just the chosen one, since a new choice moves two of them: the
  // former one back and the new one out.
  for (int index = 1; index <= kPotentials; ++index) showPotential(index);
  child("btn_inner").setVisible(SystemKeeper(world()).isUnlock("Inner_Attr").unlocked);
  child("gotoActivity").setGray(!isPotentialTreasureOpen(client()));
  _attributes->refreshView(chosen(), _heroId);
  showStep();
}

void HeroPotentialMediator::showPotential(int index) {
  const HeroPotential& potential = *get<HeroPotentialSystem>().getPotential(_heroId, index);
  const State state = potential.getState();
  const bool open = potential.getOpenStatus() == 1, done = state == State::kSucc, next = state == State::kCanUnLock;
  const std::string number = std::to_string(index);
  auto& part = view().child<Cutout>("fan.blade" + number);
  // The order of the tests decides: a finished potential gets "bladeFull" even if it still counts
  // as open.
  part.setCutout(done ? "bladeFull" : open ? "bladeLit" : next ? "bladeNext" : "bladeDark");
  // Turns degrees into radians for std::sin and std::cos: 90 becomes about 1.57.
  const float angle = part.rotation() * std::numbers::pi_v<float> / 180;
  const Vec2 at = kPositions[static_cast<std::size_t>(index - 1)];
  const float out = index == _index ? kChosenOffset : 0;
  // Shifts the chosen part along its own direction. At rotation 0 it lies 16 pixels further in y,
  // at rotation 90 it lies 16 pixels further in x. The other parts have an offset of 0 and stay in
  // place.
  part.setPosition(at.x + out * std::sin(angle), at.y + out * std::cos(angle));
  Node& knob = child("potentailpanel" + number);
  knob.child<Cutout>("knob").setCutout(done ? "knobFull" : open ? "knobLit" : "knobDark");
  knob.child("level").setVisible(open);
  knob.child<Label>("level").setText(std::to_string(potential.getLv()));
  knob.child("plus").setVisible(next);
  knob.child("lock").setVisible(!open && !next);
  // Marks potentials that the player can act on now: one that can be started, or an open,
  // unfinished one whose cost the bag covers. The cost is checked only in the second case.
  knob.child("news").setVisible(next || (open && !done && get<BagSystem>().checkCostEnough(potential.getCost())));
}

/// Shows the next step of the chosen potential: the hero's combat after it, its costs, and its button.
void HeroPotentialMediator::showStep() {
  const HeroPotential& potential = chosen();
  const State state = potential.getState();
  // Costs and a combat forecast exist only for raising and breaking through. In the other states
  // the strength widget gets 0 and the costs widget an empty list.
  const bool canRise = state == State::kUp || state == State::kBreak;
  const Hero& hero = *get<HeroSystem>().getHeroById(_heroId);
  // Describes the step as a supposed change, keyed by the potential's index. Raising potential 3
  // from level 4 gives {"potentials": {"3": {"lv": 5}}}, breaking it through gives {"potentials":
  // {"3": {"broken": 1}}}. HeroNumbers::with then works out the combat with that change, while the
  // hero stays as it is.
  const Value step = state == State::kBreak ? Value::map({{"broken", 1}}) : Value::map({{"lv", potential.getLv() + 1}});
  const Value change = Value::map({{"potentials", Value::map({{std::to_string(_index), step}})}});
  _strength->show(HeroNumbers::of(hero).combat, canRise ? HeroNumbers::with(hero, change).combat : 0);
  _costs->setVisible(canRise);
  _costs->show(canRise ? potential.getCost() : Amounts());
  const bool isOff =
      get<HeroPotentialSystem>().getPotentialSkillStatus(_heroId, _index) == PotentialSkillStatus::KSkillCancel;
  child("card.foot.btn_up").setVisible(state != State::kLock);
  view().child<Button>("card.foot.btn_up").setStyle(state == State::kSucc ? Button::Style::Quiet : Button::Style::Main);
  // The last two texts are meant for a finished potential, whose skill can be taken up or put
  // aside. A locked potential reaches them too, but its button is hidden above.
  setText("card.foot.btn_up", text(state == State::kCanUnLock ? "HeroPotential_Start"
                                   : state == State::kUp      ? "HeroPotential_Up"
                                   : state == State::kBreak   ? "HeroPotential_Break"
                                   : isOff                    ? "HeroPotential_TakeUp"
                                                              : "HeroPotential_PutAside"));
  child("card.hint").setVisible(state == State::kLock || state == State::kCanUnLock || state == State::kUp);
  setText("card.hint", state == State::kLock
                           ? text("HeroPotential_Locked", Value::map({{"level", potential.getConfig()["HeroLevel"]}}))
                           : text("HeroPotential_What"));
}

void HeroPotentialMediator::onClickPotential(int index) {
  const HeroPotential& potential = *get<HeroPotentialSystem>().getPotential(_heroId, index);
  _index = index;
  // Comes before refresh, whose showStep hands the widget the numbers of the new choice.
  _strength->forget();
  refresh();
  // A locked potential can be chosen like the others, so that the card tells at which hero level
  // it opens. The shaking knob and the error sound are added to that.
  if (potential.getState() != State::kLock) return;
  child("potentailpanel" + std::to_string(index)).run(rock());
  get<Audio>().play("Se_Ty_Error");
}

void HeroPotentialMediator::onClickUp() {
  HeroPotentialSystem& potentials = get<HeroPotentialSystem>();
  switch (chosen().getState()) {
    case State::kCanUnLock:
      return potentials.requestPotentialStart(_heroId, _index);
    case State::kSucc:
      // One request switches the skill both ways. Taking it up again needs no question, putting an
      // active one aside does.
      if (potentials.getPotentialSkillStatus(_heroId, _index) != PotentialSkillStatus::kSkillActive)
        return potentials.requestPotentialCancelSkill(_heroId, _index);
      // Asks first, because the same button broke the potential through a moment ago.
      return popup(kAlertView, {.content = text("HeroPotential_AsideAsk"), .sureBtn = true, .cancelBtn = true},
                   [this, index = _index](const AlertAnswer& answer) {
                     // Uses the index copied when the question was asked, so the answer still
                     // concerns that potential if another has been chosen since.
                     if (answer.response == AlertResponse::kOK)
                       get<HeroPotentialSystem>().requestPotentialCancelSkill(_heroId, index);
                   });
    case State::kUp:
    case State::kBreak:
      // If the goods don't suffice, the tap ends here and no request is sent.
      if (!get<BagSystem>().checkCostEnough(chosen().getCost(), Shortage::Source)) return;
      if (chosen().getState() == State::kUp) return potentials.requestPotentialUp(_heroId, _index);
      return potentials.requestPotentialBreak(_heroId, _index);
    // Nothing to request, and showStep hides the button in this state.
    case State::kLock:
      break;
  }
}

// Pops the knob of the changed potential even if another one is chosen. The card pops only if it
// shows that potential.
void HeroPotentialMediator::onChanged(const PotentialChanged& change, const char* sound) {
  if (change.heroId != _heroId) return;
  get<Audio>().play(sound);
  Movements::pop(child("potentailpanel" + std::to_string(change.index)));
  if (change.index == _index) _attributes->refreshPotentialLv();
}

}  // namespace qel
