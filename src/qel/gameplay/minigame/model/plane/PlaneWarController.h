#pragma once

#include <map>
#include <memory>
#include <string>
#include <vector>

#include "common/Random.h"
#include "qel/gameplay/minigame/model/MiniGamePlay.h"
#include "qel/gameplay/minigame/model/plane/BasicsPlaneEnemy.h"
#include "qel/gameplay/minigame/model/plane/PlayerBulletFactory.h"

namespace qel {

/// The rules of a kite fight. The flyer follows the finger and fires by herself. Some things that fly in are enemies,
/// others are good to touch. At last comes the boss, who has to be beaten before dawn, when the play ends.
///
/// Places are pixels from the lower left corner of the field.
class PlaneWarController : public MiniGamePlay {
 public:
  struct Bullet {
    int number = 0;
    // `speed` is in pixels a second.
    PlanePlace place, speed;
    // Fired by the flyer, not by an enemy.
    bool ours = true;
  };
  /// Something that the screen shows once, with a sound.
  struct Moment {
    enum class What { kDied, kHurt, kTouched, kBetterGun, kFlyerHit, kBoom, kBossComes } what;
    PlanePlace place;
    int score = 0;
    // The enemy's number; 0 for none.
    int enemy = 0;
  };

  PlaneWarController(MiniPlanePoint settings, int seed);
  /// Not copied, because its parts point at each other.
  PlaneWarController(const PlaneWarController&) = delete;
  PlaneWarController& operator=(const PlaneWarController&) = delete;

  /// Moves the flyer after the finger has moved by so many pixels.
  void drag(double x, double y);

  int getScore() const override { return _score; }
  Value report() const override;

  PlanePlace player() const { return _player; }
  bool isSafe() const { return _safe > 0; }
  int lives() const { return _lives; }
  /// The level of the flyer's guns, from 1.
  int gun() const { return _gun + 1; }
  const std::vector<std::unique_ptr<BasicsPlaneEnemy>>& enemies() const { return _enemies; }
  const std::vector<Bullet>& bullets() const { return _bullets; }
  /// Seconds until dawn, which ends the play; 0 before the boss has come.
  double untilDawn() const;
  double getPlayTime() const { return _time; }
  bool isWin() const { return _won; }
  /// The rows of "Reward" that the player has collected, and how often.
  const std::map<std::string, int>& getRewardIds() const { return _rewards; }
  /// How many enemies were beaten and things touched, by their pictures.
  const std::map<std::string, int>& getEnemyList() const { return _beaten; }
  std::vector<Moment> takeMoments() { return std::exchange(_moments, {}); }

 private:
  void tick() override;
  void sendWaves();
  void fly();
  void fire();
  void moveBullets();
  void checkHits();
  void touch(BasicsPlaneEnemy& enemy);
  void hit(BasicsPlaneEnemy& enemy, int points);
  void countBeaten(BasicsPlaneEnemy& enemy);
  void explodeBomb(PlanePlace at);
  void hurtPlayer();
  void addMoment(Moment::What what, PlanePlace place, int score = 0, int enemy = 0) {
    _moments.push_back({what, place, score, enemy});
  }

  const MiniPlanePoint _settings;
  GeneralRandom _random;
  PlayerBulletFactory _guns;
  std::vector<std::unique_ptr<BasicsPlaneEnemy>> _enemies;
  std::vector<Bullet> _bullets;
  std::vector<Moment> _moments;
  // How many enemies of each wave have come so far.
  std::vector<int> _sent;
  // The flyer, and the place to which she is on her way.
  PlanePlace _player{200, 330}, _wanted{200, 330};
  // Seconds since the play began, and seconds left in which nothing hurts the flyer.
  double _time = 0, _safe = 0;
  // The `_time` at which the boss came; -1 before.
  double _bossCame = -1;
  // `_gun` is the level of the flyer's guns, from 0. `_lastNumber` is that of the newest enemy or bullet.
  int _lives, _gun = 0, _score = 0, _lastNumber = 0;
  bool _won = false;
  // How often each row of "Reward" was collected, and how many enemies and things with each picture were beaten or
  // touched.
  std::map<std::string, int> _rewards, _beaten;
};

}  // namespace qel
