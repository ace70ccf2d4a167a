#include "qel/battle/view/BattleHand.h"

#include <algorithm>
#include <iterator>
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
// Seconds, long enough for the next tap of a hurrying hand to begin.
constexpr double kNextTap = 1;

/// Who has hit the gold of the combo's bar once knows what it is for.
std::string timingKey(const Client& client) { return client.roleId() + "_battle_timing"; }
std::string interruptKey(const Client& client) { return client.roleId() + "_battle_interrupt"; }

/// Nobody has the word yet, or the rival has it.
bool isTheirs(WhyNot why) { return why == WhyNot::NotYet || why == WhyNot::TheirScene || why == WhyNot::TheirAnswer; }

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
  ask(input);
}

void BattleHand::playUnique(const std::string& role) {
  BattleInput input;
  input.op = kPlayUnique;
  input.actor = role;
  ask(input);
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
  _table.promised.clear();
  _early.clear();
  _kept.clear();
  _sent.clear();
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

void BattleHand::ask(const BattleInput& input) {
  const WhyNot why = whyNot(input);
  std::vector<BattleInput>& promised = _table.promised;
  // Gold is gone by the time when whatever was tapped before has been played. A hand that hurries on to a Showpiece
  // meets it by chance.
  const double now = client().clock().seconds();
  const bool isOnGold = why == WhyNot::Nothing && own().combo.running &&
                        (input.op == kPlayCard || now >= _cardsUntil) &&
                        gradeAt(own().combo, _table.model.tapTime()) == ComboGrade::Perfect;
  if (const auto again = std::ranges::find_if(
          promised, [&](const BattleInput& other) { return other.actor == input.actor && other.id == input.id; });
      again != promised.end()) {
    if (isTheirs(why)) return _table.say(text("Battle_ComesNextTurn"));
    if (isOnGold) {
      std::rotate(promised.begin(), again, again + 1);
      return playPromised();
    }
    if (!isKept(input) || hasCardToPlay(_table.model, own())) return sayWhen(input);
    _kept.erase({input.actor, input.id});
    return playPromised();
  }
  const bool isForNextWave = why == WhyNot::NoFoes && hasNextWave();
  if (!comes(why) && !isForNextWave) {
    if (isEarly(why)) keepEarly(input);
    return refuse(input, why);
  }
  const bool soon = promised.empty() && isSoon(input);
  if (!own().combo.running && !_table.model.breaking) {
    // A Showpiece that begins the turn would take it from the cards: it comes after them, or when a hand that hurries
    // on from it to the first card rests.
    if (input.op == kPlayUnique && hasCardToPlay(_table.model, own())) _kept.emplace(input.actor, input.id);
    if (input.op == kPlayCard && now < _cardsUntil)
      std::erase_if(_kept, [](const auto& thing) { return thing.second.empty(); });
  }
  promised.insert(isOnGold ? promised.begin() : promised.end(), input);
  _cardsUntil = input.op == kPlayUnique && isOnGold ? 0 : now + kNextTap;
  playPromised();
  if (!_table.model.isPromised(input.actor, input.id)) return;
  if (isForNextWave) return _table.say(text("Battle_ComesNextTurn"));
  if (!soon || comesLast(input)) sayWhen(input);
}

void BattleHand::sayWhen(const BattleInput& input) const {
  const char* when = !comesLast(input) ? "Battle_ComesNext"
                     : isKept(input)   ? "Battle_ComesAfterCards"
                                       : "Battle_WaitsForCards";
  _table.say(text(when, Value::map({{"name", text(_table.model.role(input.actor)->name)}})));
}

/// It could still be played a blink ago.
bool BattleHand::hasNextWave() const {
  const BattleModel& battle = _table.model;
  return !battle.breaking && std::ranges::any_of(battle.players, [this](const BattlePlayerModel& player) {
    return &player != &own() && player.wave < player.waves;
  });
}

/// Before anybody could read that it comes.
bool BattleHand::isSoon(const BattleInput& input) const {
  constexpr double kBlink = 350;
  const BattleRoleModel* actor = _table.model.role(input.actor);
  const double back = actor && actor->works > 0 ? actor->freeAt : 0;
  return std::max(back, own().combo.next) < _table.model.time + kBlink;
}

bool BattleHand::waits() const {
  return _call || std::ranges::any_of(_table.promised, [this](const BattleInput& input) {
           return !comesLast(input) && comes(whyNot(input));
         });
}

bool BattleHand::holdsBack() const {
  return std::ranges::any_of(_table.promised, [this](const BattleInput& input) { return comesLast(input); });
}

bool BattleHand::playLast() {
  const bool kept = holdsBack();
  _kept.clear();
  _cardsUntil = 0;
  playPromised();
  return kept;
}

void BattleHand::advance() {
  if (_call) tryCall();
  keepReturned();
  playEarly();
  playPromised();
}

/// The turn may come in a moment, or the Flair and the light that the cards before it still bring.
bool BattleHand::isEarly(WhyNot why) const {
  const bool isBrought = why == WhyNot::Flair || why == WhyNot::Energy;
  return isTheirs(why) || (isBrought && own().combo.running && !_table.model.breaking);
}

void BattleHand::keepEarly(const BattleInput& input) {
  std::erase_if(_early, [&](const Early& tap) { return tap.input.actor == input.actor && tap.input.id == input.id; });
  _early.push_back({input, client().clock().seconds()});
}

/// What was tapped a moment before it could go.
void BattleHand::playEarly() {
  constexpr double kMoment = 1.6;
  std::erase_if(_early, [now = client().clock().seconds()](const Early& tap) { return tap.at < now - kMoment; });
  std::vector<Early> taps;
  std::ranges::copy_if(_early, std::back_inserter(taps),
                       [this](const Early& tap) { return !isEarly(whyNot(tap.input)); });
  if (taps.empty()) return;
  std::erase_if(_early, [this](const Early& tap) { return !isEarly(whyNot(tap.input)); });
  std::ranges::stable_partition(taps, [](const Early& tap) { return tap.input.op == kPlayCard; });
  for (const Early& tap : taps) {
    // It was told that it can't go, which is no longer true.
    _table.say(text("Battle_AsTapped"));
    ask(tap.input);
  }
}

void BattleHand::playPromised() {
  // Nothing but another Showpiece can follow a Showpiece.
  std::vector<BattleInput>& promised = _table.promised;
  std::ranges::stable_partition(promised, [](const BattleInput& input) { return input.op == kPlayCard; });
  for (std::size_t next = 0; next < promised.size();) {
    const BattleInput input = promised[next];
    if (!staysPromised(input)) {
      promised.erase(promised.begin() + static_cast<std::ptrdiff_t>(next));
      continue;
    }
    // The bar waits, so nothing is lost by the order of the taps.
    if (!_table.model.breaking && !comesLast(input) && comes(whyNot(input))) return;
    ++next;
  }
}

bool BattleHand::staysPromised(const BattleInput& input) {
  if (comesLast(input)) return true;
  WhyNot why = whyNot(input);
  if (why == WhyNot::TooSoon) return true;
  if (why == WhyNot::Nothing) {
    BattleInput now = input;
    now.grade = comboGradeName(gradeAt(own().combo, _table.model.tapTime()));
    const Outcome outcome = _table.send(now);
    if (outcome) {
      answered(now, outcome);
      if (_kept.erase({input.actor, input.id}) > 0) _table.say(text("Battle_AsTapped"));
      return false;
    }
    why = whyRefused(outcome.reason);
  }
  // Where scenes can be interrupted a tap belongs to its moment. Elsewhere it outlasts the scene, as long as there is
  // somebody to play it.
  const bool isLost = why == WhyNot::Over || why == WhyNot::Folded || why == WhyNot::Played || why == WhyNot::Flair;
  if (comes(why)) return true;
  if (!_table.model.breaking && !isLost) {
    if (isTheirs(why) || why == WhyNot::NoFoes) _kept.emplace(input.actor, input.id);
    return true;
  }
  _kept.erase({input.actor, input.id});
  // Its last foe has fallen meanwhile, which is no mistake.
  if (why != WhyNot::Over && why != WhyNot::NotYet && why != WhyNot::NoFoes) refuse(input, why);
  return false;
}

bool BattleHand::comesLast(const BattleInput& input) const {
  if (input.op != kPlayUnique) return false;
  const bool hasCard = hasCardToPlay(_table.model, own());
  if (isKept(input)) return !own().combo.running || hasCard;
  return hasCard && !_table.model.breaking && (_op->isCardHeld() || client().clock().seconds() < _cardsUntil);
}

std::string BattleHand::whenKeptComes() const {
  const BattleModel& battle = _table.model;
  const auto kept = std::ranges::find_if(battle.promised, [this](const BattleInput& input) { return isKept(input); });
  if (kept == battle.promised.end()) return {};
  if (isTheirs(whyNotNow(battle)) || isTheirs(whyNotOpen(battle, own()))) return text("Battle_ComesNextTurn");
  return comesLast(*kept) && hasCardToPlay(battle, own())
             ? text("Battle_ComesAfterCards", Value::map({{"name", text(battle.role(kept->actor)->name)}}))
             : std::string();
}

void BattleHand::keepReturned() {
  const bool isWon = whyNotOpen(_table.model, own()) == WhyNot::NoFoes;
  std::vector<BattleInput> returned;
  std::erase_if(_sent, [&](const BattleInput& input) {
    const BattleRoleModel* actor = _table.model.role(input.actor);
    if (!actor) return true;
    const BattleRoleModel::Card* card = actor->card(input.id);
    const bool isBack = input.op == kPlayUnique ? actor->works == 0 && actor->uniqueReady()
                                                : card && card->status == CardStatus::Normal;
    if (isBack && isWon && !_table.model.isPromised(input.actor, input.id)) returned.push_back(input);
    return isBack || actor->works == 0;
  });
  _table.promised.insert(_table.promised.begin(), returned.begin(), returned.end());
}

void BattleHand::answered(const BattleInput& input, const Outcome& outcome) {
  if (!outcome) {
    // The battle names one reason; what the player sees may name a better one.
    const WhyNot seen = whyNot(input);
    return refuse(input, seen == WhyNot::Nothing ? whyRefused(outcome.reason) : seen);
  }
  if (own().combo.running && input.grade == comboGradeName(ComboGrade::Perfect)) {
    client().storage().set(timingKey(client()), true);
    teachTiming(false);
  }
  RolePlusWidget* panel = _op->panel(input.actor);
  if (input.op == kPlayCard && panel) fly(input, *panel);
  if (input.op == kPlayUnique && !howToInterrupt().empty()) client().storage().set(interruptKey(client()), true);
  if (!_table.model.breaking && (input.op == kPlayCard || input.op == kPlayUnique)) _sent.push_back(input);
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

WhyNot BattleHand::whyNot(const BattleInput& input) const {
  const BattleRoleModel* actor = _table.model.role(input.actor);
  if (!actor) return WhyNot::Nothing;
  if (input.op == kPlayUnique) return whyNotUnique(_table.model, own(), *actor);
  const BattleRoleModel::Card* card = actor->card(input.id);
  return card ? whyNotCard(_table.model, own(), *actor, *card) : WhyNot::Played;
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
