#include "qel/battle/view/TapQueue.h"

#include <algorithm>

#include "qel/battle/core/BattleRules.h"

namespace qel {

namespace {

// Seconds in which another tap is impatience, and not meant to take the first one back.
constexpr double kHurry = 1;

bool isCard(const Tap& tap) { return !tap.input.id.empty(); }

bool areSame(const BattleInput& a, const BattleInput& b) { return a.actor == b.actor && a.id == b.id; }

std::string nameOf(const BattleInput& input) { return input.actor + " " + input.id; }

}  // namespace

// --- cards are played before a unique skill, because none can follow it

/// Whether a tapped unique skill has to wait for the cards. It does only where the bar waits, and only if it could be
/// played itself.
bool TapQueue::isHeldBack(const Tap& tap) const {
  if (isCard(tap) || !_context.battle.barWaits || !isPlayable(whyNot(tap))) return false;
  if (tap.state == Tap::State::NextTurn && !own().combo.running) return true;
  return tap.letsCardsGoFirst() && hasCard();
}

/// Whether the tap plays a unique skill that interrupts the rival's combo.
bool TapQueue::interrupts(const BattleInput& input) const {
  const BattlePlayerModel* acting = _context.battle.comboPlayer();
  return input.id.empty() && acting && acting != &own() && whyNotPlay(_context.battle, own(), input) == WhyNot::Nothing;
}

/// True for a moment after the player has interrupted the rival's combo.
bool TapQueue::hasJustInterrupted() const {
  constexpr double kBreath = rules::kInterruptPause + 2 * rules::kFrame;
  return std::ranges::any_of(_context.battle.players, [this](const BattlePlayerModel& player) {
    return &player != &own() && player.combo.broken && _context.battle.time < player.combo.ended + kBreath;
  });
}

/// Whether a tap can have been meant to interrupt the rival. A finger that was on its way when the rival's combo began
/// wanted to play in the own turn, and an interruption costs energy.
bool TapQueue::meantThem(double tapped) const {
  constexpr double kGlance = 0.7;
  return !_context.battle.barWaits || tapped - _theirsSince > kGlance;
}

/// Why the tap can't be played now. A unique skill comes after cards that were tapped, and one that waits never
/// interrupts the rival by itself, because that costs energy.
WhyNot TapQueue::whyNot(const Tap& tap) const {
  if (interrupts(tap.input)) return WhyNot::RivalsCombo;
  const WhyNot why = whyNotPlay(_context.battle, own(), tap.input);
  const auto waits = [this](const Tap& other) { return isCard(other) && comesSoon(other); };
  const bool isLast = !isCard(tap) && why == WhyNot::Nothing && std::ranges::any_of(_context.battle.taps, waits);
  return isLast ? WhyNot::TooSoon : why;
}

bool TapQueue::hasDelayedUnique() const {
  return std::ranges::any_of(_context.battle.taps,
                             [this](const Tap& tap) { return tap.isWaiting() && isHeldBack(tap); });
}

void TapQueue::playDelayedUniques() {
  for (Tap& tap : _context.battle.taps)
    if (tap.letsCardsGoFirst()) tap.state = Tap::State::Waiting;
  playAll();
}

// --- what is tapped

void TapQueue::tap(const BattleInput& input) {
  if (_takenBack == std::pair{nameOf(input), _context.burst()}) return;
  std::vector<Tap>& taps = _context.battle.taps;
  const auto before = std::ranges::find_if(
      taps, [&](const Tap& tap) { return tap.state != Tap::State::Playing && areSame(tap.input, input); });
  const bool isInterruption = interrupts(input);
  if (before != taps.end() && before->isWaiting() && !isInterruption) return tapAgain(before);
  const bool isSecond = before != taps.end();
  if (isSecond) taps.erase(before);
  if (isInterruption) {
    if (isSecond || meantThem(_context.clock.seconds())) return interrupt(input);
    taps.push_back({input, Tap::State::NextTurn});
    return;
  }
  const WhyNot why = whyNot({input});
  const auto isPlaying = [&](const Tap& tap) { return tap.state == Tap::State::Playing && areSame(tap.input, input); };
  // A second tap on a portrait asks for nothing new while its unique skill is being played.
  if ((why == WhyNot::Rage || hasJustInterrupted()) && std::ranges::any_of(taps, isPlaying)) return;
  // The player can't know that the last enemy is falling, so the tap waits for the next wave.
  const bool isForNextWave = why == WhyNot::NoFoes && hasNextWave();
  if (isPlayable(why) || isForNextWave) return promise({input}, isForNextWave);
  if (isEarly(why)) taps.push_back({input, Tap::State::Early, _context.clock.seconds()});
  _context.refuse(input, why);
}

void TapQueue::interrupt(const BattleInput& input) {
  const Outcome outcome = _context.play(input);
  if (!outcome) return _context.refuse(input, whyRefused(outcome.reason));
  std::vector<Tap>& taps = _context.battle.taps;
  // The player wanted the interruption, and cards that still wait would use up the energy that it leaves.
  std::erase_if(taps, [](const Tap& tap) { return tap.isWaiting(); });
  taps.push_back({input, Tap::State::Playing});
}

void TapQueue::promise(Tap fresh, bool isForNextWave) {
  std::vector<Tap>& taps = _context.battle.taps;
  const bool isNext = std::ranges::none_of(taps, &Tap::isWaiting) && isInABlink(fresh.input);
  if (!isCard(fresh)) fresh.state = Tap::State::AfterCards;
  _hurriesUntil = _context.clock.seconds() + kHurry;
  taps.insert(isPerfectlyTimed(fresh) ? taps.begin() : taps.end(), fresh);
  playAll();
  const auto left =
      std::ranges::find_if(taps, [&](const Tap& tap) { return tap.isWaiting() && areSame(tap.input, fresh.input); });
  if (left == taps.end()) return;
  if (isForNextWave) return _context.say("Battle_ComesNextTurn");
  if (!isNext || isHeldBack(*left)) sayWhen(*left);
}

void TapQueue::tapAgain(std::vector<Tap>::iterator tap) {
  if (isOverInOwnTurn(whyNot(*tap))) {
    const bool isMeant = !hurries();
    _hurriesUntil = _context.clock.seconds() + kHurry;
    if (isMeant) {
      _takenBack = {nameOf(tap->input), _context.burst()};
      _context.battle.taps.erase(tap);
    }
    return _context.say(isMeant ? "Battle_TakenBack" : "Battle_ComesNextTurn");
  }
  if (isPerfectlyTimed(*tap))
    std::rotate(_context.battle.taps.begin(), tap, tap + 1);
  else if (tap->state != Tap::State::NextTurn || hasCard())
    return sayWhen(*tap);
  else
    tap->state = Tap::State::Waiting;
  playAll();
}

/// Whether a tap comes with perfect timing. It is played first, because that moment is over once earlier taps have been
/// played.
bool TapQueue::isPerfectlyTimed(const Tap& tap) const {
  return !isHeldBack(tap) && whyNot(tap) == WhyNot::Nothing && own().combo.running &&
         gradeAt(_context.battle, own(), _context.battle.tapTime()) == ComboGrade::Perfect;
}

/// Whether the tap is played so soon that nobody could read a text about it.
bool TapQueue::isInABlink(const BattleInput& input) const {
  constexpr double kBlink = 350;
  const BattleRoleModel* actor = _context.battle.role(input.actor);
  const double back = actor && actor->runningSkills > 0 ? actor->freeAt : 0;
  return std::max(back, own().combo.next) < _context.battle.time + kBlink;
}

bool TapQueue::hasNextWave() const {
  const BattleModel& battle = _context.battle;
  return battle.barWaits && std::ranges::any_of(battle.players, [this](const BattlePlayerModel& player) {
           return &player != &own() && player.wave < player.waves;
         });
}

/// Whether the reason may be gone in a moment: the player's turn begins, or cards that are still to be played bring the
/// rage or the energy.
bool TapQueue::isEarly(WhyNot why) const {
  const bool isBrought = why == WhyNot::Rage || why == WhyNot::Energy;
  return isOverInOwnTurn(why) || (isBrought && own().combo.running && _context.battle.barWaits);
}

// --- when taps are played

bool TapQueue::comesSoon() const {
  return std::ranges::any_of(_context.battle.taps, [this](const Tap& tap) { return comesSoon(tap); });
}

const Tap* TapQueue::firstDelayed() const {
  const std::vector<Tap>& taps = _context.battle.taps;
  const auto kept = std::ranges::find_if(taps, [this](const Tap& tap) {
    return tap.state == Tap::State::NextTurn || (tap.state == Tap::State::AfterCards && isHeldBack(tap));
  });
  return kept == taps.end() ? nullptr : &*kept;
}

void TapQueue::sayWhen(const Tap& tap) const {
  // Prompter tells of a tap that waits for as long as it does, so it needs no text here.
  _context.say(isHeldBack(tap) && tap.letsCardsGoFirst() ? "" : "Battle_ComesNext");
}

/// Says that a tap is played that has waited. Its card may have become more expensive since.
void TapQueue::sayComes(const BattleInput& input) const {
  const BattleRoleModel* actor = _context.battle.role(input.actor);
  const bool isDearer = !input.id.empty() && actor && actor->has(Status::Numbed);
  _context.say(isDearer ? "Battle_AsTapped_Stiff" : "Battle_AsTapped");
}

void TapQueue::advance() {
  const BattlePlayerModel* acting = _context.battle.comboPlayer();
  const bool isTheirs = acting && acting != &own();
  if (std::exchange(_isTheirs, isTheirs) != isTheirs) _theirsSince = _context.clock.seconds();
  keepReturned();
  playEarly();
  playAll();
}

/// When the last enemy of a wave falls, the battle gives back cards and unique skills that haven't hit yet. Their taps
/// are kept.
void TapQueue::keepReturned() {
  const bool isWon = _context.battle.barWaits && whyNotOpen(_context.battle, own()) == WhyNot::NoFoes;
  for (Tap& tap : _context.battle.taps) {
    if (tap.state != Tap::State::Playing || hasJustInterrupted()) continue;
    const BattleRoleModel* actor = _context.battle.role(tap.input.actor);
    const BattleRoleModel::Card* card = actor ? actor->card(tap.input.id) : nullptr;
    const bool isFree = !actor || actor->runningSkills == 0;
    const bool isBack =
        isCard(tap) ? card && card->status == CardStatus::Normal : actor && isFree && actor->uniqueReady();
    if (isBack && isWon && !_context.battle.isWaiting(tap.input.actor, tap.input.id))
      tap.state = isCard(tap) ? Tap::State::Waiting : Tap::State::AfterCards;
    else if (isBack || isFree)
      tap.state = Tap::State::Gone;
  }
}

void TapQueue::playEarly() {
  constexpr double kMoment = 1.6;
  const double now = _context.clock.seconds();
  std::vector<BattleInput> due;
  for (Tap& tap : _context.battle.taps) {
    if (tap.state != Tap::State::Early) continue;
    if (tap.since < now - kMoment)
      tap.state = Tap::State::Gone;
    else if (interrupts(tap.input) ? meantThem(tap.since) : !isEarly(whyNot(tap)))
      due.push_back(tap.input);
  }
  for (const BattleInput& input : due) {
    // Replaces the text that said why the tap couldn't be played.
    sayComes(input);
    tap(input);
  }
}

void TapQueue::playAll() {
  std::vector<Tap>& taps = _context.battle.taps;
  std::ranges::stable_partition(taps, isCard);
  for (Tap& tap : taps) {
    if (tap.isWaiting()) play(tap);
    // Where the bar waits, the order of the taps is kept, because nothing is lost by that.
    if (_context.battle.barWaits && comesSoon(tap)) break;
  }
  std::erase_if(taps, [](const Tap& tap) { return tap.state == Tap::State::Gone; });
}

void TapQueue::play(Tap& tap) {
  if (isHeldBack(tap)) return;
  WhyNot why = whyNot(tap);
  if (why == WhyNot::Nothing) {
    tap.input.grade = comboGradeName(gradeAt(_context.battle, own(), _context.battle.tapTime()));
    const Outcome outcome = _context.play(tap.input);
    if (outcome) {
      if (tap.state == Tap::State::NextTurn) sayComes(tap.input);
      tap.state = Tap::State::Playing;
      return;
    }
    why = whyRefused(outcome.reason);
  }
  if (isPlayable(why)) return;
  // The tap is kept for the next turn, unless it can't be played any more then.
  const bool isLost = why == WhyNot::Over || why == WhyNot::Folded || why == WhyNot::Played || why == WhyNot::Rage;
  if (_context.battle.barWaits && !isLost) {
    if (isOverInOwnTurn(why) || why == WhyNot::NoFoes) tap.state = Tap::State::NextTurn;
    return;
  }
  // A tap whose last enemy has fallen meanwhile was no mistake, and gets no text.
  if (why != WhyNot::Over && why != WhyNot::NotYet && why != WhyNot::NoFoes) _context.refuse(tap.input, why);
  tap.state = Tap::State::Gone;
}

}  // namespace qel
