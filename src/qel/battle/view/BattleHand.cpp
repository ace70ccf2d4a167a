/*
 * Turns taps and drags on cards, heroes and fighters into inputs for the battle, and shows the
 * player how they were answered. Cards go through `_tapQueue`, which calls play() when it tries
 * one; a called hero waits in `_call`, which tryCall() sends until the battle accepts or finally
 * refuses it. advance() drives both and has to be called regularly. While a hand is blocked, cards
 * and targets are turned away. Explanations share two info widgets, which are made at first use
 * and then only hidden.
 */
#include "qel/battle/view/BattleHand.h"

#include <algorithm>
#include <utility>

#include "config/ConfigReader.h"
#include "engine/Action.h"
#include "engine/Design.h"
#include "engine/Layout.h"
#include "engine/Pictures.h"
#include "engine/Stage.h"
#include "legs/World.h"
#include "qel/battle/controller/BattleSession.h"
#include "qel/battle/core/BattleContext.h"
#include "qel/battle/core/BattlePlayer.h"
#include "qel/battle/core/BattleRules.h"
#include "qel/battle/core/Unit.h"
#include "qel/battle/view/BattleNumbers.h"
#include "qel/battle/view/BattleRoleInfoWidget.h"
#include "qel/battle/view/BattleSkillInfoWidget.h"
#include "qel/battle/view/Prompter.h"
#include "qel/gameplay/develop/model/skill/SkillRow.h"
#include "qel/utils/Audio.h"

