#pragma once

#include <string_view>
#include <utility>
#include <vector>

#include "common/Random.h"
#include "qel/gameplay/minigame/model/MiniGamePlay.h"
#include "qel/gameplay/minigame/model/circus/Animaltrainer.h"
#include "qel/gameplay/minigame/model/circus/FireRingBigEnemy.h"

namespace qel {

class ConfigReader;

/// The rules of Hoops: Tandru runs, a tap makes him jump, and every obstacle that he jumps through or over scores.
/// Running underneath a hoop costs nothing; touching an obstacle costs a life.
class CircusGame : public MiniGamePlay {
 public:
  struct Event {
    // kClean: Tandru went through a hoop at the top of his jump, which scores more.
    enum Kind { kPassed, kClean, kHurt } kind;
    // The obstacle's number.
    int number = 0;
    int score = 0;
  };

  /// A show is a way with some levels of the tables, one after the other. `show` is its number, from 1; numbers beyond
  /// the last show mean the last one.
  CircusGame(ConfigReader& config, int show, int seed);

  /// Makes Tandru jump, if he runs.
  void tap();

  int getScore() const override { return _score; }
  Value report() const override;

  const Animaltrainer& role() const { return _role; }
  const std::vector<FireRingBigEnemy>& obstacles() const { return _obstacles; }
  int lives() const { return _lives; }
  bool isDown() const { return _down > 0; }
  /// How much of the leap is over, from 0 to 1.
  double leapShare() const { return _leap / _run["time"].number(); }
  /// Tandru has just got up from a fall, and nothing hurts him for a moment.
  bool isSafe() const { return _safe > 0; }
  /// Tandru has reached the end of the show.
  bool isEnded() const { return _ended; }
  /// Where the show ends, in pixels from its beginning.
  double endX() const { return _endX; }
  std::vector<Event> takeEvents() { return std::exchange(_events, {}); }

 private:
  void tick() override;
  void buildLevel(std::string_view pointId);
  void add(std::string_view elementId, double x);
  /// A random key of {id of an element: weight}.
  std::string_view randomElement(const Value& weights);
  void moveRole();
  void checkObstacle(FireRingBigEnemy& obstacle);
  void pass(FireRingBigEnemy& obstacle);
  void hurt(FireRingBigEnemy& obstacle);

  ConfigReader& _config;
  const Value& _run;
  Random _random;
  Animaltrainer _role;
  std::vector<FireRingBigEnemy> _obstacles;
  std::vector<Event> _events;
  double _endX = 0;
  // Seconds since the jump began.
  double _leap = 0;
  // Seconds left of a fall, and of the safety after it.
  double _down = 0, _safe = 0;
  int _lives, _score = 0;
  bool _ended = false;
};

}  // namespace qel
