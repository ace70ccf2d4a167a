#include "qel/battle/view/Promises.h"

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
bool Promises::isHeldBack(const Tap& tap) const {
  if (isCard(tap) || !_table.battle.barWaits || !comes(whyNot(tap))) return false;
  if (tap.state == Tap::State::Kept && !own().combo.running) return true;
  return tap.letsCardsGoFirst() && hasCard();
}

/// Whether the tap plays a unique skill that interrupts the rival's combo.
bool Promises::interrupts(const BattleInput& input) const {
  const BattlePlayerModel* acting = _table.battle.comboPlayer();
  return input.id.empty() && acting && acting != &own() && whyNotPlay(_table.battle, own(), input) == WhyNot::Nothing;
}

/// True for a moment after the player has interrupted the rival's combo.
bool Promises::hasJustInterrupted() const {
  constexpr double kBreath = rules::kStealDelay + 2 * rules::kFrame;
  return std::ranges::any_of(_table.battle.players, [this](const BattlePlayerModel& player) {
    return &player != &own() && player.combo.broken && _table.battle.time < player.combo.ended + kBreath;
  });
}

/// Whether a tap can have been meant to interrupt the rival. A finger that was on its way when the rival's combo began
/// wanted to play in the own turn, and an interruption costs energy.
bool Promises::meantThem(double tapped) const {
  constexpr double kGlance = 0.7;
  return !_table.battle.barWaits || tapped - _theirsSince > kGlance;
}

/// Why the tap can't be played now. A unique skill comes after cards that were tapped, and one that waits never
/// interrupts the rival by itself, because that costs energy.
WhyNot Promises::whyNot(const Tap& tap) const {
  if (interrupts(tap.input)) return WhyNot::TheirScene;
  const WhyNot why = whyNotPlay(_table.battle, own(), tap.input);
  const auto waits = [this](const Tap& other) { return isCard(other) && comesSoon(other); };
  const bool isLast = !isCard(tap) && why == WhyNot::Nothing && std::ranges::any_of(_table.battle.taps, waits);
  return isLast ? WhyNot::TooSoon : why;
}

bool Promises::holdsBack() const {
  return std::ranges::any_of(_table.battle.taps,
                             [this](const Tap& tap) { return tap.isPromised() && isHeldBack(tap); });
}

void Promises::letGo() {
  for (Tap& tap : _table.battle.taps)
    if (tap.letsCardsGoFirst()) tap.state = Tap::State::Promised;
  playAll();
}

// --- what is tapped

void Promises::tap(const BattleInput& input) {
  if (_takenBack == std::pair{nameOf(input), _table.burst()}) return;
  std::vector<Tap>& taps = _table.battle.taps;
  const auto before = std::ranges::find_if(
      taps, [&](const Tap& tap) { return tap.state != Tap::State::Sent && areSame(tap.input, input); });
  const bool isInterruption = interrupts(input);
  if (before != taps.end() && before->isPromised() && !isInterruption) return tapAgain(before);
  const bool isSecond = before != taps.end();
  if (isSecond) taps.erase(before);
  if (isInterruption) {
    if (isSecond || meantThem(_table.clock.seconds())) return interrupt(input);
    taps.push_back({input, Tap::State::Kept});
    return;
  }
  const WhyNot why = whyNot({input});
  const auto isPlaying = [&](const Tap& tap) { return tap.state == Tap::State::Sent && areSame(tap.input, input); };
  // A second tap on a portrait asks for nothing new while its unique skill is being played.
  if ((why == WhyNot::Flair || hasJustInterrupted()) && std::ranges::any_of(taps, isPlaying)) return;
  // The player can't know that the last enemy is falling, so the tap waits for the next wave.
  const bool isForNextWave = why == WhyNot::NoFoes && hasNextWave();
  if (comes(why) || isForNextWave) return promise({input}, isForNextWave);
  if (isEarly(why)) taps.push_back({input, Tap::State::Early, _table.clock.seconds()});
  _table.refuse(input, why);
}

