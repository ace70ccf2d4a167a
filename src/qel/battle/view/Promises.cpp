#include "qel/battle/view/Promises.h"

#include <algorithm>

#include "qel/battle/core/BattleRules.h"

namespace qel {

namespace {

// Seconds in which a hurrying hand taps once more what seems not to have heard.
constexpr double kHurry = 1;

bool isCard(const Tap& tap) { return !tap.input.id.empty(); }

bool areSame(const BattleInput& a, const BattleInput& b) { return a.actor == b.actor && a.id == b.id; }

std::string nameOf(const BattleInput& input) { return input.actor + " " + input.id; }

}  // namespace

// --- cards go before a Showpiece, for none can follow it

/// Where the bar waits, it waits for all that can be played. What can't come holds nothing up.
bool Promises::isHeldBack(const Tap& tap) const {
  if (isCard(tap) || !_table.battle.barWaits || !comes(whyNot(tap))) return false;
  if (tap.state == Tap::State::Kept && !own().combo.running) return true;
  return tap.letsCardsGoFirst() && hasCard();
}

/// Over their scene a Showpiece interrupts.
bool Promises::interrupts(const BattleInput& input) const {
  const BattlePlayerModel* acting = _table.battle.comboPlayer();
  return input.id.empty() && acting && acting != &own() && whyNotPlay(_table.battle, own(), input) == WhyNot::Nothing;
}

/// They have stopped, and whoever has interrupted them draws breath.
bool Promises::hasJustInterrupted() const {
  constexpr double kBreath = rules::kStealDelay + 2 * rules::kFrame;
  return std::ranges::any_of(_table.battle.players, [this](const BattlePlayerModel& player) {
    return &player != &own() && player.combo.broken && _table.battle.time < player.combo.ended + kBreath;
  });
}

/// A finger that was on its way when their scene began meant the own one, and an interruption takes light.
bool Promises::meantThem(double tapped) const {
  constexpr double kGlance = 0.7;
  return !_table.battle.barWaits || tapped - _theirsSince > kGlance;
}

/// Everywhere it waits for cards that were tapped, and none that waits interrupts: that costs light.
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
  // A second tap on a face has nothing left to ask for.
  if ((why == WhyNot::Flair || hasJustInterrupted()) && std::ranges::any_of(taps, isPlaying)) return;
  // No hand can know that the last one is falling.
  const bool isForNextWave = why == WhyNot::NoFoes && hasNextWave();
  if (comes(why) || isForNextWave) return promise({input}, isForNextWave);
  if (isEarly(why)) taps.push_back({input, Tap::State::Early, _table.clock.seconds()});
  _table.refuse(input, why);
}

void Promises::interrupt(const BattleInput& input) {
  const Outcome outcome = _table.play(input);
  if (!outcome) return _table.refuse(input, whyRefused(outcome.reason));
  std::vector<Tap>& taps = _table.battle.taps;
  // It is chosen for its own sake, and cards would take the light that it leaves.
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

/// Gold is gone by the time when whatever was tapped before has been played.
bool Promises::isOnGold(const Tap& tap) const {
  return !isHeldBack(tap) && whyNot(tap) == WhyNot::Nothing && own().combo.running &&
         gradeAt(_table.battle, own(), _table.battle.tapTime()) == ComboGrade::Perfect;
}

/// Before anybody could read that it comes.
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

/// The turn may come in a moment, or the Flair and the light that the cards before it still bring.
bool Promises::isEarly(WhyNot why) const {
  const bool isBrought = why == WhyNot::Flair || why == WhyNot::Energy;
  return isTheirs(why) || (isBrought && own().combo.running && _table.battle.barWaits);
}

// --- when it comes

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
  // What is kept is told for as long as it is.
  _table.say(isHeldBack(tap) && tap.letsCardsGoFirst() ? "" : "Battle_ComesNext");
}

/// Its price may have changed since.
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

/// The battle gives back what is on its way when the last foe of a wave falls.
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
    // It was told that it can't go, which is no longer true.
    sayComes(input);
    tap(input);
  }
}

void Promises::playAll() {
  std::vector<Tap>& taps = _table.battle.taps;
  std::ranges::stable_partition(taps, isCard);
  for (Tap& tap : taps) {
    if (tap.isPromised()) play(tap);
    // The bar waits, so nothing is lost by the order of the taps.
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
  // It outlasts the turn, as long as there is somebody to play it.
  const bool isLost = why == WhyNot::Over || why == WhyNot::Folded || why == WhyNot::Played || why == WhyNot::Flair;
  if (_table.battle.barWaits && !isLost) {
    if (isTheirs(why) || why == WhyNot::NoFoes) tap.state = Tap::State::Kept;
    return;
  }
  // Its last foe has fallen meanwhile, which is no mistake.
  if (why != WhyNot::Over && why != WhyNot::NotYet && why != WhyNot::NoFoes) _table.refuse(tap.input, why);
  tap.state = Tap::State::Gone;
}

}  // namespace qel
