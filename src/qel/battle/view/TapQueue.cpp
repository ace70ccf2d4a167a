#include "qel/battle/view/TapQueue.h"

#include <algorithm>

#include "qel/battle/core/BattleRules.h"

namespace qel {

namespace {

// Seconds in which another tap is impatience, and not meant to take the first one back.
constexpr double kHurry = 1;

bool isCard(const Tap& tap) { return !tap.input.id.empty(); }

std::string nameOf(const Tap& tap) { return tap.input.actor + " " + tap.input.id; }

/// Whether a tap that waits can't be played in the next turn either.
bool isForGood(WhyNot why) {
  return why == WhyNot::Over || why == WhyNot::Fallen || why == WhyNot::Played || why == WhyNot::Rage;
}

}  // namespace

// --- what becomes of a tap

/// What ends each state of a tap by itself, and which state follows. `why` is what keeps the tap from being played now.
/// The player can end the waiting earlier: by another tap on the same thing, by "Done" or by an interruption.
Tap::State TapQueue::next(const Tap& tap, WhyNot why) const {
  using enum Tap::State;
  // Seconds for which an early tap may still count.
  constexpr double kEarly = 1.6;
  switch (tap.state) {
    // An early tap is forgotten after a moment, unless it becomes possible before.
    case Early:
      if (_context.clock.seconds() - tap.since > kEarly) return Gone;
      return isOverSoon(why) && !isMeantToInterrupt(tap) ? Early : Due;
    // A tap that waits is played once nothing is against it. If the turn ends before, it waits for the next turn, but
    // not in a live fight.
    case Due:
    case AfterCards:
    case NextTurn:
      if (why == WhyNot::TooSoon || isDelayed(tap)) return tap.state;
      if (why == WhyNot::Nothing) return waitsForPerfectTiming(tap) ? tap.state : Playing;
      if (isForGood(why) || !battle().barWaits) return Gone;
      return isOverInOwnTurn(why) || why == WhyNot::NoFoes ? NextTurn : tap.state;
    // A played tap is over with its skill. It waits again if the last enemy of a wave falls before the skill hits,
    // because the battle then gives the card or the rage back.
    case Playing:
      if (hasJustInterrupted()) return Playing;
      if (isGivenBack(tap)) return isCard(tap) ? Due : AfterCards;
      return actorOf(tap).runningSkills > 0 ? Playing : Gone;
    case Gone:
      break;
  }
  return Gone;
}

/// Whether a tapped unique skill could be played, but lets the cards go first, because no card can follow it. One that
/// has waited for the player's turn doesn't begin the turn by itself either.
bool TapQueue::isDelayed(const Tap& tap) const {
  const bool isForNextTurn = tap.state == Tap::State::NextTurn;
  if (isCard(tap) || (!isForNextTurn && tap.state != Tap::State::AfterCards) || !isPlayable(whyNot(tap))) return false;
  return hasCardToPlay(battle(), own()) || (isForNextTurn && !own().combo.running);
}

/// Whether a unique skill that has waited could still come with perfect timing. The player can't time it any more.
bool TapQueue::waitsForPerfectTiming(const Tap& tap) const {
  const bool hasWaited = tap.state != Tap::State::Due && tap.since < _context.clock.seconds();
  // The battle is a frame behind the screen.
  return !isCard(tap) && hasWaited && battle().barWaits && own().combo.running &&
         gradeAt(battle(), own(), battle().tapTime() - rules::kFrame) != ComboGrade::Perfect;
}

/// Whether the battle has given back a card, or the rage for a unique skill, because no enemy was left to hit.
bool TapQueue::isGivenBack(const Tap& tap) const {
  if (!battle().barWaits || whyNotOpen(battle(), own()) != WhyNot::NoFoes) return false;
  const BattleRoleModel& actor = actorOf(tap);
  const BattleRoleModel::Card* card = actor.card(tap.input.id);
  const bool isBack =
      isCard(tap) ? card && card->status == CardStatus::Normal : actor.runningSkills == 0 && actor.uniqueReady();
  // The player may have tapped the same thing once more since.
  return isBack && !battle().isWaiting(actor.id, tap.input.id);
}

/// Why the tap can't be played now. A unique skill comes after cards that were tapped, and one that waits never
/// interrupts the rival by itself, because that costs energy.
WhyNot TapQueue::whyNot(const Tap& tap) const {
  if (interrupts(tap)) return WhyNot::RivalsCombo;
  const WhyNot why = whyNotPlay(battle(), own(), tap.input);
  const auto goesFirst = [this](const Tap& other) { return isCard(other) && comesSoon(other); };
  return why == WhyNot::Nothing && !isCard(tap) && std::ranges::any_of(_taps, goesFirst) ? WhyNot::TooSoon : why;
}

/// Whether the reason may be gone in a moment: the player's turn begins, or cards that are still to be played bring the
/// rage or the energy.
bool TapQueue::isOverSoon(WhyNot why) const {
  const bool isBrought = why == WhyNot::Rage || why == WhyNot::Energy;
  return isOverInOwnTurn(why) || (isBrought && own().combo.running && battle().barWaits);
}

/// Whether a tap comes with perfect timing. It is played first, because that moment is over once earlier taps have been
/// played.
bool TapQueue::isPerfectlyTimed(const Tap& tap) const {
  return !isDelayed(tap) && whyNot(tap) == WhyNot::Nothing && own().combo.running &&
         gradeAt(battle(), own(), battle().tapTime()) == ComboGrade::Perfect;
}

// --- unique skills that interrupt the rival

bool TapQueue::isRivalsCombo() const {
  const BattlePlayerModel* acting = battle().comboPlayer();
  return acting && acting != &own();
}

/// Whether the tap plays a unique skill that interrupts the rival's combo.
bool TapQueue::interrupts(const Tap& tap) const {
  return !isCard(tap) && isRivalsCombo() && whyNotPlay(battle(), own(), tap.input) == WhyNot::Nothing;
}

/// Whether the tap interrupts the rival, and can have been meant for that. A finger that was on its way when the
/// rival's combo began wanted to play in the own turn, and an interruption costs energy.
bool TapQueue::isMeantToInterrupt(const Tap& tap) const {
  // Seconds that a player takes to notice the rival's combo.
  constexpr double kGlance = 0.7;
  return interrupts(tap) &&
         (_isAskedToInterrupt || !battle().barWaits || tap.since - _rivalPlaysSince.value_or(tap.since) > kGlance);
}

/// True for a moment after the player has interrupted the rival's combo, until the unique skill begins.
bool TapQueue::hasJustInterrupted() const {
  // Milliseconds from the interruption until the unique skill has begun.
  constexpr double kBreath = rules::kInterruptPause + 2 * rules::kFrame;
  return std::ranges::any_of(battle().players, [this](const BattlePlayerModel& player) {
    return &player != &own() && player.combo.isInterrupted && battle().time < player.combo.ended + kBreath;
  });
}

/// Interrupts the rival. A first tap that can't have been meant for that waits for the player's next turn instead.
void TapQueue::interrupt(Tap tap, bool isSecond) {
  tap.state = isSecond || isMeantToInterrupt(tap) ? Tap::State::Playing : Tap::State::NextTurn;
  if (tap.state == Tap::State::Playing) {
    const Outcome outcome = _context.play(tap.input);
    if (!outcome) return _context.refuse(tap.input, whyRefused(outcome.reason));
    // The player wanted the interruption, and cards that still wait would use up the energy that it leaves.
    std::erase_if(_taps, &Tap::isWaiting);
  }
  _taps.push_back(tap);
}

// --- what is tapped

void TapQueue::tap(const BattleInput& input) {
  Tap tap{.input = input, .since = _context.clock.seconds()};
  if (_takenBack == std::pair{nameOf(tap), _context.burst()}) return;
  const auto isSame = [&](const Tap& other) { return nameOf(other) == nameOf(tap); };
  const auto before = std::ranges::find_if(
      _taps, [&](const Tap& other) { return isSame(other) && other.state != Tap::State::Playing; });
  const bool isSecond = before != _taps.end();
  if (isSecond && before->isWaiting() && !interrupts(tap)) return tapAgain(before);
  if (isSecond) _taps.erase(before);
  if (interrupts(tap)) return interrupt(tap, isSecond);
  const WhyNot why = whyNot(tap);
  // A second tap on a portrait asks for nothing new while its unique skill is being played.
  if ((why == WhyNot::Rage || hasJustInterrupted()) && std::ranges::any_of(_taps, isSame)) return;
  // The player can't know that the last enemy is falling, so the tap waits for the next wave.
  if (isPlayable(why) || (why == WhyNot::NoFoes && hasNextWave())) return add(tap);
  tap.state = Tap::State::Early;
  if (isOverSoon(why)) _taps.push_back(tap);
  _context.refuse(input, why);
}

bool TapQueue::hasNextWave() const {
  return battle().barWaits && std::ranges::any_of(battle().players, [this](const BattlePlayerModel& player) {
           return &player != &own() && player.wave < player.waves;
         });
}

/// Plays a new tap at once, or keeps it until it can be played.
void TapQueue::add(Tap tap) {
  // Milliseconds in which nobody could read a text about the tap.
  constexpr double kBlink = 350;
  const double free = actorOf(tap).runningSkills > 0 ? actorOf(tap).freeAt : 0;
  const bool isInABlink = std::max(free, own().combo.next) < battle().time + kBlink;
  const bool isNext = isInABlink && std::ranges::none_of(_taps, &Tap::isWaiting);
  _hurriesUntil = tap.since + kHurry;
  if (!isCard(tap) && battle().barWaits) tap.state = Tap::State::AfterCards;
  _taps.insert(isPerfectlyTimed(tap) ? _taps.begin() : _taps.end(), tap);
  playWaiting();
  const auto left =
      std::ranges::find_if(_taps, [&](const Tap& other) { return other.isWaiting() && nameOf(other) == nameOf(tap); });
  if (left == _taps.end()) return;
  if (left->state == Tap::State::NextTurn) return _context.say("Battle_ComesNextTurn");
  if (!isNext || isDelayed(*left)) sayWhen(*left);
}

/// A second tap on what waits already. If that waits for the player's turn, the tap takes it back, unless the player is
/// only impatient.
void TapQueue::tapAgain(std::vector<Tap>::iterator tap) {
  if (isOverInOwnTurn(whyNot(*tap))) {
    const double now = _context.clock.seconds();
    if (now < std::exchange(_hurriesUntil, now + kHurry)) return _context.say("Battle_ComesNextTurn");
    _takenBack = {nameOf(*tap), _context.burst()};
    _taps.erase(tap);
    return _context.say("Battle_TakenBack");
  }
  if (isPerfectlyTimed(*tap))
    std::rotate(_taps.begin(), tap, tap + 1);
  else if (tap->state == Tap::State::NextTurn && !hasCardToPlay(battle(), own()))
    tap->state = Tap::State::Due;
  else
    return sayWhen(*tap);
  playWaiting();
}

// --- when taps are played

void TapQueue::advance() {
  if (!isRivalsCombo())
    _rivalPlaysSince.reset();
  else if (!_rivalPlaysSince)
    _rivalPlaysSince = _context.clock.seconds();
  std::vector<BattleInput> due;
  for (Tap& tap : _taps) {
    if (tap.isWaiting()) continue;
    const Tap::State before = std::exchange(tap.state, next(tap, whyNot(tap)));
    if (before != Tap::State::Early || tap.state != Tap::State::Due) continue;
    // An early tap counts as a new one.
    due.push_back(tap.input);
    tap.state = Tap::State::Gone;
  }
  for (const BattleInput& input : due) {
    // Replaces the text that said why the tap couldn't be played.
    sayTappedEarlier(input);
    tap(input);
  }
  playWaiting();
}

void TapQueue::playWaiting() {
  std::ranges::stable_partition(_taps, isCard);
  for (Tap& tap : _taps) {
    if (tap.isWaiting()) play(tap);
    // Where the bar waits, the order of the taps is kept, because nothing is lost by that.
    if (battle().barWaits && comesSoon(tap)) break;
  }
  std::erase_if(_taps, [](const Tap& tap) { return tap.state == Tap::State::Gone; });
}

void TapQueue::play(Tap& tap) {
  WhyNot why = whyNot(tap);
  Tap::State state = next(tap, why);
  if (state == Tap::State::Playing) {
    tap.input.grade = comboGradeName(gradeAt(battle(), own(), battle().tapTime()));
    const Outcome outcome = _context.play(tap.input);
    if (outcome && tap.state == Tap::State::NextTurn) sayTappedEarlier(tap.input);
    if (!outcome) why = whyRefused(outcome.reason), state = next(tap, why);
  }
  tap.state = state;
  // A tap whose last enemy has fallen meanwhile was no mistake, and gets no text.
  const bool isMistake = why != WhyNot::Over && why != WhyNot::NotYet && why != WhyNot::NoFoes;
  if (state == Tap::State::Gone && isMistake) _context.refuse(tap.input, why);
}

void TapQueue::playDelayedUniques() {
  for (Tap& tap : _taps)
    if (tap.isWaiting()) tap.state = Tap::State::Due;
  playWaiting();
}

// --- what the screen shows of waiting taps

bool TapQueue::comesSoon() const {
  return std::ranges::any_of(_taps, [this](const Tap& tap) { return comesSoon(tap); });
}

bool TapQueue::hasDelayedUnique() const {
  return std::ranges::any_of(_taps, [this](const Tap& tap) { return isDelayed(tap); });
}

const Tap* TapQueue::firstDelayed() const {
  for (const Tap& tap : _taps)
    if (tap.state == Tap::State::NextTurn || isDelayed(tap)) return &tap;
  return nullptr;
}

void TapQueue::sayWhen(const Tap& tap) const {
  // Prompter tells of a delayed tap for as long as it waits, so it needs no text here.
  _context.say(isDelayed(tap) ? "" : "Battle_ComesNext");
}

/// Says that a tap is played that has waited. Its card may have become more expensive since.
void TapQueue::sayTappedEarlier(const BattleInput& input) const {
  const bool isMoreExpensive = !input.id.empty() && battle().role(input.actor)->has(Status::Numbed);
  _context.say(isMoreExpensive ? "Battle_AsTapped_Stiff" : "Battle_AsTapped");
}

}  // namespace qel
