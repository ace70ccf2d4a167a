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
#include "qel/gameplay/guide/api.h"
#include "qel/utils/Audio.h"
#include "qel/utils/LocalStorage.h"

namespace qel {

namespace {

// Of a tap. A Showpiece has no card.
constexpr const char* kPlayCard = "ExertSkill";
constexpr const char* kPlayUnique = "ExertUniqueSkill";

/// Who has hit the gold of the combo's bar once knows what it is for.
std::string timingKey(const Client& client) { return client.roleId() + "_battle_timing"; }
std::string interruptKey(const Client& client) { return client.roleId() + "_battle_interrupt"; }

}  // namespace

BattleHand::BattleHand(Client& client, Table table)
    : Actor(client),
      _table(std::move(table)),
      _promises(client, {.model = _table.model,
                         .taps = _table.promised,
                         .player = _table.player,
                         .play = [this](const BattleInput& input) { return play(input); },
                         .refuse = [this](const BattleInput& input, WhyNot why) { refuse(input, why); },
                         .say = _table.say,
                         .isCardHeld = [this] { return _op->isCardHeld(); }}) {}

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
            answered(input, _table.send(input));
          }};
}

void BattleHand::setOpLayer(BattleOpLayer& op) {
  _op = &op;
  teachTiming(true);
}

void BattleHand::teachTiming(bool byHand) {
  const bool isTold = !wantsGuide(client(), kBarGuide);
  const bool needed = byHand && isTold && !client().storage().boolean(timingKey(client()));
  _op->comboBar().setHints(needed ? text("Battle_TimingHint") : "", needed ? text("Battle_TimingLeft") : "");
}

std::string BattleHand::howToInterrupt() const {
  const BattleModel& battle = _table.model;
  const BattlePlayerModel* acting = battle.comboPlayer();
  if (!acting || acting == &own() || client().storage().boolean(interruptKey(client()))) return {};
  const bool shines = std::ranges::any_of(battle.roles(), [&](const BattleRoleModel& role) {
    return role.owner == _table.player && whyNotUnique(battle, own(), role) == WhyNot::Nothing;
  });
  return shines ? text("Battle_TapToInterrupt", Value::map({{"num", rules::kBreakCost / 1000}})) : std::string();
}

void BattleHand::playCard(const std::string& role, const std::string& card, std::optional<Vec2> dropped) {
  const BattleRoleModel* actor = _table.model.role(role);
  if (!actor || !actor->card(card)) return;
  if (dropped) {
    const BattleRoleObject* at = _table.ground.roleAt(*dropped);
    if (at && !at->isLeft() && at->id() != own().target) tapRole(at->id());
  }
  BattleInput input;
  input.op = kPlayCard;
  input.actor = role;
  input.id = card;
  input.idx = actor->card(card)->place;
  _promises.tap(input);
}

void BattleHand::playUnique(const std::string& role) {
  BattleInput input;
  input.op = kPlayUnique;
  input.actor = role;
  _promises.tap(input);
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
  _promises.forget();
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
  if (possible.empty()) {
    if (const WhyNot why = whyNotOpen(_table.model, own()); why != WhyNot::Nothing) refuse(why);
    return;
  }
  const auto& [role, card] = possible[world().random().random(static_cast<int>(possible.size())) - 1];
  playCard(role, card, std::nullopt);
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

void BattleHand::advance() {
  if (_call) tryCall();
  _promises.advance();
}

Outcome BattleHand::play(const BattleInput& input) {
  const Outcome outcome = _table.send(input);
  if (outcome) answered(input, outcome);
  return outcome;
}

void BattleHand::answered(const BattleInput& input, const Outcome& outcome) {
  if (!outcome) {
    // The battle names one reason; what the player sees may name a better one.
    const WhyNot seen = whyNotPlay(_table.model, own(), input);
    return refuse(input, seen == WhyNot::Nothing ? whyRefused(outcome.reason) : seen);
  }
  if (own().combo.running && input.grade == comboGradeName(ComboGrade::Perfect)) {
    client().storage().set(timingKey(client()), true);
    teachTiming(false);
  }
  RolePlusWidget* panel = _op->panel(input.actor);
  if (input.op == kPlayCard && panel) fly(input, *panel);
  if (input.op == kPlayUnique && !howToInterrupt().empty()) client().storage().set(interruptKey(client()), true);
}

void BattleHand::refuse(const BattleInput& input, WhyNot why) {
  if (RolePlusWidget* panel = _op->panel(input.actor)) panel->refuse(input.id);
  if (why == WhyNot::Energy) _op->energy().refuse();
  // Its words would send the player to the others.
  refuse(why == WhyNot::Busy && whyNoMore(_table.model, own()) != WhyNot::Nothing ? WhyNot::TooSoon : why);
}

void BattleHand::refuse(WhyNot why) {
  _table.say(text(textOf(why)));
  get<Audio>().play("Se_Ty_Error");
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
