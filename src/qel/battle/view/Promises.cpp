#include "qel/battle/view/Promises.h"

#include <algorithm>
#include <iterator>

namespace qel {

namespace {

// Seconds, long enough for the next tap of a hurrying hand to begin.
constexpr double kNextTap = 1;

/// Nobody has the word yet, or the rival has it.
bool isTheirs(WhyNot why) { return why == WhyNot::NotYet || why == WhyNot::TheirScene || why == WhyNot::TheirAnswer; }

bool isShowpiece(const BattleInput& input) { return input.id.empty(); }
bool isCard(const BattleInput& input) { return !isShowpiece(input); }

bool areSame(const BattleInput& a, const BattleInput& b) { return a.actor == b.actor && a.id == b.id; }

}  // namespace

void Promises::tap(const BattleInput& input) {
  std::vector<BattleInput>& taps = _table.taps;
  const auto again = std::ranges::find_if(taps, [&](const BattleInput& tap) { return areSame(tap, input); });
  if (again != taps.end()) return tapAgain(again);
  const WhyNot why = whyNot(input);
  // It could still be played a blink ago.
  const bool isForNextWave = why == WhyNot::NoFoes && hasNextWave();
  if (!comes(why) && !isForNextWave) {
    if (isEarly(why)) {
      std::erase_if(_early, [&](const Early& tap) { return areSame(tap.input, input); });
      _early.push_back({input, client().clock().seconds()});
    }
    return _table.refuse(input, why);
  }
  const double now = client().clock().seconds();
  const bool soon = taps.empty() && isSoon(input), gold = isOnGold(input);
  const bool rested = now >= _hurriesUntil;
  // Whoever hurries on from a face to a card knows that more can follow.
  if (isCard(input) && !rested) _afterAll = false;
  if (isShowpiece(input) && !holdsBack()) _afterAll = rested || !own().combo.running;
  taps.insert(gold ? taps.begin() : taps.end(), input);
  _hurriesUntil = now + kNextTap;
  playAll();
  if (!_table.model.isPromised(input.actor, input.id)) return;
  if (isForNextWave) return _table.say(text("Battle_ComesNextTurn"));
  if (!soon || comesLast(input)) sayWhen(input);
}

void Promises::tapAgain(std::vector<BattleInput>::iterator tap) {
  if (isTheirs(whyNot(*tap))) return _table.say(text("Battle_ComesNextTurn"));
  if (isOnGold(*tap))
    std::rotate(_table.taps.begin(), tap, tap + 1);
  else if (!isKept(*tap) || hasCard())
    return sayWhen(*tap);
  else
    _kept.erase({tap->actor, tap->id});
  playAll();
}

/// Gold is gone by the time when whatever was tapped before has been played.
bool Promises::isOnGold(const BattleInput& input) const {
  if (isShowpiece(input) && !_table.model.breaking && hasCard()) return false;
  return whyNot(input) == WhyNot::Nothing && own().combo.running &&
         gradeAt(own().combo, _table.model.tapTime()) == ComboGrade::Perfect;
}

/// Before anybody could read that it comes.
bool Promises::isSoon(const BattleInput& input) const {
  constexpr double kBlink = 350;
  const BattleRoleModel* actor = _table.model.role(input.actor);
  const double back = actor && actor->works > 0 ? actor->freeAt : 0;
  return std::max(back, own().combo.next) < _table.model.time + kBlink;
}

bool Promises::hasNextWave() const {
  const BattleModel& battle = _table.model;
  return !battle.breaking && std::ranges::any_of(battle.players, [this](const BattlePlayerModel& player) {
    return &player != &own() && player.wave < player.waves;
  });
}

/// The turn may come in a moment, or the Flair and the light that the cards before it still bring.
bool Promises::isEarly(WhyNot why) const {
  const bool isBrought = why == WhyNot::Flair || why == WhyNot::Energy;
  return isTheirs(why) || (isBrought && own().combo.running && !_table.model.breaking);
}

bool Promises::comesLast(const BattleInput& input) const {
  if (isCard(input)) return false;
  if (isKept(input)) return !own().combo.running || hasCard();
  const bool goesOn = _afterAll || _table.isCardHeld() || client().clock().seconds() < _hurriesUntil;
  return goesOn && !_table.model.breaking && hasCard();
}

bool Promises::comesSoon() const {
  return std::ranges::any_of(_table.taps,
                             [this](const BattleInput& input) { return !comesLast(input) && comes(whyNot(input)); });
}

bool Promises::holdsBack() const {
  return std::ranges::any_of(_table.taps, [this](const BattleInput& input) { return comesLast(input); });
}

void Promises::letGo() {
  _kept.clear();
  _hurriesUntil = 0;
  _afterAll = false;
  playAll();
}

void Promises::forget() {
  _table.taps.clear();
  _early.clear();
  _kept.clear();
  _sent.clear();
}

void Promises::sayWhen(const BattleInput& input) const {
  const bool afterAll = comesLast(input) && (_afterAll || isKept(input));
  // What is kept is told for as long as it is.
  _table.say(afterAll ? "" : text("Battle_ComesNext"));
}

std::string Promises::whenKeptComes() const {
  const BattleModel& battle = _table.model;
  const auto kept = std::ranges::find_if(
      _table.taps, [this](const BattleInput& input) { return isKept(input) || (_afterAll && comesLast(input)); });
  if (kept == _table.taps.end()) return {};
  if (isTheirs(whyNotNow(battle)) || isTheirs(whyNotOpen(battle, own()))) return text("Battle_ComesNextTurn");
  if (!comesLast(*kept) || !hasCard()) return {};
  return text("Battle_ComesAfterCards", Value::map({{"name", text(battle.role(kept->actor)->name)}}));
}

void Promises::advance() {
  keepReturned();
  playEarly();
  playAll();
}

void Promises::playEarly() {
  constexpr double kMoment = 1.6;
  std::erase_if(_early, [now = client().clock().seconds()](const Early& tap) { return tap.at < now - kMoment; });
  std::vector<BattleInput> taps;
  std::erase_if(_early, [&](const Early& tap) {
    if (isEarly(whyNot(tap.input))) return false;
    taps.push_back(tap.input);
    return true;
  });
  std::ranges::stable_partition(taps, isCard);
  // Only a hand that hurries is early.
  if (!taps.empty()) _hurriesUntil = client().clock().seconds() + kNextTap;
  for (const BattleInput& input : taps) {
    // It was told that it can't go, which is no longer true.
    _table.say(text("Battle_AsTapped"));
    tap(input);
  }
}

void Promises::playAll() {
  std::vector<BattleInput>& taps = _table.taps;
  std::ranges::stable_partition(taps, isCard);
  for (std::size_t next = 0; next < taps.size();) {
    const BattleInput input = taps[next];
    if (!stays(input)) {
      taps.erase(taps.begin() + static_cast<std::ptrdiff_t>(next));
      continue;
    }
    // The bar waits, so nothing is lost by the order of the taps.
    if (!_table.model.breaking && !comesLast(input) && comes(whyNot(input))) return;
    ++next;
  }
}

bool Promises::stays(const BattleInput& input) {
  if (comesLast(input)) return true;
  WhyNot why = whyNot(input);
  if (why == WhyNot::TooSoon) return true;
  if (why == WhyNot::Nothing) {
    BattleInput now = input;
    now.grade = comboGradeName(gradeAt(own().combo, _table.model.tapTime()));
    const Outcome outcome = _table.play(now);
    if (outcome) {
      if (!_table.model.breaking) _sent.push_back(now);
      if (_kept.erase({input.actor, input.id}) > 0) _table.say(text("Battle_AsTapped"));
      return false;
    }
    why = whyRefused(outcome.reason);
  }
  if (comes(why)) return true;
  // It outlasts the turn, as long as there is somebody to play it.
  const bool isLost = why == WhyNot::Over || why == WhyNot::Folded || why == WhyNot::Played || why == WhyNot::Flair;
  if (!_table.model.breaking && !isLost) {
    if (isTheirs(why) || why == WhyNot::NoFoes) _kept.emplace(input.actor, input.id);
    return true;
  }
  _kept.erase({input.actor, input.id});
  // Its last foe has fallen meanwhile, which is no mistake.
  if (why != WhyNot::Over && why != WhyNot::NotYet && why != WhyNot::NoFoes) _table.refuse(input, why);
  return false;
}

void Promises::keepReturned() {
  const bool isWon = whyNotOpen(_table.model, own()) == WhyNot::NoFoes;
  std::vector<BattleInput> returned;
  std::erase_if(_sent, [&](const BattleInput& input) {
    const BattleRoleModel* actor = _table.model.role(input.actor);
    if (!actor) return true;
    const BattleRoleModel::Card* card = actor->card(input.id);
    const bool isBack =
        isShowpiece(input) ? actor->works == 0 && actor->uniqueReady() : card && card->status == CardStatus::Normal;
    if (isBack && isWon && !_table.model.isPromised(input.actor, input.id)) returned.push_back(input);
    return isBack || actor->works == 0;
  });
  _table.taps.insert(_table.taps.begin(), returned.begin(), returned.end());
}

}  // namespace qel