namespace qel {

// The parameter is empty once it has been moved, so all that follows reads `_context`. The queue
// and the listener hold `this`, so they must not be used after this object is gone.
BattleHand::BattleHand(Client& client, Node& view, Context context)
    : ScreenPart(client, view),
      _context(std::move(context)),
      _tapQueue({.battle = _context.model,
                 .player = _context.player,
                 .clock = client.clock(),
                 .burst = [&client] { return client.stage().burst(); },
                 .play = [this](const BattleInput& input) { return play(input); },
                 .refuse = [this](const BattleInput& input, WhyNot why) { refuse(input, why); },
                 .say = _context.say}),
      _op(view.make<BattleOpLayer>(listener())) {
  _op.setName("op").setAnchor({0, 0}).setZ(-10);
  // Touches on the waiting hero go on to its card, with which the player can carry it to another cell.
  keep(_context.ground.calledHeroTouched().connect([this](const Touch& touch) {
    // The id is kept from the first touch on, because the drag resets `_call`. Without it the
    // later phases would no longer find the card.
    if (touch.phase == Touch::Phase::Began) _touchedHero = _call && !_isBlocked ? _call->id : "";
    if (Node* card = _op.control(_touchedHero, "hero")) card->touched()(*card, touch);
  }));
  setBlocked(false);
}

void BattleHand::setSize(Size size) {
  // On narrow screens the controls get smaller, so that the cards of six heroes fit.
  const float scale = std::min(1.0f, size.width / kDesign.width);
  // At 0.8 of the design's width the layer is laid out at full design width and shown at 0.8, so
  // it still fills the screen exactly.
  _op.setSize({size.width / scale, size.height}).setScale(scale);
}

void BattleHand::setBlocked(bool blocked) {
  // The rest of a burst of taps was meant for the lesson's texts, not for the cards.
  if (_isBlocked && !blocked) client().stage().protect(_op);
  _isBlocked = blocked;
  // Without a session there is nothing to play, so the controls stay passive even when unblocked.
  _op.setPassive(blocked || !_context.session);
}

BattlePacing::Hands BattleHand::doing() const {
  // The first match counts: reading goes before being busy, and a waiting hero is reported only if
  // neither applies.
  if (reads()) return BattlePacing::Hands::Read;
  if (isBlocked() || _tapQueue.comesSoon()) return BattlePacing::Hands::Busy;
  return waits() ? BattlePacing::Hands::Calls : BattlePacing::Hands::Free;
}

BattleOpLayer::Listener BattleHand::listener() {
  return {.panel = {.playCard = [this](const std::string& role, const std::string& card,
                                       std::optional<Vec2> dropped) { playCard(role, card, dropped); },
                    .playUnique = [this](const std::string& role) { playUnique(role); },
                    .explain = [this](const std::string& role, const std::string& card) { explain(role, card); },
                    .pictureOf = [](const std::string& skill) { return Pictures::icon(skill, 64); },
                    .patternOf =
                        [this](const std::string& skill) {
                          return scrapsOf(world().config().row<SkillRow>(skill).hitEffect).shape;
                        },
                    .text = [this](std::string_view key) { return text(key); },
                    .interrupt =
                        [this](double energy) {
                          return text("Battle_Interrupt", Value::map({{"num", energy / 1000}}));
                        },
                    .play = [this](std::string_view sound) { get<Audio>().play(sound); },
                    .say = _context.say},
          .hero = {.dragged =
                       [this](HeroCardWidget& hero, Vec2 at) {
                         // Picking up a hero gives up any call that still waits, so at most one
                         // hero is on its way.
                         _call.reset();
                         _nextHero.clear();
                         explain({});
                         // Away from the own side showFreeCells() answers 0, and the grey figure
                         // disappears.
                         _context.ground.showCalledHero(hero.figure(), _context.ground.showFreeCells(at));
                       },
                   .dropped =
                       [this](HeroCardWidget& hero, Vec2 at) {
                         // Asked before the cells are hidden, as the answer depends on where the
                         // finger is now. Over the own side it is still 0 if no cell is free, and
                         // callHero() then calls nobody.
                         const int cell = _context.ground.showFreeCells(at);
                         _context.ground.hideFreeCells();
                         if (_context.ground.isOverOwnSide(at)) return callHero(hero, cell);
                         hero.goHome();
                         endCall();
                       },
                   .tapped = [this](HeroCardWidget& hero) { callHero(hero); },
                   .held = [this](HeroCardWidget& hero) { explain(hero); },
                   .canceled =
                       [this] {
                         explain({});
                         _context.ground.hideFreeCells();
                         // A waiting hero that was only touched stays on its cell.
                         if (!_call) _context.ground.hideCalledHero();
                       }},
          .otherHeroes = [this] {
            const BattleInput input{.op = BattleOp::kForceRefresh};
            // A waiting call names its card by the place in the hand, so it is dropped before the
            // hand changes.
            endCall();
            answered(input, _context.send(input));
          }};
}

void BattleHand::playCard(const std::string& role, const std::string& card, std::optional<Vec2> dropped) {
  if (_isBlocked) return _context.say(textOf(WhyNot::NotYet));
  const BattleRoleModel* actor = _context.model.role(role);
  // The card may have gone since the finger went down; that is no mistake of the player, so
  // nothing is said.
  if (!actor || !actor->card(card)) return;
  if (dropped) {
    const BattleRoleObject* at = _context.ground.roleAt(*dropped);
    // Dropping a card on a rival aims at it first, so the switch is sent before the card is
    // queued. The present target is left out, because tapRole() would take that as a wish to play
    // any card.
    if (at && !at->isLeft() && at->id() != own().target) tapRole(at->id());
  }
  _tapQueue.tap({.op = BattleOp::kExertSkill, .actor = role, .idx = actor->card(card)->place, .id = card});
}

void BattleHand::playUnique(const std::string& role) {
  if (_isBlocked) return _context.say(textOf(WhyNot::NotYet));
  _tapQueue.tap({.op = BattleOp::kExertUniqueSkill, .actor = role});
}

void BattleHand::callHero(HeroCardWidget& hero) {
  // A "TANK" takes the free cell with the lowest number, others the one with the highest.
  callHero(hero, _context.ground.firstFreeCell(hero.card().trait == "TANK"));
}

void BattleHand::callHero(HeroCardWidget& hero, int cell) {
  hero.goHome();
  // Has to come before the new state is set, since it clears `_call` and `_nextHero`.
  endCall();
  if (!hasRoom(_context.model, own())) {
    // Only the card is remembered, not the cell. When there is room, advance() calls the hero
    // again, to the first free cell of that moment.
    _nextHero = hero.card().id;
    return _context.say(textOf(WhyNot::NoRoom));
  }
  if (cell == 0) return;
  _call = {.op = BattleOp::kSpawnUnit, .idx = hero.place(), .id = hero.card().id, .cell = cell};
  _context.ground.showCalledHero(hero.figure(), cell);
  tryCall();
}

void BattleHand::tryCall() {
  const Outcome outcome = _context.send(*_call);
  const WhyNot why = outcome ? WhyNot::Nothing : whyRefused(outcome.reason);
  // These reasons pass by themselves, so the call and its grey figure stay, and the next advance()
  // tries again.
  if (!outcome && (isPlayable(why) || isOverInOwnTurn(why))) return;
  // A copy, because endCall() empties `_call` and answered() still needs the input.
  const BattleInput call = *_call;
  endCall();
  answered(call, outcome);
}

void BattleHand::endCall() {
  _call.reset();
  _nextHero.clear();
  _context.ground.hideCalledHero();
}

void BattleHand::forget() {
  // The queued taps and the waiting hero are separate, so both have to be dropped.
  _tapQueue.forget();
  endCall();
}

void BattleHand::tapRole(const std::string& id) {
  const BattleRoleObject* role = _context.ground.role(id);
  const BattleRoleModel* model = _context.model.role(id);
  // Ignores own fighters, fallen ones and ids that are no longer known.
  if (_isBlocked || !role || !model || role->isLeft() || !role->isLive()) return;
  const std::pair aim{id, client().stage().burst()};
  // In a live fight every tap of a burst counts.
  if (std::exchange(_aim, aim) == aim && _context.model.barWaits) return;
  // A tap on the rival already aimed at plays a card, but not on auto, where the battle chooses
  // the cards.
  if (own().target == id && !_context.isAuto()) return playAnyCard();
  const BattleRoleModel* before = _context.model.role(own().target);
  // Read before sending, as that may change the target. With a "Taunt" in force the switch is
  // still sent, but the player is told why it has no effect yet, and the sound is left out.
  const bool keepsAim = before && before->standing() && before->shows("Taunt");
  if (keepsAim) _context.say("Battle_DrawsAttacks");
  const Outcome outcome = _context.send({.op = BattleOp::kSwitchTarget, .cell = model->cell});
  if (outcome && !keepsAim) get<Audio>().play("Se_Alert_Change_Target");
}

void BattleHand::playAnyCard() {
  const auto possible = playable();
  if (possible.empty()) {
    // Speaks only if the turn as a whole isn't open; otherwise the tap passes silently.
    if (const WhyNot why = whyNotOpen(_context.model, own()); why != WhyNot::Nothing) refuse(why);
    return;
  }
  // random() counts from 1: with three cards it gives 1 to 3, which become the indices 0 to 2.
  const auto& [role, card] = possible[world().random().random(static_cast<int>(possible.size())) - 1];
  playCard(role, card, std::nullopt);
}

std::vector<std::pair<std::string, std::string>> BattleHand::playable() const {
  std::vector<std::pair<std::string, std::string>> possible;
  for (const BattleRoleModel& role : _context.model.roles())
    for (const BattleRoleModel::Card& card : role.cards())
      if (role.owner == _context.player && whyNotCard(_context.model, own(), role, card) == WhyNot::Nothing)
        possible.emplace_back(role.id, card.id);
  return possible;
}

std::vector<Node*> BattleHand::whatToTouch() const {
  // Without a playable card there is nothing to point at, not even a rival.
  const auto cards = playable();
  if (cards.empty()) return {};
  const BattleRoleModel* nearest = nullptr;
  for (const BattleRoleModel& role : _context.model.roles())
    if (role.owner != _context.player && role.standing() && (!nearest || role.cell < nearest->cell)) nearest = &role;
  BattleRoleObject* rival = nearest ? _context.ground.role(nearest->id) : nullptr;
  // The rival comes first, then the card. Either can be absent, and the null is taken out below.
  std::vector<Node*> things{rival ? &rival->figure() : nullptr, _op.control(cards.front().first, cards.front().second)};
  std::erase(things, nullptr);
  return things;
}

// --- explanations under a resting finger

bool BattleHand::reads() const { return _op.isCardHeld() || (_info && _info->isVisible()); }

void BattleHand::explain(const std::string& id) {
  const BattleRoleModel* role = _context.model.role(id);
  BattleRoleObject* fighter = _context.ground.role(id);
  // An unknown or empty id closes the info, which is why explain({}) is called when a finger goes.
  if (!role || !fighter) {
    if (_info) _info->setVisible(false);
    return;
  }
  // The info lies towards the middle of the stage: to the right of a left fighter, to the left of
  // a right one.
  openInfo(*role, _context.ground.effects().toWorld(fighter->middle()), {fighter->isLeft() ? 1.0f : -1.0f, 0});
}

void BattleHand::explain(const HeroCardWidget& hero) {
  // Needs a session. A hero in the hand has no fighter on the stage, so a Unit is made for the
  // moment, only to fill a model that the info can show.
  BattlePlayer& player = _context.session->simulator().battle().player(own().side);
  const BattlePlayer::HeroCard* card = player.heroCard(hero.place(), hero.card().id);
  if (!card) return;
  BattleRoleModel role;
  role.appear(Unit(*card->fighter, player).information());
  openInfo(role, hero.toWorld({hero.size().width / 2, hero.size().height / 2}), {1, 0});
}

void BattleHand::openInfo(const BattleRoleModel& role, Vec2 thing, Vec2 side) {
  if (!_info) _info = &addWidget<BattleRoleInfoWidget>(view());
  _info->setVisible(true);
  _info->show(role, _context.model.time);
  placeTip(_info->view(), thing, side);
}

void BattleHand::explain(const std::string& role, const std::string& id) {
  // No card means that the finger has gone, so both infos close.
  if (id.empty()) {
    if (_skillInfo) _skillInfo->setVisible(false);
    return explain({});
  }
  const BattleRoleModel* actor = _context.model.role(role);
  // Null if `id` isn't one of the cards; then the unique skill is meant.
  const BattleRoleModel::Card* card = actor ? actor->card(id) : nullptr;
  // A record doesn't tell a fighter's unique skill before it is played.
  const Unit* unit = card || !_context.session ? nullptr : _context.session->simulator().battle().findUnit(role);
  const SkillData* uniqueSkill = unit ? unit->skill(SkillKind::Unique) : nullptr;
  // For a fighter that can't play, its buffs are explained in place of the card, because they say why.
  const bool isStopped =
      actor && (actor->has(Status::Dazed) || actor->has(Status::Frozen) || (!card && actor->has(Status::Silent)));
  if (isStopped || (!card && !uniqueSkill)) return explain(role);
  if (!_skillInfo) _skillInfo = &addWidget<BattleSkillInfoWidget>(view());
  const RolePlusWidget& panel = *_op.panel(role);
  card ? _skillInfo->show(card->skill, card->level, panel.recipeOf(id))
       : _skillInfo->show(uniqueSkill->id, uniqueSkill->level);
  placeTip(_skillInfo->view(), panel.cardPlace(id), {0, 1});
}

/// Places an info beside `thing`, to the given side, and inside the screen.
void BattleHand::placeTip(Node& tip, Vec2 thing, Vec2 side) {
  // Pixels from `thing` to the info, and from the info to the edge of the screen.
  constexpr float kAway = 56, kEdge = 12;
  tip.setZ(30).setTouchable(false);
  // A new info has no size before this.
  adjustLayout(view());
  Node& card = tip.child("main");
  const Size half{card.size().width / 2, card.size().height / 2}, screen = view().size();
  const Vec2 at = view().fromWorld(thing) + Vec2{side.x * (kAway + half.width), side.y * (kAway + half.height)};
  // An info 200 wide, left of a thing at x = 100, would have its middle at -56 and is moved to
  // 112. std::clamp needs its lower limit not to exceed the upper one, so the info must be at
  // least 24 pixels smaller than the screen in both directions.
  card.setPosition(std::clamp(at.x, half.width + kEdge, screen.width - half.width - kEdge),
                   std::clamp(at.y, half.height + kEdge, screen.height - half.height - kEdge));
}

// --- answers

void BattleHand::advance() {
  // The id is taken out before the call, so a hero whose card has left the hand isn't looked for
  // again.
  if (!_nextHero.empty() && hasRoom(_context.model, own()))
    if (auto* hero = dynamic_cast<HeroCardWidget*>(_op.control(std::exchange(_nextHero, {}), "hero"))) callHero(*hero);
  // The hero is tried before the queued cards, so it enters first if both are possible.
  if (_call) tryCall();
  _tapQueue.advance();
}

Outcome BattleHand::play(const BattleInput& input) {
  // A hero who was called first enters first: the card would begin the turn, which the hero would miss. But if the
  // rival is about to begin, the card can't wait.
  const bool heroComesFirst = _call && _context.model.barWaits && !own().combo.running &&
                              isPlayable(whyNotHero(_context.model, own())) &&
                              !_context.session->simulator().isComputerAboutToPlay();
  // Answers as the battle would, but without sending, so the queue sees an ordinary refusal.
  if (heroComesFirst) return refused("CoolingDown");
  const Outcome outcome = _context.send(input);
  // A refusal is only returned: the queue decides what becomes of the tap and has refuse() for
  // telling the player.
  if (outcome) answered(input, outcome);
  return outcome;
}

void BattleHand::answered(const BattleInput& input, const Outcome& outcome) {
  if (!outcome) {
    // The battle names one reason; what the player sees may name a better one.
    const WhyNot seen = whyNotPlay(_context.model, own(), input);
    return refuse(input, seen == WhyNot::Nothing ? whyRefused(outcome.reason) : seen);
  }
  if (own().combo.running && input.grade == comboGradeName(ComboGrade::Perfect))
    _context.note(Prompter::kHasHitPerfect);
  RolePlusWidget* panel = _op.panel(input.actor);
  // Only cards fly. The actor may have no panel here, and then nothing is shown.
  if (input.op == BattleOp::kExertSkill && panel) flyCard(input, *panel);
}

void BattleHand::refuse(const BattleInput& input, WhyNot why) {
  if (RolePlusWidget* panel = _op.panel(input.actor)) panel->refuse(input.id);
  if (why == WhyNot::Energy) _op.energy().refuse();
  // The text of Busy sends the player to other fighters, which only helps if one of them can play.
  refuse(why == WhyNot::Busy && whyNoMore(_context.model, own()) != WhyNot::Nothing ? WhyNot::TooSoon : why);
}

void BattleHand::refuse(WhyNot why) {
  _context.say(textOf(why));
  get<Audio>().play("Se_Ty_Error");
}

void BattleHand::flyCard(const BattleInput& input, RolePlusWidget& panel) {
  get<Audio>().play("play_card");
  const BattleRoleObject* role = _context.ground.role(input.actor);
  std::unique_ptr<Node> card = panel.copyOf(input.id);
  // The sound has played by now even if nothing can fly.
  if (!card || !role) return;
  Node& flying = _context.screen.add(std::move(card));
  // Panel, ground and screen have their own coordinates, so start and end are both converted to
  // those of the screen.
  flying.setVisible(true).setPosition(_context.screen.fromWorld(panel.cardPlace(input.id)));
  const Vec2 to = _context.screen.fromWorld(_context.ground.effects().toWorld(role->middle()));
  flying.run(moveTo(0.24f, to).eased(Ease::inCubic));
  // Runs beside the movement and takes the same 0.24 seconds. The card removes itself when the
  // scaling ends, so a change of one time needs the other changed too.
  flying.run(sequence({scaleTo(0.24f, {0.05f, 0.7f}).eased(Ease::inCubic), removeSelf()}));
}

}  // namespace qel
