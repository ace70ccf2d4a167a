#include "server/features/ladder/LiveFight.h"

#include <algorithm>
#include <cmath>
#include <set>

#include "qel/battle/core/BattleContext.h"
#include "qel/battle/core/BattlePlayer.h"

namespace qel {

namespace {

// How far ahead of the battle on the server a tap can be set at most, in frames.
constexpr int kMostAhead = 15;
// The most taps of a player in a second. Further ones are ignored.
constexpr int kMostTaps = 20;
// Frames in which a tap that came a moment too soon still counts.
constexpr int kPatience = 8;
// How many of the last taps are measured for the lead.
constexpr std::size_t kMeasured = 20;
// Frames until the computer begins a combo, at least and at most.
constexpr int kPauseFrom = 9, kPauseTo = 33;

bool isTooSoon(std::string_view reason) {
  return reason == "TooEarly" || reason == "ActorIsBusy" || reason == "CoolingDown";
}

}  // namespace

LiveFight::LiveFight(BattleSetup setup, BattleSeeds seeds, const std::vector<std::string>& neighbours, Rules rules)
    : _battle(std::move(setup), seeds), _rules(rules), _random(seeds.ai), _lead(rules.leadFrom) {
  const std::array<BattlePlayer*, 2> players = _battle.battle().players();
  for (std::size_t i = 0; i < 2; ++i) {
    Side& side = _sides[i];
    side.rid = players[i]->id();
    side.person = std::ranges::find(neighbours, side.rid) == neighbours.end();
    // The computer's input is treated like a player's taps, so clients learn of it in the same way.
    side.strategy = makeAutoStrategy(_battle.battle().logic(), *players[i], seeds.ai + players[i]->side(),
                                     [this](const BattleInput& input) { return _battle.input(input); });
    if (side.strategy) side.strategy->enabled = true;
  }
  _checks.push_back(checksumOf(_battle));
}

LiveFight::Side* LiveFight::find(std::string_view rid) {
  for (Side& side : _sides)
    if (side.rid == rid && side.person) return &side;
  return nullptr;
}

void LiveFight::step() {
  for (Side& side : _sides) {
    if (side.person && _battle.frame() - side.lastHeard > _rules.framesUntilLost) leave(side.rid, "disconnect");
    if (_battle.frame() % rules::kFramesPerSecond == 0) side.taps = 0;
  }
  if (isOver()) return;
  updateLead();
  playTaps();
  for (Side& side : _sides)
    if (!side.person || side.isAutoOn || isAway(side)) playStrategy(side);
  _battle.step();
  _checks.push_back(checksumOf(_battle));
}

void LiveFight::playStrategy(Side& side) {
  if (!side.strategy) return;
  const DualPlayerLogic& logic = _battle.battle().logic();
  const BattlePlayer& player = *_battle.battle().players()[&side == &_sides[0] ? 0 : 1];
  const bool opens = !logic.combo() && logic.canOpen(player);
  if (!opens) side.comboAt = -1;
  if (opens && side.comboAt < 0) side.comboAt = _battle.frame() + _random.random(kPauseFrom, kPauseTo);
  if (!opens || _battle.frame() >= side.comboAt) side.strategy->step();
}

/// Plays the taps that are due. Which side comes first changes with every frame.
void LiveFight::playTaps() {
  std::ranges::stable_sort(_taps, [&](const Tap& a, const Tap& b) {
    return (a.side ^ (_battle.frame() % 2)) < (b.side ^ (_battle.frame() % 2));
  });
  std::vector<Tap> later;
  for (Tap& tap : _taps) {
    if (tap.at > _battle.frame()) {
      later.push_back(std::move(tap));
      continue;
    }
    const Outcome outcome = _battle.input(tap.input);
    if (outcome) continue;
    if (isTooSoon(outcome.reason) && _battle.frame() < tap.at + kPatience)
      later.push_back(std::move(tap));
    else
      _refusals.push_back({_sides[static_cast<std::size_t>(tap.side)].rid, tap.id, outcome.reason});
  }
  _taps = std::move(later);
}

/// Sets the lead to the delay of the last taps, without the slowest ones, and one frame more. It doesn't change during
/// a combo, whose bar on the screens runs ahead by the lead.
void LiveFight::updateLead() {
  if (_battle.battle().logic().combo()) return;
  int needed = 0;
  for (const Side& side : _sides) {
    if (side.delays.empty() || isAway(side)) continue;
    std::vector<int> needs(side.delays.begin(), side.delays.end());
    std::ranges::sort(needs);
    needed = std::max(needed, needs[(needs.size() - 1) * 95 / 100] + 1);
  }
  _lead = std::clamp(needed, _rules.leadFrom, _rules.leadTo);
}

void LiveFight::noteDelay(Side& side, int need) {
  side.lastHeard = _battle.frame();
  side.delays.push_back(std::clamp(need, 0, 2 * _rules.leadTo));
  if (side.delays.size() > kMeasured) side.delays.pop_front();
}

void LiveFight::tap(std::string_view rid, int at, int id, BattleInput input) {
  static const std::set<std::string_view> kCards{BattleOp::kExertSkill, BattleOp::kExertUniqueSkill,
                                                 BattleOp::kSwitchTarget};
  static const std::set<std::string_view> kHeroes{BattleOp::kSpawnUnit, BattleOp::kForceRefresh};
  Side* side = find(rid);
  if (!side || isOver() || ++side->taps > kMostTaps) return;
  noteDelay(*side, _lead + _battle.frame() - at);
  if (_rules.ownTeams && input.op == BattleOp::kAuto) {
    if (input.on && !side->isAutoOn && side->strategy) side->strategy->takeOver();
    side->isAutoOn = input.on;
  }
  if (!kCards.contains(input.op) && !(_rules.ownTeams && kHeroes.contains(input.op))) return;
  input.player = side->rid;
  input.detail = Value();
  const int now = _battle.frame();
  _taps.push_back({std::clamp(at, now, now + kMostAhead), id, side == &_sides[0] ? 0 : 1, std::move(input)});
}

bool LiveFight::noteSignOfLife(std::string_view rid, int frame, double check) {
  Side* side = find(rid);
  if (!side) return true;
  // A client that is still catching up says nothing about its connection.
  const int behind = _battle.frame() - frame;
  noteDelay(*side, behind > _rules.leadTo ? _lead - 1 : behind);
  return frame >= 0 && frame < static_cast<int>(_checks.size()) && _checks[static_cast<std::size_t>(frame)] == check;
}

void LiveFight::switchAutoOff(std::string_view rid) {
  if (Side* side = find(rid)) side->isAutoOn = false;
}

void LiveFight::leave(std::string_view rid, const char* how) {
  Side* side = find(rid);
  if (!side || isOver()) return;
  BattleInput input{side->rid, BattleOp::kLeave};
  input.detail = how;
  _battle.input(input);
}

LiveFrames LiveFight::frames(int from, std::size_t input) const {
  LiveFrames frames{.from = from, .to = _battle.frame(), .lead = _lead, .over = isOver()};
  const auto& history = _battle.inputHistory();
  frames.inputs.assign(history.begin() + static_cast<std::ptrdiff_t>(input), history.end());
  for (const Side& side : _sides)
    if (isAway(side)) frames.disconnected.push_back(side.rid);
  return frames;
}

LiveFrames LiveFight::news() {
  LiveFrames news = frames(_toldFrame, _toldInputs);
  news.refusals = std::exchange(_refusals, {});
  _toldFrame = _battle.frame();
  _toldInputs = _battle.inputHistory().size();
  return news;
}

LiveFrames LiveFight::since(int frame) const {
  frame = std::clamp(frame, 0, _battle.frame());
  const auto& history = _battle.inputHistory();
  const auto first = std::ranges::find_if(history, [&](const RecordedInput& one) { return one.frame >= frame; });
  return frames(frame, static_cast<std::size_t>(first - history.begin()));
}

}  // namespace qel