void Promises::interrupt(const BattleInput& input) {
  const Outcome outcome = _table.play(input);
  if (!outcome) return _table.refuse(input, whyRefused(outcome.reason));
  std::vector<Tap>& taps = _table.battle.taps;
  // The player wanted the interruption, and cards that still wait would use up the energy that it leaves.
  std::erase_if(taps, [](const Tap& tap) { return tap.isPromised(); });
  taps.push_back({input, Tap::State::Sent});
}

void Promises::promise(Tap fresh, bool isForNextWave) {
  std::vector<Tap>& taps = _table.battle.taps;
  const bool isNext = std::ranges::none_of(taps, &Tap::isPromised) && isInABlink(fresh.input);
  if (!isCard(fresh)) fresh.state = Tap::State::Last;
  _hurriesUntil = _table.clock.seconds() + kHurry;
  taps.insert(isOnGold(fresh) ? taps.begin() : taps.end(), fresh);
  playAll();
  const auto left =
      std::ranges::find_if(taps, [&](const Tap& tap) { return tap.isPromised() && areSame(tap.input, fresh.input); });
  if (left == taps.end()) return;
  if (isForNextWave) return _table.say("Battle_ComesNextTurn");
  if (!isNext || isHeldBack(*left)) sayWhen(*left);
}

void Promises::tapAgain(std::vector<Tap>::iterator tap) {
  if (isTheirs(whyNot(*tap))) {
    const bool isMeant = !hurries();
    _hurriesUntil = _table.clock.seconds() + kHurry;
    if (isMeant) {
      _takenBack = {nameOf(tap->input), _table.burst()};
      _table.battle.taps.erase(tap);
    }
    return _table.say(isMeant ? "Battle_TakenBack" : "Battle_ComesNextTurn");
  }
  if (isOnGold(*tap))
    std::rotate(_table.battle.taps.begin(), tap, tap + 1);
  else if (tap->state != Tap::State::Kept || hasCard())
    return sayWhen(*tap);
  else
    tap->state = Tap::State::Promised;
  playAll();
}

/// Whether a tap comes with perfect timing. It is played first, because that moment is over once earlier taps have been
/// played.
bool Promises::isOnGold(const Tap& tap) const {
  return !isHeldBack(tap) && whyNot(tap) == WhyNot::Nothing && own().combo.running &&
         gradeAt(_table.battle, own(), _table.battle.tapTime()) == ComboGrade::Perfect;
}

/// Whether the tap is played so soon that nobody could read a text about it.
bool Promises::isInABlink(const BattleInput& input) const {
  constexpr double kBlink = 350;
  const BattleRoleModel* actor = _table.battle.role(input.actor);
  const double back = actor && actor->works > 0 ? actor->freeAt : 0;
  return std::max(back, own().combo.next) < _table.battle.time + kBlink;
}

bool Promises::hasNextWave() const {
  const BattleModel& battle = _table.battle;
  return battle.barWaits && std::ranges::any_of(battle.players, [this](const BattlePlayerModel& player) {
           return &player != &own() && player.wave < player.waves;
         });
}

/// Whether the reason may be gone in a moment: the player's turn begins, or cards that are still to be played bring the
/// rage or the energy.
bool Promises::isEarly(WhyNot why) const {
  const bool isBrought = why == WhyNot::Flair || why == WhyNot::Energy;
  return isTheirs(why) || (isBrought && own().combo.running && _table.battle.barWaits);
}

// --- when taps are played

bool Promises::comesSoon() const {
  return std::ranges::any_of(_table.battle.taps, [this](const Tap& tap) { return comesSoon(tap); });
}

const Tap* Promises::kept() const {
  const std::vector<Tap>& taps = _table.battle.taps;
  const auto kept = std::ranges::find_if(taps, [this](const Tap& tap) {
    return tap.state == Tap::State::Kept || (tap.state == Tap::State::Last && isHeldBack(tap));
  });
  return kept == taps.end() ? nullptr : &*kept;
}

