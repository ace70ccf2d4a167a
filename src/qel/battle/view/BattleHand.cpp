#include "qel/battle/view/BattleHand.h"

#include <algorithm>
#include <utility>

#include "config/ConfigReader.h"
#include "engine/Action.h"
#include "engine/Pictures.h"
#include "legs/World.h"
#include "qel/battle/core/BattleRules.h"
#include "qel/battle/view/BattleNumbers.h"
#include "qel/gameplay/develop/model/skill/SkillRow.h"
#include "qel/utils/Audio.h"
#include "qel/utils/LocalStorage.h"

namespace qel {

namespace {

// Milliseconds in which a tap that came too soon still counts.
constexpr double kPatience = 700;

/// Who has hit the gold of the combo's bar once knows what it is for.
std::string timingKey(const Client& client) { return client.roleId() + "_battle_timing"; }

}  // namespace

BattleOpLayer::Listener BattleHand::listener() {
  return {.panel = {.playCard = [this](const std::string& role, const std::string& card,
                                       std::optional<Vec2> dropped) { playCard(role, card, dropped); },
                    .playUnique = [this](const std::string& role) { playUnique(role); },
                    .explain = _table.explain,
                    .pictureOf = [](const std::string& skill) { return Pictures::icon(skill, 64); },
                    .patternOf =
                        [this](const std::string& skill) {
                          return papersOf(world().config().row<SkillRow>(skill).hitEffect).shape;
                        },
                    .text = [this](std::string_view key) { return text(key); },
                    .interrupt = text("Battle_Interrupt", Value::map({{"num", rules::kBreakCost / 1000}})),
                    .play = [this](std::string_view sound) { get<Audio>().play(sound); },
                    .say = _table.say},
          .hero = {.dragged =
                       [this](HeroCardWidget& hero, Vec2 at) {
                         _call.reset();
                         _table.ground.showNewcomer(hero.figure(), _table.ground.inviteAt(at));
                       },
                   .dropped =
                       [this](HeroCardWidget& hero, Vec2 at) {
                         const int cell = _table.ground.inviteAt(at);
                         _table.ground.endInvitation();
                         callHero(hero, cell);
                       },
                   .tapped =
                       [this](HeroCardWidget& hero) {
                         callHero(hero, _table.ground.firstFreeCell(hero.card().trait == "TANK"));
                       },
                   .canceled =
                       [this] {
                         _table.ground.endInvitation();
                         _table.ground.hideNewcomer();
                       }},
          .otherHeroes = [this] {
            BattleInput input;
            input.op = "ForceRefresh";
            endCall();
            ask(std::move(input));
          }};
}

void BattleHand::setOpLayer(BattleOpLayer& op) {
  _op = &op;
  teachTiming(true);
}

void BattleHand::teachTiming(bool byHand) {
  const bool needed = byHand && !client().storage().boolean(timingKey(client()));
  _op->comboBar().setHints(needed ? text("Battle_TimingHint") : "", needed ? text("Battle_TimingLeft") : "");
}

void BattleHand::playCard(const std::string& role, const std::string& card, std::optional<Vec2> dropped) {
  const BattleRoleModel* actor = _table.model.role(role);
  if (!actor || !actor->card(card)) return;
  if (dropped) {
    const BattleRoleObject* at = _table.ground.roleAt(*dropped);
    if (at && !at->isLeft() && at->id() != own().target) tapRole(at->id());
  }
  ask(cardOf(*actor, card));
}

BattleInput BattleHand::cardOf(const BattleRoleModel& actor, const std::string& card) const {
  BattleInput input;
  input.op = "ExertSkill";
  input.actor = actor.id;
  input.id = card;
  input.idx = actor.card(card)->place;
  input.grade = comboGradeName(gradeAt(own().combo, _table.model.tapTime()));
  return input;
}

void BattleHand::playUnique(const std::string& role) { ask(uniqueOf(role)); }

BattleInput BattleHand::uniqueOf(const std::string& role) const {
  BattleInput input;
  input.op = "ExertUniqueSkill";
  input.actor = role;
  input.grade = comboGradeName(gradeAt(own().combo, _table.model.tapTime()));
  return input;
}

void BattleHand::callHero(HeroCardWidget& hero, int cell) {
  hero.goHome();
  endCall();
  if (!hasRoom(_table.model, own())) return refuse(WhyNot::NoRoom);
  if (cell == 0) return;
  _call.emplace();
  _call->op = "SpawnUnit";
  _call->id = hero.card().id;
  _call->idx = hero.place();
  _call->cell = cell;
  _table.ground.showNewcomer(hero.figure(), cell);
  tryCall();
}

void BattleHand::tryCall() {
  const Outcome outcome = _table.send(*_call);
  const WhyNot why = outcome ? WhyNot::Nothing : whyRefused(outcome.reason);
  const bool later = comes(why) || why == WhyNot::TheirScene || why == WhyNot::TheirAnswer || why == WhyNot::NotYet;
  if (!outcome && later) return;
  const BattleInput call = *_call;
  endCall();
  answered(call, outcome);
}

void BattleHand::endCall() {
  _call.reset();
  _table.ground.hideNewcomer();
}

void BattleHand::forget() {
  _wish.reset();
  _showpiece.reset();
  endCall();
}

void BattleHand::tapRole(const std::string& id) {
  const BattleRoleObject* role = _table.ground.role(id);
  const BattleRoleModel* model = _table.model.role(id);
  if (!role || !model || role->isLeft() || !role->isLive()) return;
  if (own().target == id) return playAnyCard();
  BattleInput input;
  input.op = "SwitchTarget";
  input.cell = model->cell;
  if (_table.send(input)) get<Audio>().play("Se_Alert_Change_Target");
}

void BattleHand::playAnyCard() {
  const auto possible = playable();
  if (possible.empty()) return;
  const auto& [role, card] = possible[world().random().random(static_cast<int>(possible.size())) - 1];
  playCard(role, card, std::nullopt);
}

bool BattleHand::canShow() const {
  return std::ranges::any_of(_table.model.roles(), [this](const BattleRoleModel& role) {
    return role.owner == _table.player && whyNotUnique(_table.model, own(), role) == WhyNot::Nothing;
  });
}

std::vector<std::pair<std::string, std::string>> BattleHand::playable() const {
  std::vector<std::pair<std::string, std::string>> possible;
  for (const BattleRoleModel& role : _table.model.roles())
    for (const BattleRoleModel::Card& card : role.cards())
      if (role.owner == _table.player && whyNotCard(_table.model, own(), role, card) == WhyNot::Nothing)
        possible.emplace_back(role.id, card.id);
  return possible;
}

// --- answers

/// When a tap that came too soon can count: its fighter has to come back, and a Showpiece opens the bar only near its
/// end. 0 when that is too late.
double BattleHand::comesAt(const BattleInput& input) const {
  const BattlePlayerModel::Combo& combo = own().combo;
  const BattleRoleModel* actor = _table.model.role(input.actor);
  if (!actor || !combo.running || (actor->works > 0 && !isBackInTime(*actor, combo))) return 0;
  if (!comes(whyNot(input))) return 0;
  return std::max(actor->works > 0 ? actor->freeAt : 0, combo.next);
}

/// Showpieces outlast a wave.
bool BattleHand::comesWithNextWave(const BattleInput& input) const {
  const BattleModel& battle = _table.model;
  const BattleRoleModel* actor = battle.role(input.actor);
  if (battle.breaking || input.op != "ExertUniqueSkill" || !actor || !actor->uniqueReady()) return false;
  const bool hasFoes = std::ranges::any_of(battle.roles(), [this](const BattleRoleModel& role) {
    return role.owner != _table.player && role.standing() && role.hp > 0;
  });
  const bool hasMore = std::ranges::any_of(battle.players, [this](const BattlePlayerModel& player) {
    return player.id != _table.player && player.wave < player.waves;
  });
  return battle.reinforcing || (!hasFoes && hasMore);
}

/// Where scenes can be interrupted a tap belongs to its moment. Elsewhere it waits, for the next scene if need be, as
/// long as there is somebody to play it.
bool BattleHand::staysPromised(const BattleInput& input) const {
  const BattleRoleModel* actor = _table.model.role(input.actor);
  if (_table.model.breaking || !actor || (input.op == "ExertSkill" && !actor->card(input.id))) return false;
  const WhyNot why = whyNot(input);
  return why != WhyNot::Over && why != WhyNot::Folded && why != WhyNot::Played && why != WhyNot::Flair;
}

bool BattleHand::waits() const {
  if (_call || !_wish) return _call.has_value();
  return comes(whyNot(_wish->input)) && (!own().combo.running || comesAt(_wish->input) > 0);
}

void BattleHand::ask(BattleInput input) {
  const Outcome outcome = _table.send(input);
  const bool isPromised = _wish && _wish->promised;
  const bool isSame = _wish && _wish->input.actor == input.actor && _wish->input.id == input.id;
  if (!outcome && isPromised && isSame) return _table.say(text("Battle_ComesNext"));
  const bool nextWave = !outcome && comesWithNextWave(input);
  const double until = comesAt(input);
  // It would only let time run out for somebody else.
  const bool isLate = !_table.model.breaking && own().combo.running && until == 0;
  const bool isSoon = !outcome && comes(whyRefused(outcome.reason)) && comes(whyNot(input, outcome)) && !isLate;
  if (!isPromised && (isSoon || nextWave)) {
    const WhyNot why = whyNot(input, outcome);
    // There is still time for somebody else.
    if (until == 0 && why == WhyNot::Busy) _table.say(text(textOf(why)));
    const bool comesNext = nextWave || until > _table.model.time + kPatience / 2;
    if (comesNext) _table.say(text("Battle_ComesNext"));
    _wish = Wish{std::move(input), std::max(until, _table.model.time) + kPatience, comesNext && !_table.model.breaking};
    return;
  }
  const bool takesOver = outcome || _table.model.breaking;
  if (isSame || (takesOver && !isPromised)) _wish.reset();
  answered(input, outcome);
}

/// The battle gives it back when the last foe of a wave falls before the blow.
void BattleHand::keepShowpiece() {
  const BattleRoleModel* actor = _table.model.role(_showpiece->actor);
  if (actor && actor->works > 0) return;
  const BattleInput input = *std::exchange(_showpiece, std::nullopt);
  if (_wish || !comesWithNextWave(input)) return;
  _table.say(text("Battle_ComesNext"));
  _wish = Wish{input, 0, true};
}

void BattleHand::advance() {
  if (_call) tryCall();
  if (_showpiece) keepShowpiece();
  if (!_wish) return;
  Wish wish = *_wish;
  wish.input.grade = comboGradeName(gradeAt(own().combo, _table.model.tapTime()));
  const Outcome outcome = _table.send(wish.input);
  const WhyNot why = outcome ? WhyNot::Nothing : whyRefused(outcome.reason);
  if (!outcome && comes(why) && _table.model.time < wish.until) return;
  if (!outcome && staysPromised(wish.input)) return;
  _wish.reset();
  // Its last foe may have fallen meanwhile, which is no mistake.
  if (why != WhyNot::NotYet && why != WhyNot::Over) answered(wish.input, outcome);
}

void BattleHand::answered(const BattleInput& input, const Outcome& outcome) {
  RolePlusWidget* panel = _op->panel(input.actor);
  if (outcome) {
    if (own().combo.running && input.grade == comboGradeName(ComboGrade::Perfect)) {
      client().storage().set(timingKey(client()), true);
      teachTiming(false);
    }
    if (input.op == "ExertSkill" && panel) fly(input, *panel);
    if (input.op == "ExertUniqueSkill") _showpiece = input;
    return;
  }
  const WhyNot why = whyNot(input, outcome);
  if (panel) panel->refuse(input.id);
  if (why == WhyNot::Energy) _op->energy().refuse();
  refuse(why);
}

void BattleHand::refuse(WhyNot why) {
  _table.say(text(textOf(why)));
  get<Audio>().play("Se_Ty_Error");
}

WhyNot BattleHand::whyNot(const BattleInput& input) const {
  const BattleRoleModel* actor = _table.model.role(input.actor);
  if (actor && input.op == "ExertUniqueSkill") return whyNotUnique(_table.model, own(), *actor);
  if (actor && input.op == "ExertSkill")
    for (const BattleRoleModel::Card& card : actor->cards())
      if (card.id == input.id) return whyNotCard(_table.model, own(), *actor, card);
  return WhyNot::Nothing;
}

/// The battle names one reason; what the player sees may name a better one.
WhyNot BattleHand::whyNot(const BattleInput& input, const Outcome& outcome) const {
  WhyNot known = whyNot(input);
  if (known == WhyNot::Nothing) known = whyRefused(outcome.reason);
  // Its words send the player to the others.
  return known == WhyNot::Busy && !canPlay() ? WhyNot::TooSoon : known;
}

void BattleHand::fly(const BattleInput& input, RolePlusWidget& panel) {
  get<Audio>().play("play_card");
  const BattleRoleObject* role = _table.ground.role(input.actor);
  std::unique_ptr<Node> card = panel.copyOf(input.id);
  if (!card || !role) return;
  Node& flying = _table.screen.add(std::move(card));
  flying.setVisible(true).setPosition(_table.screen.fromWorld(panel.cardPlace(input.id)));
  const Vec2 to = _table.screen.fromWorld(_table.ground.effects().toWorld(role->middle()));
  flying.run(moveTo(0.24f, to).eased(Ease::inCubic));
  flying.run(sequence({scaleTo(0.24f, {0.05f, 0.7f}).eased(Ease::inCubic), removeSelf()}));
}

}  // namespace qel
