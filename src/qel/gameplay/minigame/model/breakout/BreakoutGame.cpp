/*
 * Runs a play on the three roads in fixed ticks: Tarvik and the enemies move, energy grows, and
 * waves are drawn into `_coming`, from where enemies enter `_foes` when their time has come. Taps
 * and cards change the same state, and beaten or bumped enemies are copied into `_events`. `_act`
 * leads the play: once it is past the last act, the run to the boss is left, and finish() compares
 * the rage with what he needs. isPossible() checks a report against the same settings without
 * replaying the play.
 */
#include "qel/gameplay/minigame/model/breakout/BreakoutGame.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "config/ConfigReader.h"

namespace qel {
namespace {

// Milliseconds without new enemies, at the end of every act and at the beginning of the first.
constexpr double kEmptyEnd = 2500, kEmptyStart = 1000;
// An enemy that is this near, in pixels, bumps into Tarvik.
constexpr double kBumpDistance = 38;

}  // namespace

BreakoutGame::BreakoutGame(ConfigReader& config, std::string_view pointId, int seed)
    : _config(config),
      _point(config, pointId),
      _random(seed),
      _strokes(_point.cards.size(), 0),
      _nextWave(kEmptyStart),
      _energy(_point.energyAtStart) {}

void BreakoutGame::changeRoad(int road) {
  if (isOver() || isBossTime()) return;
  if (!_role.isInPicture())
    _nextRoad = road;
  else
    _role.changeRoad(road);
}

bool BreakoutGame::canUse(std::size_t card) const {
  return !isOver() && !isBossTime() && _role.isInPicture() && _strokes[card] <= 0 && _energy >= _point.cards[card].cost;
}

bool BreakoutGame::reaches(std::size_t card, const Foe& foe) const {
  const double ahead = foe.x - _role.x();
  // Card 0 hits only the road that Tarvik is on, the others hit all three.
  const bool allRoads = card > 0;
  return ahead >= -kBehind && ahead <= kBefore && (allRoads || foe.road == _role.getRoad());
}

int BreakoutGame::useCard(std::size_t card) {
  if (!canUse(card)) return -1;
  if (std::ranges::none_of(_foes, [&](const Foe& foe) { return reaches(card, foe); })) return -1;
  const BreakoutPoint::Card& used = _point.cards[card];
  _energy -= used.cost;
  _strokes[card] = kStroke;
  _data.countSkill();
  _role.doAttackAction(kStroke);
  int beaten = 0;
  for (Foe& foe : _foes) {
    if (!reaches(card, foe)) continue;
    foe.health -= used.dmg;
    if (foe.health > 0) continue;
    ++beaten;
    _data.cacheKillEnemyData(foe.id);
    _data.addRage(_point.rageOfKill);
    _events.push_back({Event::kBeaten, foe});
  }
  std::erase_if(_foes, [](const Foe& foe) { return foe.health <= 0; });
  // Three enemies beaten at once give back 2 energy, cut off at `mostEnergy`.
  if (beaten > 1) _energy = std::min<double>(_energy + beaten - 1, _point.mostEnergy);
  return beaten;
}

void BreakoutGame::tick() {
  _seconds += kTick;
  _role.step(kTick);
  // Tarvik already runs back into the picture on the road that was tapped meanwhile.
  const bool away = !_role.isInPicture() && _role.bump() != NewBreakoutRoleObject::Bump::kReturns;
  if (_nextRoad > 0 && !away) _role.changeRoad(std::exchange(_nextRoad, 0));
  for (double& stroke : _strokes) stroke = std::max(0.0, stroke - kTick);
  // While Tarvik is out of the picture, the enemies stand still.
  if (_role.isInPicture()) {
    for (Foe& foe : _foes) foe.x -= foe.speed * kTick;
    std::erase_if(_foes, [](const Foe& foe) { return foe.x < -kFieldWidth / 10; });
  }
  // On the run to the boss `_act` is past the last act, so this return also keeps sendEnemies()
  // from reading an act that isn't there. Such a tick gives no energy and checks no bump.
  if (isBossTime()) {
    if (_role.isAtBoss()) finish();
    return;
  }
  if (_role.isInPicture()) {
    _energy = std::min<double>(_energy + kTick / _point.secondsForEnergy, _point.mostEnergy);
    sendEnemies();
  }
  if (_role.canHurt()) checkBump();
}

void BreakoutGame::sendEnemies() {
  const BreakoutPoint::Act& act = _point.acts[static_cast<std::size_t>(_act)];
  _inAct += kTick * 1000;
  if (_inAct >= act.length) {
    // The next act's first wave starts in the next tick, as `_nextWave` is 0 again. Only the first
    // act waits for kEmptyStart. Enemies that haven't entered are dropped, while those on the
    // field run on.
    _inAct = _nextWave = 0;
    _coming.clear();
    if (++_act < static_cast<int>(_point.acts.size()))
      _role.changeSpeed(_point.speeds[std::min(static_cast<std::size_t>(_act), _point.speeds.size() - 1)].speed);
    else
      _role.moveToBoss(kBossX);
    return;
  }
  if (_inAct >= _nextWave) startWave();
  for (const Coming& next : _coming) {
    if (next.at > _inAct) continue;
    const auto enemy = _config.requireRow<"MiniBreakEnemy">(next.id);
    const Value& speeds = enemy["Speed"];
    const int drawn = _random.random(static_cast<int>(speeds.size())) - 1;
    _foes.push_back({.number = ++_lastNumber,
                     .id = next.id,
                     .road = next.road,
                     .x = kFieldWidth,
                     .speed = breakoutSpeed(speeds.at(static_cast<std::size_t>(drawn)).asInt()),
                     .health = enemy["Health"].asInt()});
  }
  std::erase_if(_coming, [this](const Coming& next) { return next.at <= _inAct; });
}

void BreakoutGame::startWave() {
  const BreakoutPoint::Act& act = _point.acts[static_cast<std::size_t>(_act)];
  const int drawn = _random.random(static_cast<int>(act.waves.size())) - 1;
  // One turn for the whole wave keeps enemies of the same road together: with 2 drawn, roads 0, 1
  // and 2 become 3, 1 and 2.
  const int turned = _random.random(3);
  const BreakoutPoint::Wave& wave = act.waves[static_cast<std::size_t>(drawn)];
  // Enemies that would come in the last kEmptyEnd of the act are left out: in an act of 20000, one
  // due at 17500 still comes, one due at 17600 doesn't.
  for (const BreakoutPoint::Foe& foe : wave.foes)
    if (_nextWave + foe.at <= act.length - kEmptyEnd)
      _coming.push_back({.at = _nextWave + foe.at, .road = (foe.road + turned) % 3 + 1, .id = foe.id});
  _nextWave += wave.next;
}

// One bump a tick is enough, since doHurtAction() puts Tarvik in a state in which canHurt() is
// false.
void BreakoutGame::checkBump() {
  const auto met = std::ranges::find_if(_foes, [this](const Foe& foe) {
    return foe.road == _role.getRoad() && std::abs(foe.x - _role.x()) <= kBumpDistance;
  });
  if (met == _foes.end()) return;
  _events.push_back({Event::kBumped, *met});
  _data.countHurt();
  _data.addRage(_point.rageOfHurt);
  _role.doHurtAction(_config.requireRow<"MiniBreakEnemy">(met->id)["Damage"].asInt());
  _foes.erase(met);
  if (_role.getHp() == 0) end();
}

void BreakoutGame::finish() {
  _bossBeaten = _data.getCurUniquRage() >= _point.neededRage;
  // The boss counts as a kill, so his "Score" goes into the score, and isPossible() expects him
  // among the kills.
  if (_bossBeaten) _data.cacheKillEnemyData(_point.boss);
  end();
}

Value BreakoutGame::report() const {
  Value kills = Value::map();
  for (const auto& [enemy, count] : _data.getKillEnemyList()) kills.set(enemy, count);
  return Value::map({{"kills", kills},
                     {"hurts", _data.getRoleHurtCount()},
                     {"time", std::lround(_seconds * 1000)},
                     {"caught", _bossBeaten},
                     {"isWin", hasReachedBoss()}});
}

bool BreakoutGame::isPossible(ConfigReader& config, std::string_view pointId, const Value& report, double seconds) {
  const BreakoutPoint point(config, pointId);
  std::int64_t bosses = 0, others = 0;
  const Value& kills = report["kills"];
  for (const auto& [enemy, count] : kills.members()) {
    if (count.asInt() < 0 || !config.row<"MiniBreakEnemy">(enemy).present()) return false;
    (enemy == point.boss ? bosses : others) += count.asInt();
  }
  const bool caught = report["caught"].boolean();
  const Value* through = report.find("isWin");
  if (!through || (caught && !through->boolean())) return false;
  double way = 0;
  for (const BreakoutPoint::Act& act : point.acts) way += act.length;
  // Acts stand still while Tarvik is knocked out, so a play takes at least their sum. With acts of
  // 20000 and 30000, both the reported time and `seconds` in milliseconds must reach 50000.
  if (through->boolean() && (report["time"].number() < way || seconds * 1000 < way)) return false;
  // Exactly one boss if he was caught, none if not. With 5 rage a kill and 100 needed, 20 other
  // enemies are the least.
  return bosses == (caught ? 1 : 0) && (!caught || others * point.rageOfKill >= point.neededRage);
}

}  // namespace qel
