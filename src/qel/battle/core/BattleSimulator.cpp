/*
 * Plays one battle from its setup and seeds to a result, frame by frame, and keeps the inputs that
 * shaped it. The constructor builds the battle, its logic and the players' strategies; after that
 * step() plays a single frame, while runTo() and run() play many and pass over quiet ones. Inputs
 * from outside enter through input(), those of the strategies go straight to apply(), and both
 * land in the history with the current frame number. replayBattle() feeds such a history into a
 * new battle at the same frames.
 */
#include "qel/battle/core/BattleSimulator.h"

#include <limits>

#include "qel/battle/ai/AutoStrategy.h"
#include "qel/battle/core/BattleContext.h"
#include "qel/battle/core/BattlePlayer.h"
#include "qel/battle/core/Unit.h"

namespace qel {

namespace {

// Inputs that two computer players usually make in one battle.
constexpr std::size_t kUsualInputs = 64;

/// Gives both players ids that differ, because timelines and fighters are told apart by them.
BattleSetup withTwoPlayers(BattleSetup setup) {
  // A's id is settled first, because B's may be made from it: two empty ids become "player1" and
  // "player1_2".
  if (setup.playerA.id.empty()) setup.playerA.id = "player1";
  if (setup.playerB.id.empty() || setup.playerB.id == setup.playerA.id) setup.playerB.id = setup.playerA.id + "_2";
  return setup;
}

}  // namespace

BattleSimulator::BattleSimulator(BattleSetup setup, BattleSeeds seeds, const Wrap& wrap)
    : _setup(withTwoPlayers(std::move(setup))),
      _battle(std::make_unique<BattleContext>(_setup, seeds.logic, _recorder)) {
  // The strategies refer to the bare logic, which keeps its address when the pointer moves into a
  // wrapper. Their inputs still pass through the wrapper, since apply() uses `_logic`.
  std::unique_ptr<DualPlayerLogic> core = makeBattleLogic(*_battle);
  for (BattlePlayer* player : _battle->players()) {
    const AISetup& ai = player->setup().ai;
    // Each strategy has random numbers of its own, so that one which is switched on or off never changes the other.
    auto strategy = makeAutoStrategy(*core, *player, seeds.ai + player->side(),
                                     [this](const BattleInput& input) { return apply(input); });
    // `computer` is fixed here. Auto play later changes only `strategy->enabled`, so a person who
    // uses it can still give inputs.
    _players.push_back({player->id(), ai.kind != AIKind::None && ai.enabled, std::move(strategy)});
  }
  // People act before the computer, as they do when their inputs are replayed.
  const auto order = [&](const Player& player) {
    // Pairs compare the flag first, and false is less than true: a person with priority 5 acts
    // before a computer with 0.
    return std::pair(player.computer, (player.id == _setup.playerA.id ? _setup.playerA : _setup.playerB).ai.priority);
  };
  std::ranges::stable_sort(_players, [&](const Player& a, const Player& b) { return order(a) < order(b); });
  _history.reserve(kUsualInputs);
  // Has to happen before the next line, which moves `core` away.
  core->guided = wrap != nullptr;
  _logic = wrap ? wrap(std::move(core)) : std::move(core);
  _logic->start();
}

BattleSimulator::~BattleSimulator() = default;

void BattleSimulator::letComputersAct() {
  for (Player& player : _players)
    if (player.strategy && player.strategy->enabled) player.strategy->step();
}

// The earliest time at which an enabled strategy wants to act, or infinity if none is enabled, so
// that runTo() doesn't wake for them.
double BattleSimulator::computersRestUntil() const {
  double until = std::numeric_limits<double>::infinity();
  for (const Player& player : _players)
    if (player.strategy && player.strategy->enabled) until = std::min(until, player.strategy->restsUntil());
  return until;
}

bool BattleSimulator::isComputerAboutToPlay() const {
  return std::ranges::any_of(_players, [](const Player& player) {
    return player.computer && player.strategy->enabled && player.strategy->isAboutToOpen();
  });
}

// True when a computer could play now but rests beyond the end of its chance. If the bar of its
// combo ends at 5000 and it rests until 6000, nothing more will come from it.
bool BattleSimulator::hasComputerNothingToPlay() const {
  const DualPlayerLogic& logic = _logic->core();
  const ComboScheduler* combo = logic.combo();
  if (!_battle->skills().isIdle() || (!combo && logic.phase() != DualPlayerLogic::Phase::Open)) return false;
  return std::ranges::any_of(_battle->players(), [&](const BattlePlayer* player) {
    const auto known = std::ranges::find(_players, player->id(), &Player::id);
    if (!known->computer || (combo && &combo->player() != player)) return false;
    const double until = combo ? combo->barEnd() : logic.opensAt(_battle->rival(*player));
    return until > _battle->time() && known->strategy->restsUntil() > until;
  });
}

// The strategies act before the frame counter rises, so their inputs are recorded under the frame
// that is about to be played.
void BattleSimulator::step() {
  if (_logic->result()) return;
  letComputersAct();
  _logic->step();
  _recorder.gotoFrame(++_frame);
}

const BattleResult& BattleSimulator::run() {
  runTo(std::numeric_limits<int>::max());
  return *_logic->result();
}

// Stops with `frame` itself still unplayed, so that an input given next belongs to it.
void BattleSimulator::runTo(int frame) {
  while (!_logic->result() && _frame < frame) {
    double rest = computersRestUntil();
    if (rest <= _battle->time()) {
      letComputersAct();
      // Asked again, because acting changes how long the strategies rest.
      rest = computersRestUntil();
    }
    // Most frames change nothing and pass at once.
    const int quiet = _logic->core().passQuietFrames(rest, frame - _frame);
    if (!quiet) _logic->step();
    // With 12 quiet frames the counter goes from 10 to 22; with none, one real step takes it to
    // 11.
    _frame += std::max(1, quiet);
    _recorder.gotoFrame(_frame);
  }
}

BattleSimulator::Player* BattleSimulator::find(std::string_view id) {
  for (Player& player : _players)
    if (player.id == id) return &player;
  return nullptr;
}

Outcome BattleSimulator::input(const BattleInput& input) {
  Player* player = find(input.player);
  if (!player) return refused("UnknownPlayer");
  if (player->computer && input.op != BattleOp::kLeave) return refused("ComputerPlayer");
  if (input.op == BattleOp::kAuto && player->strategy) {
    // Only a switch from off to on calls takeOver(); repeating the input doesn't.
    if (input.on && !player->strategy->enabled) player->strategy->takeOver();
    player->strategy->enabled = input.on;
  }
  return apply(input);
}

Outcome BattleSimulator::apply(const BattleInput& input) {
  const Outcome outcome = _logic->input(input);
  // A refused input has changed nothing and isn't kept, except for kForceRefresh, which costs a chance in any case.
  if (outcome || input.op == BattleOp::kForceRefresh) _history.push_back({_frame, input});
  return outcome;
}

std::vector<std::string> BattleSimulator::winners() const {
  if (!result()) return {};
  return {result()->result == kBattleSideA ? _setup.playerA.id : _setup.playerB.id};
}

BattleSummary BattleSimulator::summary(bool withUnusedFighters) const {
  BattleSummary summary;
  const auto add = [&](BattleSummary::Fighter fighter) {
    BattleSummary::Player& player = summary.players[fighter.owner];
    ++player.unitsTotal;
    player.unitsDeath += fighter.dead;
    player.hpTotal += fighter.hp;
    player.hpMaxTotal += fighter.hpMax;
    summary.units[fighter.id] = std::move(fighter);
  };
  for (const auto& unit : _battle->allUnits()) {
    // `hp` 0 in the data means full health, so the starting health falls back to `hpMax`.
    const UnitData& data = unit->data();
    add({unit->id(), data.proto, unit->owner().id(), unit->health.hp, data.hp > 0 ? data.hp : data.hpMax,
         unit->health.maximum(), unit->rage.points(), unit->tags.all(), unit->dying && unit->health.hp <= 0});
  }
  if (!withUnusedFighters) return summary;
  for (const PlayerSetup* player : {&_setup.playerA, &_setup.playerB}) {
    const auto addUnused = [&](const UnitData& data) {
      // Fighters that entered are listed with their real state already and mustn't count twice in
      // the totals.
      if (summary.units.count(data.id)) return;
      const double hp = data.hp > 0 ? data.hp : data.hpMax;
      add({data.id, data.proto, player->id, hp, hp, data.hpMax, data.rp, data.tags, false, true});
    };
    for (const WaveData& wave : player->waves)
      for (const WaveMember& member : wave.formation) addUnused(member.fighter);
    for (const UnitData& data : player->substitutes) addUnused(data);
  }
  return summary;
}

std::unique_ptr<BattleSimulator> replayBattle(BattleSetup setup, BattleSeeds seeds,
                                              const std::vector<RecordedInput>& inputs,
                                              const BattleSimulator::Wrap& wrap) {
  for (PlayerSetup* player : {&setup.playerA, &setup.playerB})
    // What auto play did for this player is among the inputs already.
    if (!player->ai.enabled) player->ai.kind = AIKind::None;
  auto battle = std::make_unique<BattleSimulator>(std::move(setup), seeds, wrap);
  for (const RecordedInput& input : inputs) {
    // Inputs have to be sorted by frame. For several in one frame this returns at once, and they
    // keep their order.
    battle->runTo(input.frame);
    if (battle->result()) break;
    // Recorded inputs of a computer player are refused here, except for leaving, because its
    // strategy makes them anew from the same seed.
    battle->input(input.input);
  }
  battle->run();
  return battle;
}

}  // namespace qel
