#include "qel/battle/view/Prompter.h"

#include <algorithm>
#include <cmath>

#include "common/Utf8.h"
#include "qel/battle/core/BattleRules.h"
#include "qel/battle/view/Patience.h"

namespace qel {

namespace {

// Seconds to read the offer and to choose a face. "Go on" counts them, so nobody thinks that the fight hangs.
constexpr double kChoosing = 10;

constexpr std::string_view kCardsFirst = "Battle_CardsFirst";
// The note of who has had a chance to interrupt the rivals, and knows what it looks like.
constexpr std::string_view kHasHadOffer = "BattleOfferTold";

bool isShowpiece(const Tap& tap) { return tap.input.id.empty(); }

}  // namespace

const std::string& Prompter::say(std::string_view key, const Value& params) {
  constexpr double kGlance = 1, kReading = 0.05;
  _note = key;
  _words = text(key, params);
  _left = _words.empty() ? 0 : kGlance + kReading * static_cast<double>(utf8Length(_words));
  return _words;
}

bool Prompter::isKnown(std::string_view what) const {
  const auto known = _known.find(what);
  return known != _known.end() ? known->second : _known.emplace(what, _notes.boolean(what)).first->second;
}

void Prompter::note(std::string_view what) {
  _known[std::string(what)] = true;
  _notes.set(what, true);
}

void Prompter::sayOnce(std::string_view key, std::string_view told) {
  if (isKnown(told)) return;
  note(told);
  say(key);
}

/// What was true a moment ago and isn't any more.
bool Prompter::isPast() const {
  if (_note == kCardsFirst && std::ranges::any_of(battle().taps, isShowpiece)) return true;
  if (_note == kCardsFirst || _note == "Battle_TimingHint") return !hasCardToPlay(battle(), own());
  if (_note == "Battle_ComesNext") return !isOwnTurn();
  // Whoever interrupts the rivals has chosen something else.
  if (_note == "Battle_ComesNextTurn") return std::ranges::none_of(battle().taps, &Tap::isPromised);
  if (_note.starts_with("Battle_TheirsOver_")) return battle().comboPlayer() != nullptr;
  // Another turn has begun.
  if (_note == textOf(WhyNot::OnlyUniques)) return isOwnTurn() && !own().combo.running;
  return (_note == textOf(WhyNot::TheirScene) || _note.starts_with("Battle_Over_")) && isOwnTurn();
}

// --- whose turn it is, and why

void Prompter::follow(const Moment& moment) {
  const WhyNot before = std::exchange(_open, whyNotOpen(battle(), own()));
  noteWhyOver(moment);
  if (_open == before || !moment.isByHand() || _table.isLive) return;
  if (_open == WhyNot::Nothing && isTheirs(before) && moment.player == Player::Plays) explainTheirs(before);
  if (_open == WhyNot::TheirScene) explainOwn();
}

void Prompter::noteWhyOver(const Moment& moment) {
  const bool ends = std::exchange(_plays, own().combo.running) && !_plays;
  if (ends) {
    // With a new wave come other cards, which the light might have paid.
    _whyOver = _open == WhyNot::NoFoes ? WhyNot::NoFoes : whyNoCardFollowed(battle(), own());
  } else if (_plays) {
    _hasInterrupted = isInterruption();
  }
  // Whoever taps "Done" or was interrupted knows why.
  const bool knowsWhy = moment.player == Player::HasPassed || own().combo.broken || !moment.isByHand();
  if (knowsWhy || _plays) _whyOver = WhyNot::Nothing;
}

/// The own scene that runs has broken theirs, and no card has followed, which would take light, too.
bool Prompter::isInterruption() const {
  const BattlePlayerModel* before = battle().player(battle().lastCombo);
  return own().combo.costs.empty() && before && before != &own() && before->combo.broken;
}

/// Once the rival has begun: until then the player may be the next again.
void Prompter::explainOwn() {
  WhyNot why = std::exchange(_whyOver, WhyNot::Nothing);
  // They play once more where nobody could.
  if (battle().lastCombo != _table.player && whyNoCardFollowed(battle(), own()) == WhyNot::Dizzy) why = WhyNot::Dizzy;
  // What was tapped when the last one fell says itself that it waits.
  if (why == WhyNot::NoFoes && !battle().taps.empty()) return;
  if (why == WhyNot::Energy && _hasInterrupted)
    say("Battle_Over_Interrupted");
  else if (why != WhyNot::Nothing)
    say(textOf(why, "Battle_Over_"));
}

/// Unless what their last blow has brought is still to be read.
void Prompter::explainTheirs(WhyNot before) {
  const bool isReading = _left > 0 && !isPast() && !isRead(_note);
  if (isReading || _plays || !battle().turn.empty()) return;
  const bool canPlay = whyNoMore(battle(), own()) == WhyNot::Nothing;
  for (const BattlePlayerModel& player : battle().players) {
    const bool isInterrupted = before == WhyNot::TheirScene && player.combo.broken;
    if (&player == &own() || isInterrupted) continue;
    const WhyNot why = whyNoCardFollowed(battle(), player);
    // Who can play nothing has no use for it, but expects the turn to pass on and wonders when it doesn't.
    if (!canPlay && why != WhyNot::Dizzy) continue;
    // Whoever only could have answered had no Showpiece in this turn.
    const bool isOld = before == WhyNot::TheirAnswer && why == WhyNot::OnlyUniques;
    say(textOf(isOld ? WhyNot::Nothing : why, "Battle_TheirsOver_"));
  }
}

/// When somebody has folded, the others hold more cards, and all of them lie elsewhere.
void Prompter::explainHands(const Moment& moment) {
  int cards = 0;
  for (const BattleRoleModel& role : battle().roles())
    if (role.owner == _table.player && role.standing()) cards = std::max(cards, role.windows);
  const int before = std::exchange(_cards, std::max(cards, _cards));
  _hasMoreCards |= moment.isByHand() && before > 0 && before < cards;
  // Whose turn it is comes first.
  if (_left <= 0 && std::exchange(_hasMoreCards, false)) say("Battle_MoreCards", Value::map({{"num", _cards}}));
}

int Prompter::offerEndsIn() const {
  return isKnown(kHasHadOffer) ? static_cast<int>(std::ceil(std::max(kChoosing - _rests, 0.0))) : 0;
}

// --- what stands there

std::string Prompter::now(double seconds, const Moment& moment) {
  const bool isHushed = moment.stage == Stage::IsHushed;
  // Whoever else speaks meanwhile may stand before it. Nor does anybody read while a new wave enters.
  if (!isHushed && !battle().reinforcing && _left > 0 && (_left -= seconds) <= 0) _read.insert(_note);
  _rests = moment.stage == Stage::Waits ? _rests + seconds : 0;
  _sinceStray += seconds;
  follow(moment);
  noteOffer(moment);
  if (_rests > kChoosing && isKnown(kHasHadOffer)) letOfferGo();
  explainHands(moment);
  // That they play now is no help to somebody whom they wait for, and no news afterwards.
  const bool isLate = moment.isByHand() && holdsOffer() && _note.starts_with("Battle_Over_");
  if (isLate || isPast()) _left = 0;
  const bool begins = moment.player == Player::Plays && !isHushed && battle().lastCombo.empty() &&
                      whyNoMore(battle(), own()) == WhyNot::Nothing;
  if (begins && _table.isLive)
    sayOnce("Battle_LiveHurry", "BattleLiveTold");
  else if (begins && _table.isNewcomer)
    sayOnce("Battle_NoHurry", "BattlePatienceTold");
  std::string words = _words;
  if (_left <= 0) {
    const Sign sign = standing(moment);
    // What holds for every fight is a note: whoever plays on at once still reads it to the end.
    words = sign.key == kCardsFirst ? say(sign.key) : text(sign.key, sign.params);
  }
  const bool isNews = words.empty() && _table.explainsBar && !moment.hint.empty() && !isRead(moment.hint);
  if (isNews && !isKnown(kHasHitGold)) words = say(moment.hint);
  // Nobody reads two things at once.
  return isHushed ? "" : words;
}

/// What holds for as long as it does, the most urgent first.
Prompter::Sign Prompter::standing(const Moment& moment) const {
  const bool plays = moment.isByHand(), begins = plays && isOwnTurn() && !own().combo.running;
  const bool hasCard = hasCardToPlay(battle(), own());
  const Tap* kept = plays ? moment.kept : nullptr;
  const BattleRoleModel* star = plays && isOwnTurn() ? whoShines() : nullptr;
  // Whoever still strikes may bring light or a card.
  const bool mayFollow = hasCard || (moment.stage != Stage::IsRead && find(&BattleRoleModel::works));
  const bool isLast = star && own().combo.running && !mayFollow;
  const bool interrupts = kept && canInterrupt() && whyNotPlay(battle(), own(), kept->input) == WhyNot::Nothing;
  const struct {
    std::string_view key;
    bool holds;
  } signs[] = {
      {"Battle_WatchFirst", moment.player == Player::AwaitsCue && battle().phase == BattleModel::Phase::Fighting},
      {"Battle_WatchLast", moment.player == Player::HasPlayed && battle().phase == BattleModel::Phase::Fighting},
      {"Battle_TapAgainToInterrupt", interrupts},
      {"Battle_TapToInterruptNow", plays && holdsOffer() && isKnown(kHasHadOffer)},
      {"Battle_TapToInterrupt", plays && holdsOffer()},
      {"Battle_ComesNextTurn", kept && (isTheirs(whyNotNow(battle())) || isTheirs(_open))},
      {"Battle_ComesAfterCards", kept && kept->input.id.empty() && hasCard},
      {"Battle_ReminderWaits", moment.isReminded && moment.stage == Stage::Waits},
      {"Battle_Reminder", moment.isReminded},
      {"Battle_AfterInterruption", plays && own().combo.running && hasCard && isInterruption()},
      {kCardsFirst, star && hasCard && !isRead(kCardsFirst)},
      {"Battle_NextShowpiece", isLast && own().combo.minimalLevel > 1},
      {"Battle_TapShowpiece", isLast},
      {"Battle_NobodyCan", begins && whyNoCardFollowed(battle(), own()) == WhyNot::Dizzy},
      {"Battle_Stiff", begins && find([](const auto& role) { return role.standing() && role.has(Status::Numbed); })},
      {"Battle_Waits", plays && _rests > Patience::kWonders},
  };
  const auto sign = std::ranges::find_if(signs, [](const auto& each) { return each.holds; });
  if (sign == std::end(signs)) return {};
  const BattleRoleModel* hero = kept ? battle().role(kept->input.actor) : star;
  return {sign->key, Value::map({{"name", hero ? text(hero->name) : ""}, {"num", rules::kBreakCost / 1000}})};
}

/// Whose Showpiece goes now. Newcomers tap it first, for it shines, and can't play their cards any more.
const BattleRoleModel* Prompter::whoShines() const {
  const auto comesNext = [](const Tap& tap) { return tap.isPromised() || isShowpiece(tap); };
  if (_table.isLive || std::ranges::any_of(battle().taps, comesNext)) return nullptr;
  return find([this](const BattleRoleModel& role) { return comes(whyNotUnique(battle(), own(), role)); });
}

void Prompter::noteOffer(const Moment& moment) {
  const BattlePlayerModel* acting = battle().comboPlayer();
  if (!acting || acting == &own()) {
    const bool hasHadOne = std::exchange(_offer, Offer::None) != Offer::None;
    if (hasHadOne && !isKnown(kHasHadOffer)) note(kHasHadOffer);
  } else if (_offer == Offer::None && !_table.isLive && moment.player == Player::Plays && canInterrupt()) {
    _offer = Offer::Stands;
  }
}

/// A face shines in the rival's scene.
bool Prompter::canInterrupt() const {
  const BattlePlayerModel* acting = battle().comboPlayer();
  if (!acting || acting == &own()) return false;
  return find([this](const auto& role) { return whyNotUnique(battle(), own(), role) == WhyNot::Nothing; });
}

}  // namespace qel
