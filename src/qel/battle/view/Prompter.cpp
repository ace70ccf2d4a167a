#include "qel/battle/view/Prompter.h"

#include <algorithm>

#include "common/Utf8.h"
#include "qel/battle/core/BattleRules.h"

namespace qel {

const std::string& Prompter::say(std::string_view key, const Value& params) {
  constexpr double kGlance = 1, kReading = 0.05;
  _note = key;
  _words = text(key, params);
  _left = _words.empty() ? 0 : kGlance + kReading * static_cast<double>(utf8Length(_words));
  return _words;
}

void Prompter::sayOnce(std::string_view key, const char* told) {
  if (isKnown(told)) return;
  _table.storage.set(_table.role + told, true);
  say(key);
}

/// What was true a moment ago and isn't any more.
bool Prompter::isPast() const {
  if (_note == "Battle_CardsFirst" || _note == "Battle_TimingHint") return !hasCardToPlay(battle(), own());
  if (_note == "Battle_ComesNext") return !isOwnTurn();
  if (_note.starts_with("Battle_TheirsOver_")) return battle().comboPlayer() != nullptr;
  // Another turn has begun.
  if (_note == textOf(WhyNot::OnlyUniques)) return isOwnTurn() && !own().combo.running;
  return (_note == textOf(WhyNot::TheirScene) || _note.starts_with("Battle_Over_")) && isOwnTurn();
}

// --- whose turn it is, and why

/// Once the other side has the next turn: until then the last one may come back.
void Prompter::follow(const Moment& moment) {
  const WhyNot before = std::exchange(_open, whyNotOpen(battle(), own()));
  const bool ends = std::exchange(_plays, own().combo.running) && !_plays;
  if (ends) _whyOver = whyNoCardFollowed(battle(), own());
  // Whoever taps "Done" or was interrupted knows why, and a new wave says itself that it begins.
  const bool knowsWhy = moment.isDone || own().combo.broken || !moment.byHand;
  if (knowsWhy || _plays || battle().reinforcing || _open == WhyNot::NoFoes) _whyOver = WhyNot::Nothing;
  if (_open == before || !moment.byHand || _table.isLive) return;
  if (_open == WhyNot::Nothing && isTheirs(before) && !moment.isDone) explainTheirs(before, moment);
  if (_open != WhyNot::TheirScene) return;
  WhyNot why = std::exchange(_whyOver, WhyNot::Nothing);
  // They play once more where nobody could.
  if (battle().lastCombo != _table.player && whyNoCardFollowed(battle(), own()) == WhyNot::Dizzy) why = WhyNot::Dizzy;
  if (why != WhyNot::Nothing) say(textOf(why, "Battle_Over_"));
}

/// Unless nobody can play now, a lesson tells it in its own words, or what their last blow has brought is still to be
/// read.
void Prompter::explainTheirs(WhyNot before, const Moment& moment) {
  const bool isReading = _left > 0 && !isPast() && !isRead(_note);
  if (isReading || _plays || !moment.isOpen || !battle().turn.empty()) return;
  if (whyNoMore(battle(), own()) != WhyNot::Nothing) return;
  for (const BattlePlayerModel& player : battle().players) {
    const bool isInterrupted = before == WhyNot::TheirScene && player.combo.broken;
    if (&player == &own() || isInterrupted) continue;
    const WhyNot why = whyNoCardFollowed(battle(), player);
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
  _hasMoreCards |= moment.byHand && before > 0 && before < cards;
  // Whose turn it is comes first.
  if (_left <= 0 && std::exchange(_hasMoreCards, false)) say("Battle_MoreCards", Value::map({{"num", _cards}}));
}

// --- what stands there

std::string Prompter::now(double seconds, const Moment& moment) {
  // Whoever else speaks meanwhile may stand before it. Nor does anybody read while a new wave enters.
  if (!moment.isPaused && !battle().reinforcing && _left > 0 && (_left -= seconds) <= 0) _read.insert(_note);
  _rests = moment.rests ? _rests + seconds : 0;
  follow(moment);
  explainHands(moment);
  if (isPast()) _left = 0;
  const bool begins = moment.byHand && moment.isOpen && !moment.isPaused && battle().lastCombo.empty() &&
                      whyNoMore(battle(), own()) == WhyNot::Nothing;
  if (begins && _table.isNewcomer) sayOnce("Battle_NoHurry", "BattlePatienceTold");
  std::string words = _left > 0 ? _words : standing(moment);
  const bool isNews = words.empty() && _table.explainsBar && !moment.hint.empty() && !isRead(moment.hint);
  if (isNews && !isKnown(kHasHitGold)) words = say(moment.hint);
  // Nobody reads two things at once.
  return moment.isPaused ? "" : words;
}

/// What holds for as long as it does, the most urgent first.
std::string Prompter::standing(const Moment& moment) {
  if (moment.watches && battle().phase == BattleModel::Phase::Fighting) return text("Battle_WatchFirst");
  if (const std::string kept = moment.byHand && moment.kept ? whenComes(*moment.kept) : ""; !kept.empty()) return kept;
  if (moment.reminds) return text(moment.rests ? "Battle_ReminderWaits" : "Battle_Reminder");
  if (!moment.byHand) return {};
  if (const std::string words = _table.isLive ? "" : lesson(moment); !words.empty()) return words;
  if (mayInterrupt()) return text("Battle_TapToInterrupt", Value::map({{"num", rules::kBreakCost / 1000}}));
  const auto isStiff = [this](const BattleRoleModel& role) {
    return role.owner == _table.player && role.standing() && role.has(Status::Numbed);
  };
  const bool opens = !own().combo.running && isOwnTurn();
  if (opens && whyNoCardFollowed(battle(), own()) == WhyNot::Dizzy) return text("Battle_NobodyCan");
  if (opens && std::ranges::any_of(battle().roles(), isStiff)) return text("Battle_Stiff");
  return _rests > kWonders ? text("Battle_Waits") : "";
}

std::string Prompter::whenComes(const Tap& tap) const {
  if (isTheirs(whyNotNow(battle())) || isTheirs(whyNotOpen(battle(), own()))) return text("Battle_ComesNextTurn");
  if (!tap.input.id.empty() || !hasCardToPlay(battle(), own())) return {};
  return text("Battle_ComesAfterCards", Value::map({{"name", text(battle().role(tap.input.actor)->name)}}));
}

/// Newcomers tap the Showpiece first, for it shines, and can't play their cards any more.
std::string Prompter::lesson(const Moment& moment) {
  if (std::ranges::any_of(battle().taps, &Tap::isPromised) || !isOwnTurn()) return {};
  const auto star = std::ranges::find_if(battle().roles(), [&](const BattleRoleModel& role) {
    return role.owner == _table.player && comes(whyNotUnique(battle(), own(), role));
  });
  if (star == battle().roles().end()) return {};
  // It holds for every fight, so whoever plays on at once still reads it to the end.
  if (hasCardToPlay(battle(), own())) return isRead("Battle_CardsFirst") ? "" : say("Battle_CardsFirst");
  // Whoever still strikes may bring light or a card.
  const bool works = std::ranges::any_of(
      battle().roles(), [&](const BattleRoleModel& role) { return role.owner == _table.player && role.works > 0; });
  if (!own().combo.running || (works && !moment.stands)) return {};
  const char* why = own().combo.minimalLevel > 1 ? "Battle_NextShowpiece" : "Battle_TapShowpiece";
  return text(why, Value::map({{"name", text(star->name)}}));
}

/// A face shines in the rival's scene, and the player has never tapped one there.
bool Prompter::mayInterrupt() const {
  const BattlePlayerModel* acting = battle().comboPlayer();
  if (!acting || acting == &own() || isKnown(kHasInterrupted)) return false;
  return std::ranges::any_of(battle().roles(), [&](const BattleRoleModel& role) {
    return role.owner == _table.player && whyNotUnique(battle(), own(), role) == WhyNot::Nothing;
  });
}

}  // namespace qel
