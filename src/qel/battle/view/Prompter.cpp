#include "qel/battle/view/Prompter.h"

#include <algorithm>
#include <cmath>

#include "common/Utf8.h"
#include "qel/battle/core/BattleRules.h"
#include "qel/battle/view/BattlePacing.h"

namespace qel {

namespace {

// Seconds to read the offer to interrupt and to choose a portrait. The button "Go on" counts them, so nobody thinks
// that the fight hangs.
constexpr double kChoosing = 10;

constexpr std::string_view kCardsFirst = "Battle_CardsFirst";
// For markKnown(): the player has had an offer to interrupt the rival, and knows what it looks like.
constexpr std::string_view kHasHadOffer = "BattleOfferTold";

bool isUniqueSkill(const Tap& tap) { return tap.input.id.empty(); }

}  // namespace

const std::string& Prompter::say(std::string_view key, const Value& params) {
  // Seconds to notice a text, and to read each of its letters.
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

void Prompter::markKnown(std::string_view what) {
  _known[std::string(what)] = true;
  _notes.set(what, true);
}

void Prompter::sayOnce(std::string_view key, std::string_view told) {
  if (isKnown(told)) return;
  markKnown(told);
  say(key);
}

/// Whether the current text isn't true any more.
bool Prompter::isPast() const {
  if (_note == kCardsFirst && std::ranges::any_of(battle().taps, isUniqueSkill)) return true;
  if (_note == kCardsFirst || _note == "Battle_TimingHint") return !hasCardToPlay(battle(), own());
  if (_note == "Battle_ComesNext") return !isOwnTurn();
  // An interruption drops the taps that wait.
  if (_note == "Battle_ComesNextTurn") return std::ranges::none_of(battle().taps, &Tap::isWaiting);
  if (_note.starts_with("Battle_TheirsOver_")) return battle().comboPlayer() != nullptr;
  // The player's next turn has begun.
  if (_note == textOf(WhyNot::OnlyUniques)) return isOwnTurn() && !own().combo.running;
  return (_note == textOf(WhyNot::RivalsCombo) || _note.starts_with("Battle_Over_")) && isOwnTurn();
}

// --- whose turn it is, and why

void Prompter::follow(const Moment& moment) {
  const WhyNot before = std::exchange(_whyNotOpen, whyNotOpen(battle(), own()));
  noteWhyOver(moment);
  if (_whyNotOpen == before || !moment.isByHand() || _context.isLive) return;
  if (_whyNotOpen == WhyNot::Nothing && isOverInOwnTurn(before) && moment.player == PlayerState::Plays)
    explainRivalEnd(before);
  if (_whyNotOpen == WhyNot::RivalsCombo) explainOwnEnd();
}

void Prompter::noteWhyOver(const Moment& moment) {
  const bool ends = std::exchange(_isOwnCombo, own().combo.running) && !_isOwnCombo;
  if (ends) {
    // After a wave the cards don't say why the turn has ended: with the next wave come others, which the energy might
    // have paid.
    _whyOver = _whyNotOpen == WhyNot::NoFoes ? WhyNot::NoFoes : whyNoCardFollowed(battle(), own());
  } else if (_isOwnCombo) {
    _hasInterrupted = isInterruption();
  }
  // A player who has tapped "Done" or was interrupted knows why the turn has ended.
  const bool knowsWhy = moment.player == PlayerState::HasPassed || own().combo.isInterrupted || !moment.isByHand();
  if (knowsWhy || _isOwnCombo) _whyOver = WhyNot::Nothing;
}

/// Whether the player's running combo has interrupted the rival's, and has no card yet, which would cost energy, too.
bool Prompter::isInterruption() const {
  const BattlePlayerModel* before = battle().player(battle().lastCombo);
  return own().combo.costs.empty() && before && before != &own() && before->combo.isInterrupted;
}

/// Says why the player's turn has ended, once the rival has begun. Until then the player may be next again.
void Prompter::explainOwnEnd() {
  WhyNot why = std::exchange(_whyOver, WhyNot::Nothing);
  // The rival plays once more, because no own fighter could play.
  if (battle().lastCombo != _context.player && whyNoCardFollowed(battle(), own()) == WhyNot::Dazed) why = WhyNot::Dazed;
  // A tap that waits for the next wave has a text of its own.
  if (why == WhyNot::NoFoes && !battle().taps.empty()) return;
  if (why == WhyNot::Energy && _hasInterrupted)
    say("Battle_Over_Interrupted");
  else if (why != WhyNot::Nothing)
    say(textOf(why, "Battle_Over_"));
}

/// Says why the rival's turn has ended, unless the current text is still to be read.
void Prompter::explainRivalEnd(WhyNot before) {
  const bool isReading = _left > 0 && !isPast() && !isRead(_note);
  if (isReading || _isOwnCombo || !battle().turn.empty()) return;
  const bool canPlay = whyNoMore(battle(), own()) == WhyNot::Nothing;
  for (const BattlePlayerModel& player : battle().players) {
    const bool isInterrupted = before == WhyNot::RivalsCombo && player.combo.isInterrupted;
    if (&player == &own() || isInterrupted) continue;
    const WhyNot why = whyNoCardFollowed(battle(), player);
    // A player who can't play either needs the text only if the rivals are dazed: the player expects the turn to pass
    // on to them, and it doesn't.
    if (!canPlay && why != WhyNot::Dazed) continue;
    // If the rival only could have answered and didn't, its last unique skill was in an earlier turn.
    const bool isOld = before == WhyNot::RivalFirst && why == WhyNot::OnlyUniques;
    say(textOf(isOld ? WhyNot::Nothing : why, "Battle_TheirsOver_"));
  }
}

/// Says that the heroes hold more cards, which they do when another one has fallen. All cards lie elsewhere then.
void Prompter::explainMoreCards(const Moment& moment) {
  int cards = 0;
  for (const BattleRoleModel& role : battle().roles())
    if (role.owner == _context.player && role.standing()) cards = std::max(cards, role.windows);
  const int before = std::exchange(_cards, std::max(cards, _cards));
  _hasMoreCards |= moment.isByHand() && before > 0 && before < cards;
  // The current text comes first, for it may tell whose turn it is.
  if (_left <= 0 && std::exchange(_hasMoreCards, false)) say("Battle_MoreCards", Value::map({{"num", _cards}}));
}

int Prompter::offerEndsIn() const {
  return isKnown(kHasHadOffer) ? static_cast<int>(std::ceil(std::max(kChoosing - _rests, 0.0))) : 0;
}

// --- the text for a moment

std::string Prompter::now(double seconds, const Moment& moment) {
  const bool isPaused = moment.stage == StageState::IsPaused;
  // A text's time stands still during a pause, when something may cover it, and while a new wave enters, when nobody
  // reads.
  if (!isPaused && !battle().reinforcing && _left > 0 && (_left -= seconds) <= 0) _read.insert(_note);
  _rests = moment.stage == StageState::Waits ? _rests + seconds : 0;
  _sinceStray += seconds;
  follow(moment);
  noteOffer(moment);
  if (_rests > kChoosing && isKnown(kHasHadOffer)) endOffer();
  explainMoreCards(moment);
  // Why the own turn has ended is no news any more when the battle waits for the player to interrupt the rival.
  const bool isLate = moment.isByHand() && holdsOffer() && _note.starts_with("Battle_Over_");
  if (isLate || isPast()) _left = 0;
  const bool begins = moment.player == PlayerState::Plays && !isPaused && battle().lastCombo.empty() &&
                      whyNoMore(battle(), own()) == WhyNot::Nothing;
  if (begins && _context.isLive)
    sayOnce("Battle_LiveHurry", "BattleLiveTold");
  else if (begins && _context.isNewcomer)
    sayOnce("Battle_NoHurry", "BattlePatienceTold");
  std::string words = _words;
  if (_left <= 0) {
    const Sign sign = currentText(moment);
    // This hint is true in every fight, so it stays until it was read, even if the player plays on at once.
    words = sign.key == kCardsFirst ? say(sign.key) : text(sign.key, sign.params);
  }
  const bool isNews = words.empty() && _context.explainsBar && !moment.hint.empty() && !isRead(moment.hint);
  if (isNews && !isKnown(kHasHitPerfect)) words = say(moment.hint);
  // During a pause the player reads something else, for example a story.
  return isPaused ? "" : words;
}

/// The text for this moment: the first in the table that holds, the most urgent first.
Prompter::Sign Prompter::currentText(const Moment& moment) const {
  const bool plays = moment.isByHand(), begins = plays && isOwnTurn() && !own().combo.running;
  const bool hasCard = hasCardToPlay(battle(), own());
  const Tap* delayed = plays ? moment.firstDelayed : nullptr;
  const BattleRoleModel* ready = plays && isOwnTurn() ? readyForUnique() : nullptr;
  // A running skill may still bring energy or a card.
  const bool mayFollow = hasCard || (moment.stage != StageState::IsRead && find(&BattleRoleModel::runningSkills));
  const bool isLast = ready && own().combo.running && !mayFollow;
  const BattleRoleModel* interrupter = whoInterrupts();
  const bool interrupts = delayed && interrupter && whyNotPlay(battle(), own(), delayed->input) == WhyNot::Nothing;
  const struct {
    std::string_view key;
    bool holds;
  } signs[] = {
      {"Battle_WatchFirst",
       moment.player == PlayerState::IsNotAskedYet && battle().phase == BattleModel::Phase::Fighting},
      {"Battle_WatchLast",
       moment.player == PlayerState::IsAskedNoMore && battle().phase == BattleModel::Phase::Fighting},
      {"Battle_TapAgainToInterrupt", interrupts},
      {"Battle_TapToInterruptNow", plays && holdsOffer() && isKnown(kHasHadOffer)},
      {"Battle_TapToInterrupt", plays && holdsOffer()},
      {"Battle_ComesNextTurn", delayed && (isOverInOwnTurn(whyNotNow(battle())) || isOverInOwnTurn(_whyNotOpen))},
      {"Battle_ComesAfterCards", delayed && delayed->input.id.empty() && hasCard},
      {"Battle_ReminderWaits", moment.isReminded && moment.stage == StageState::Waits},
      {"Battle_Reminder", moment.isReminded},
      {"Battle_AfterInterruption", plays && own().combo.running && hasCard && isInterruption()},
      {kCardsFirst, ready && hasCard && !isRead(kCardsFirst)},
      {"Battle_NextShowpiece", isLast && own().combo.minimalLevel > 1},
      {"Battle_TapShowpiece", isLast},
      {"Battle_NobodyCan", begins && whyNoCardFollowed(battle(), own()) == WhyNot::Dazed},
      {"Battle_Stiff", begins && find([](const auto& role) { return role.standing() && role.has(Status::Numbed); })},
      {"Battle_Waits", plays && _rests > BattlePacing::kWondersAfter},
  };
  const auto sign = std::ranges::find_if(signs, [](const auto& each) { return each.holds; });
  if (sign == std::end(signs)) return {};
  const BattleRoleModel* hero = delayed ? battle().role(delayed->input.actor) : ready;
  if (interrupts) interrupter = hero;
  return {sign->key, Value::map({{"name", hero ? text(hero->name) : ""},
                                 {"num", interrupter ? interrupter->interruptCost / 1000 : 0}})};
}

/// The fighter whose unique skill can be played now; null if there is none, or if a tap waits already. Newcomers tap it
/// first, because it shines, and then can't play their cards any more.
const BattleRoleModel* Prompter::readyForUnique() const {
  const auto comesNext = [](const Tap& tap) { return tap.isWaiting() || isUniqueSkill(tap); };
  if (_context.isLive || std::ranges::any_of(battle().taps, comesNext)) return nullptr;
  return find([this](const BattleRoleModel& role) { return isPlayable(whyNotUnique(battle(), own(), role)); });
}

void Prompter::noteOffer(const Moment& moment) {
  const BattlePlayerModel* acting = battle().comboPlayer();
  if (!acting || acting == &own()) {
    const bool hasHadOne = std::exchange(_offer, Offer::None) != Offer::None;
    if (hasHadOne && !isKnown(kHasHadOffer)) markKnown(kHasHadOffer);
  } else if (_offer == Offer::None && !_context.isLive && moment.player == PlayerState::Plays && whoInterrupts()) {
    _offer = Offer::Stands;
  }
}

/// The fighter whose unique skill can interrupt the rival's combo now; null if there is none.
const BattleRoleModel* Prompter::whoInterrupts() const {
  const BattlePlayerModel* acting = battle().comboPlayer();
  if (!acting || acting == &own()) return nullptr;
  return find([this](const auto& role) { return whyNotUnique(battle(), own(), role) == WhyNot::Nothing; });
}

}  // namespace qel
