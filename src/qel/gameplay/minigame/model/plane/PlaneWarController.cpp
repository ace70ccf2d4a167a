/*
 * Plays the fight in fixed ticks: due enemies come in, everything moves, guns fire, bullets move,
 * and then hits are settled. Bullets, bombs and touches all lower an enemy's hit points, and each
 * defeat passes once through countBeaten, which gives the score, better guns, explosions and the
 * win. Beaten enemies stay in `_enemies` until the end of the tick, so the loops over that list
 * stay valid. What the screen has to show is gathered in `_moments` until it is taken.
 */
#include "qel/gameplay/minigame/model/plane/PlaneWarController.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "common/Number.h"
#include "qel/gameplay/minigame/model/GameField.h"

namespace qel {
namespace {

// The flyer moves this many times as far as the finger.
constexpr double kDragFactor = 1.3;
// How fast the flyer can move, in pixels a second.
constexpr double kFlyerSpeed = 900;
// Pixels. The flyer stays within these limits, and in the left half of the field.
constexpr double kLowest = 110, kHighest = 570, kLeft = 70;
// The part of the flyer that enemies and their bullets can hit, in pixels.
constexpr double kBodyWidth = 44, kBodyHeight = 60;
// How near a thing has to be, in pixels, for the flyer to touch it.
constexpr double kTouchBeside = 70, kTouchAbove = 85;
// The share of an enemy's width and height that hurts the flyer.
constexpr double kHurtingShare = 0.55;
// The boxes of the flyer's bullets and of the enemies' square ones, in pixels.
constexpr double kBulletWidth = 106, kBulletHeight = 14, kEnemyBullet = 20;
// A bomb takes kBombDamage hit points from every enemy that is this near, in pixels.
constexpr double kBombReach = 240;
constexpr int kBombDamage = 3;

using Moment = PlaneWarController::Moment;

/// Whether two boxes overlap. `one` and `other` are their middles.
bool overlap(PlanePlace one, double width, double height, PlanePlace other, double otherWidth, double otherHeight) {
  // Both sides are doubled to avoid halving the sizes, and boxes that just meet count as
  // overlapping. An enemy's bullet, 20 wide, hits the body, 44 wide, up to 32 pixels to each side.
  return std::abs(one.x - other.x) * 2 <= width + otherWidth && std::abs(one.y - other.y) * 2 <= height + otherHeight;
}

}  // namespace

// `_guns` points into `_settings.guns`, so `_settings` has to be declared before it and must not
// change or move afterwards. There has to be at least one level of guns.
PlaneWarController::PlaneWarController(MiniPlanePoint settings, int seed)
    : _settings(std::move(settings)),
      _random(static_cast<std::uint64_t>(seed)),
      _guns(_settings.guns.front()),
      _sent(_settings.waves.size()),
      _lives(_settings.lives) {}

// Only the goal moves here; fly() brings the flyer there at her own speed. A drag of 10 pixels
// shifts the goal by 13, and what goes beyond a limit is lost, so dragging back takes effect at
// once.
void PlaneWarController::drag(double x, double y) {
  _wanted.x = std::clamp(_wanted.x + x * kDragFactor, kLeft, kFieldWidth / 2);
  _wanted.y = std::clamp(_wanted.y + y * kDragFactor, kLowest, kHighest);
}

double PlaneWarController::untilDawn() const {
  // The 0 before the boss comes doesn't mean dawn, so tick() checks `_bossCame` as well.
  return _bossCame < 0 ? 0 : std::max(_settings.bossTime - (_time - _bossCame), 0.0);
}

void PlaneWarController::tick() {
  _time += kTick;
  _safe = std::max(_safe - kTick, 0.0);
  sendWaves();
  fly();
  fire();
  moveBullets();
  checkHits();
  // Enemies are removed only here, after all hits are settled.
  std::erase_if(_enemies, [](const auto& enemy) { return enemy->isDied() || enemy->hasLeft(); });
  if (_won || _lives <= 0 || (_bossCame >= 0 && untilDawn() <= 0)) end();
}

void PlaneWarController::sendWaves() {
  for (std::size_t i = 0; i < _settings.waves.size(); ++i) {
    const MiniPlanePoint::Wave& wave = _settings.waves[i];
    // `sent` refers to the stored count, so each enemy comes once. With `at` 5, `gap` 2 and
    // `count` 3 they come at 5, 7 and 9 seconds; with `gap` 0 all come in the same tick.
    for (int& sent = _sent[i]; sent < wave.count && _time >= wave.at + wave.gap * sent; ++sent) {
      // The enemy keeps a reference to this entry, so the map has to stay unchanged while enemies
      // live.
      const MiniPlaneEnemy& config = _settings.enemies.at(wave.enemy);
      _enemies.push_back(std::make_unique<BasicsPlaneEnemy>(++_lastNumber, config, _random));
      if (!_enemies.back()->isGameOverEnemy()) continue;
      _bossCame = _time;
      addMoment(Moment::What::kBossComes, _enemies.back()->place());
    }
  }
}

void PlaneWarController::fly() {
  const double x = _wanted.x - _player.x, y = _wanted.y - _player.y, way = std::hypot(x, y);
  // Shortens the step to what the flyer's speed allows in a tick. At the goal `way` is 0, and the
  // share of 1 avoids a division by zero.
  const double share = way > kFlyerSpeed * kTick ? kFlyerSpeed * kTick / way : 1;
  _player.x += x * share;
  _player.y += y * share;
  for (const auto& enemy : _enemies) enemy->move(kTick);
}

void PlaneWarController::fire() {
  const auto degrees = [](double angle) { return angle * std::numbers::pi / 180; };
  for (const PlaneGun* gun : _guns.fire(kTick))
    _bullets.push_back({++_lastNumber,
                        {_player.x + gun->from.at(0), _player.y + gun->from.at(1)},
                        {gun->speed * std::cos(degrees(gun->angle)), gun->speed * std::sin(degrees(gun->angle))},
                        true});
  for (const auto& enemy : _enemies) {
    for (int times = enemy->shots(kTick); times > 0; --times) {
      const MiniPlaneEnemy::Shots& shots = enemy->config().shots.front();
      const PlanePlace from = enemy->muzzle();
      // The aim is taken when the shot is fired; the bullet doesn't follow the flyer afterwards.
      const double aim = std::atan2(_player.y - from.y, _player.x - from.x);
      for (int i = 0; i < shots.fan; ++i) {
        // Centres the fan on the aim: 3 shots with `spread` 10 go at -10, 0 and 10 degrees from
        // it, 2 shots at -5 and 5.
        const double angle = aim + degrees(shots.spread * (i - (shots.fan - 1) / 2.0));
        _bullets.push_back(
            {++_lastNumber, from, {shots.speed * std::cos(angle), shots.speed * std::sin(angle)}, false});
      }
    }
  }
}

void PlaneWarController::moveBullets() {
  for (Bullet& bullet : _bullets) {
    bullet.place.x += bullet.speed.x * kTick;
    bullet.place.y += bullet.speed.y * kTick;
  }
  constexpr double kBeyond = 50;
  std::erase_if(_bullets, [](const Bullet& bullet) {
    const auto [x, y] = bullet.place;
    return x < -kBeyond || x > kFieldWidth + kBeyond || y < -kBeyond || y > kFieldHeight + kBeyond;
  });
}

void PlaneWarController::checkHits() {
  // A bullet is erased when it hits, so it hurts one target at most, apart from a bomb it sets
  // off. While the flyer is safe, enemy bullets pass through her and fly on.
  std::erase_if(_bullets, [this](const Bullet& bullet) {
    if (!bullet.ours) {
      if (isSafe() || !overlap(bullet.place, kEnemyBullet, kEnemyBullet, _player, kBodyWidth, kBodyHeight))
        return false;
      hurtPlayer();
      return true;
    }
    for (const auto& enemy : _enemies) {
      const PlaneEnemyKind& kind = enemy->kind();
      // Enemies still beyond the right edge can't be shot, just as they don't fire from there.
      if (enemy->isDied() || !enemy->canBeHit() || enemy->place().x > kFieldWidth) continue;
      if (!overlap(bullet.place, kBulletWidth, kBulletHeight, enemy->place(), kind.width, kind.height)) continue;
      hit(*enemy, 1);
      return true;
    }
    return false;
  });
  // A bomb beats other enemies during this loop, so beaten ones stay in the list until the end of the tick.
  for (const auto& enemy : _enemies) {
    if (enemy->isDied()) continue;
    const PlaneEnemyKind& kind = enemy->kind();
    if (enemy->hurtsFlyer()) {
      if (!isSafe() && overlap(enemy->place(), kind.width * kHurtingShare, kind.height * kHurtingShare, _player,
                               kBodyWidth, kBodyHeight))
        hurtPlayer();
    } else if (std::abs(enemy->place().x - _player.x) <= kTouchBeside &&
               std::abs(enemy->place().y - _player.y) <= kTouchAbove) {
      touch(*enemy);
    }
  }
}

void PlaneWarController::touch(BasicsPlaneEnemy& enemy) {
  if (!enemy.config().boomReward.empty()) ++_rewards[enemy.config().boomReward];
  // Takes all the hit points at once, so the thing counts as beaten and is removed at the end of
  // the tick.
  enemy.hurt(enemy.hp());
  addMoment(Moment::What::kTouched, enemy.place(), enemy.config().score, enemy.number());
  countBeaten(enemy);
}

void PlaneWarController::hit(BasicsPlaneEnemy& enemy, int points) {
  const bool last = enemy.hurt(points);
  addMoment(last ? Moment::What::kDied : Moment::What::kHurt, enemy.place(), last ? enemy.config().score : 0,
            enemy.number());
  if (last) countBeaten(enemy);
}

void PlaneWarController::countBeaten(BasicsPlaneEnemy& enemy) {
  _score += enemy.config().score;
  ++_beaten[enemy.config().picture];
  // A bomb goes off whether it was shot or touched. The blast hits only enemies that hurt the
  // flyer, so bombs never set off each other and the calls through hit() come to an end.
  if (enemy.kind().type == PlaneEnemyType::kBomb) return explodeBomb(enemy.place());
  // At the highest level a kPlane5 still brings its score, but the guns and their intervals stay
  // as they are.
  if (enemy.kind().type == PlaneEnemyType::kPlane5 && _gun + 1 < static_cast<int>(_settings.guns.size())) {
    _guns.setGuns(_settings.guns[static_cast<std::size_t>(++_gun)]);
    addMoment(Moment::What::kBetterGun, _player);
  }
  if (!enemy.isGameOverEnemy()) return;
  _won = true;
  // The bonus uses the lives left at this moment. With the default points, 2 lives and 12 seconds
  // bring 2 * 100 + 12 * 10 = 320.
  _score += _settings.lifeScore * _lives + _settings.secondScore * static_cast<int>(floorFixed(untilDawn()));
}

void PlaneWarController::explodeBomb(PlanePlace at) {
  addMoment(Moment::What::kBoom, at);
  for (const auto& enemy : _enemies)
    if (enemy->hurtsFlyer() && !enemy->isDied() &&
        std::hypot(enemy->place().x - at.x, enemy->place().y - at.y) <= kBombReach)
      hit(*enemy, kBombDamage);
}

void PlaneWarController::hurtPlayer() {
  --_lives;
  // Starting the safe time at once keeps other bullets and enemies in the same tick from taking
  // another life.
  _safe = _settings.safe;
  if (_gun > 0) _guns.setGuns(_settings.guns[static_cast<std::size_t>(--_gun)]);
  addMoment(Moment::What::kFlyerHit, _player);
}

Value PlaneWarController::report() const {
  Value rewards = Value::map();
  for (const auto& [id, times] : _rewards) rewards.set(id, times);
  return Value::map({{"score", _score}, {"isWin", _won}, {"rewards", rewards}});
}

}  // namespace qel