void Promises::sayWhen(const Tap& tap) const {
  // Prompter tells of a tap that waits for as long as it does, so it needs no text here.
  _table.say(isHeldBack(tap) && tap.letsCardsGoFirst() ? "" : "Battle_ComesNext");
}

/// Says that a tap is played that has waited. Its card may have become more expensive since.
void Promises::sayComes(const BattleInput& input) const {
  const BattleRoleModel* actor = _table.battle.role(input.actor);
  const bool isDearer = !input.id.empty() && actor && actor->has(Status::Numbed);
  _table.say(isDearer ? "Battle_AsTapped_Stiff" : "Battle_AsTapped");
}

void Promises::advance() {
  const BattlePlayerModel* acting = _table.battle.comboPlayer();
  const bool isTheirs = acting && acting != &own();
  if (std::exchange(_isTheirs, isTheirs) != isTheirs) _theirsSince = _table.clock.seconds();
  keepReturned();
  playEarly();
  playAll();
}

/// When the last enemy of a wave falls, the battle gives back cards and unique skills that haven't hit yet. Their taps
/// are kept.
void Promises::keepReturned() {
  const bool isWon = _table.battle.barWaits && whyNotOpen(_table.battle, own()) == WhyNot::NoFoes;
  for (Tap& tap : _table.battle.taps) {
    if (tap.state != Tap::State::Sent || hasJustInterrupted()) continue;
    const BattleRoleModel* actor = _table.battle.role(tap.input.actor);
    const BattleRoleModel::Card* card = actor ? actor->card(tap.input.id) : nullptr;
    const bool isFree = !actor || actor->works == 0;
    const bool isBack =
        isCard(tap) ? card && card->status == CardStatus::Normal : actor && isFree && actor->uniqueReady();
    if (isBack && isWon && !_table.battle.isPromised(tap.input.actor, tap.input.id))
      tap.state = isCard(tap) ? Tap::State::Promised : Tap::State::Last;
    else if (isBack || isFree)
      tap.state = Tap::State::Gone;
  }
}

void Promises::playEarly() {
  constexpr double kMoment = 1.6;
  const double now = _table.clock.seconds();
  std::vector<BattleInput> due;
  for (Tap& tap : _table.battle.taps) {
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

void Promises::playAll() {
  std::vector<Tap>& taps = _table.battle.taps;
  std::ranges::stable_partition(taps, isCard);
  for (Tap& tap : taps) {
    if (tap.isPromised()) play(tap);
    // Where the bar waits, the order of the taps is kept, because nothing is lost by that.
    if (_table.battle.barWaits && comesSoon(tap)) break;
  }
  std::erase_if(taps, [](const Tap& tap) { return tap.state == Tap::State::Gone; });
}

void Promises::play(Tap& tap) {
  if (isHeldBack(tap)) return;
  WhyNot why = whyNot(tap);
  if (why == WhyNot::Nothing) {
    tap.input.grade = comboGradeName(gradeAt(_table.battle, own(), _table.battle.tapTime()));
    const Outcome outcome = _table.play(tap.input);
    if (outcome) {
      if (tap.state == Tap::State::Kept) sayComes(tap.input);
      tap.state = Tap::State::Sent;
      return;
    }
    why = whyRefused(outcome.reason);
  }
  if (comes(why)) return;
  // The tap is kept for the next turn, unless it can't be played any more then.
  const bool isLost = why == WhyNot::Over || why == WhyNot::Folded || why == WhyNot::Played || why == WhyNot::Flair;
  if (_table.battle.barWaits && !isLost) {
    if (isTheirs(why) || why == WhyNot::NoFoes) tap.state = Tap::State::Kept;
    return;
  }
  // A tap whose last enemy has fallen meanwhile was no mistake, and gets no text.
  if (why != WhyNot::Over && why != WhyNot::NotYet && why != WhyNot::NoFoes) _table.refuse(tap.input, why);
  tap.state = Tap::State::Gone;
}

}  // namespace qel
