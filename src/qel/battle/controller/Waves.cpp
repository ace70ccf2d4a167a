/*
 * Brings waves of fighters onto the field, as a chain of timed callbacks. The opening waves and
 * later reinforcements both go through bring(), which announces the waves, places the fighters,
 * waits for their animation, shows what follows and then calls back. Energy is paused from the
 * start of the chain until it is over. The callbacks hold a pointer to this object, so it must
 * still exist when they run.
 */
#include "qel/battle/controller/Waves.h"

#include "common/Log.h"
#include "qel/battle/core/BattleContext.h"
#include "qel/battle/core/BattlePlayer.h"
#include "qel/battle/core/Unit.h"

namespace qel {

// With a duration of zero or less the callback runs before this returns, so a wave without an
// announcement enters at once.
void Waves::after(double duration, std::function<void()> callback) {
  if (duration > 0) {
    _battle.timers.after(duration, std::move(callback));
  } else {
    callback();
  }
}

void Waves::pauseEnergy(bool paused) {
  for (BattlePlayer* player : _battle.players()) player->pauseEnergy(paused);
}

void Waves::prepare(std::function<void()> ready) {
  pauseEnergy(true);
  after(rules::kFirstWaveDelay, [this, ready = std::move(ready)] {
    std::vector<BattlePlayer*> players;
    for (BattlePlayer* player : _battle.players()) {
      if (!player->comingWave()) Log("battle").warn("Player {} has no fighters", player->id());
      // Only players with a coming wave may be passed on, because showComing() and enter()
      // dereference it.
      if (player->comingWave()) players.push_back(player);
    }
    _battle.events.waveComing(players);
    bring(players, false, [this, ready] {
      _battle.events.waveReady();
      _battle.recorder.record(kBRMainLine, record::Ready{});
      // Energy stays paused during the prompt as well, and grows only when the fight is about to
      // begin.
      after(rules::kReadyPrompt, [this, ready] {
        pauseEnergy(false);
        ready();
      });
    });
  });
}

std::vector<BattlePlayer*> Waves::due() const {
  std::vector<BattlePlayer*> players;
  for (BattlePlayer* player : _battle.players()) {
    const WaveData* wave = player->comingWave();
    if (!wave) continue;
    // A wave with time 0 comes only once the team is wiped out. One with time 30000 also comes
    // from that fight time on, but waits while its formation has no room.
    const bool timeUp =
        wave->time > 0 && _battle.fightTime() >= wave->time && _battle.formation().hasRoomFor(*player, wave->formation);
    if (player->isWipedOut() || timeUp) players.push_back(player);
  }
  return players;
}

void Waves::reinforce(const std::vector<BattlePlayer*>& players, std::function<void()> done) {
  _battle.events.waveComing(players);
  pauseEnergy(true);
  bring(players, true, [this, done = std::move(done)] {
    pauseEnergy(false);
    _battle.events.waveReady();
    _battle.recorder.record(kBRMainLine, record::ReinforceDone{});
    done();
  });
}

void Waves::bring(const std::vector<BattlePlayer*>& players, bool reinforcing, std::function<void()> then) {
  // Remembered now because enter() moves each player on to the next wave, while showEntered()
  // still needs the one that has just entered.
  std::vector<const WaveData*> waves;
  for (const BattlePlayer* player : players) waves.push_back(player->comingWave());
  after(showComing(players), [=, this, then = std::move(then)] {
    _battle.events.waveEntering();
    enter(players, reinforcing);
    after(reinforcing ? rules::kSpawnAnimation : rules::kFightersEnter, [=, this] {
      _battle.events.waveEntered();
      after(showEntered(players, waves), then);
    });
  });
}

// Returns the longest wait that any of the waves asks for, up to kLongestShow: 500 and 1200 give
// 1200 if the limit allows it. Values in preShow take precedence over the wave's own hpTiers and
// threatening.
double Waves::showComing(const std::vector<BattlePlayer*>& players) {
  double longest = 0;
  for (BattlePlayer* player : players) {
    const WaveData& wave = *player->comingWave();
    record::WaveComing coming{wave.preShow, wave.preShow["danger"].number(), wave.preShow["hpTiers"]};
    longest = std::max(longest, wave.preShow["duration"].number());
    if (!coming.hpTiers.present()) coming.hpTiers = wave.hpTiers;
    if (!wave.preShow.has("danger") && wave.threatening != 0) {
      coming.danger = wave.threatening;
      longest = std::max(longest, rules::kDangerWarning);
    }
    _battle.record(*player, std::move(coming));
  }
  return std::min(longest, rules::kLongestShow);
}

double Waves::showEntered(const std::vector<BattlePlayer*>& players, const std::vector<const WaveData*>& waves) {
  double longest = 0;
  for (std::size_t i = 0; i < players.size(); ++i) {
    longest = std::max(longest, waves[i]->postShow["duration"].number());
    _battle.record(*players[i], record::WaveEntered{waves[i]->postShow});
  }
  return std::min(longest, rules::kLongestShow);
}

void Waves::enter(const std::vector<BattlePlayer*>& players, bool reinforcing) {
  std::vector<std::vector<Unit*>> entered;
  for (BattlePlayer* player : players) {
    const WaveData& wave = *player->comingWave();
    auto places = _battle.formation().allocateFormation(*player, wave.formation);
    if (!places) {
      Log("battle").warn("The wave of {} doesn't fit ({}); its fighters stand where there is room", player->id(),
                         places.outcome.reason);
      places.cells.clear();
      // Goes through the cells in order and gives each free one to the next fighter. If cell 1 is
      // taken, fighters 0 and 1 get cells 2 and 3. Fighters left over when the cells or the
      // player's limit run out don't enter.
      for (int cell = 1; cell <= _battle.field.capacity(); ++cell) {
        const std::size_t next = places.cells.size();
        if (next == wave.formation.size() || !player->canAddMoreFighters(static_cast<int>(next) + 1)) break;
        if (!_battle.field.at(player->side(), cell)) places.cells.push_back({cell, &wave.formation[next].fighter});
      }
    }
    // Has to be decided before the new fighters stand, as it depends on whether the old team is
    // gone.
    const char* animation = reinforcing && !player->isWipedOut() ? "reinforce" : "init";
    // The wave is still read below, so moving on must leave its data in place.
    player->gotoNextWave();
    entered.push_back(_battle.formation().placeFighters(*player, places.cells,
                                                        record::SpawnAnimation{animation, rules::kSpawnAnimation}));
    if (entered.back().empty() || !reinforcing) continue;
    setEnergy(*player, wave.energy);
    setEnergy(_battle.rival(*player), wave.rivalEnergy);
  }
  // A separate loop, so that the fighters of all these players stand before the first entry is
  // triggered.
  for (std::size_t i = 0; i < players.size(); ++i) _battle.formation().triggerEntry(*players[i], entered[i]);
}

// A plain number sets the energy. With "lower_limit" 50, energy 30 rises to 50 and 70 stays;
// "upper_limit" 50 lowers 70 and leaves 30. An unknown name changes nothing, but the status is
// still recorded.
void Waves::setEnergy(BattlePlayer& player, const Value& setting) {
  if (!setting.present()) return;
  const std::string how = setting.isNumber() ? "fixed" : setting["name"].text();
  const double value = setting.isNumber() ? setting.number() : setting["value"].number();
  if (how == "fixed" || (how == "lower_limit" && player.energy() < value) ||
      (how == "upper_limit" && player.energy() > value))
    player.setEnergy(value);
  player.recordEnergyStatus();
}

}  // namespace qel
