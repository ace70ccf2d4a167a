#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "common/Random.h"
#include "qel/gameplay/minigame/model/GameField.h"
#include "qel/gameplay/minigame/model/MiniGamePlay.h"
#include "qel/gameplay/minigame/model/breakout/Breakout.h"
#include "qel/gameplay/minigame/model/breakout/NewBreakoutRoleObject.h"

namespace qel {

class ConfigReader;

/// Backdrop Dash: Tarvik runs along three roads, and enemies come towards him. A tap on a road puts him there. A card
/// hits all enemies in its reach and gives back one energy for each that it beats after the first. The way has several
/// parts, the acts. At its end stands the boss Ostrin, who can only be beaten with full rage.
class BreakoutGame : public MiniGamePlay {
 public:
  /// An enemy that runs towards Tarvik or stands on the road.
  struct Foe {
    // `number` tells the enemies of a play apart, `id` is a row of "MiniBreakEnemy".
    int number = 0;
    std::string id;
    int road = kCenter;
    double x = 0, speed = 0;
    int health = 0;
  };
  /// An enemy was beaten, or has bumped into Tarvik.
  struct Event {
    enum Kind { kBeaten, kBumped } kind;
    Foe foe;
  };

  // Seconds that a card's stroke takes. Until then the card can't be used again.
  static constexpr double kStroke = 0.55;
  // How many pixels behind and ahead of Tarvik a card reaches.
  static constexpr double kBehind = 30, kBefore = 230;
  static constexpr double kBossX = 0.7 * kFieldWidth;

  BreakoutGame(ConfigReader& config, std::string_view pointId, int seed);

  /// Puts Tarvik on a road. While he is knocked out of the picture, that waits until he comes back.
  void changeRoad(int road);
  /// Whether there is enough energy for a card and its last stroke is over. Cards count from 0.
  bool canUse(std::size_t card) const;
  /// Whether the card would hit the enemy now.
  bool reaches(std::size_t card, const Foe& foe) const;
  /// Returns how many enemies the card has beaten; -1 when it can't be used now or reaches nobody, which costs no
  /// energy.
  int useCard(std::size_t card);

  int getScore() const override { return _data.getScore(_config); }
  Value report() const override;

  const BreakoutPoint& getPointData() const { return _point; }
  const Breakout& data() const { return _data; }
  const NewBreakoutRoleObject& role() const { return _role; }
  const std::vector<Foe>& foes() const { return _foes; }
  int act() const { return _act; }
  /// Acts that are over, with the finished share of the current one.
  double wayDone() const {
    return _act + (isBossTime() ? 0 : _inAct / _point.acts[static_cast<std::size_t>(_act)].length);
  }
  /// Seconds until a card's stroke is over.
  double strokeLeft(std::size_t card) const { return _strokes[card]; }
  double getEnergy() const { return _energy; }
  /// Seconds since the play began, also those that Tarvik was out of the picture.
  double seconds() const { return _seconds; }
  /// The acts are over, and Tarvik runs up to the boss.
  bool isBossTime() const { return _act >= static_cast<int>(_point.acts.size()); }
  /// The boss is beaten.
  bool isBossBeaten() const { return _bossBeaten; }
  /// Tarvik has reached the boss, with enough rage to beat him or without.
  bool hasReachedBoss() const { return _role.isAtBoss(); }
  std::vector<Event> takeEvents() { return std::exchange(_events, {}); }

  /// Whether the server accepts a report that comes `seconds` after the play began. The boss needs rage from enough
  /// beaten enemies, and nobody reaches him before the time of all acts is over.
  static bool isPossible(ConfigReader& config, std::string_view pointId, const Value& report, double seconds);

 private:
  void tick() override;
  void sendEnemies();
  void startWave();
  void checkBump();
  void finish();

  ConfigReader& _config;
  const BreakoutPoint _point;
  Random _random;
  NewBreakoutRoleObject _role{_point};
  Breakout _data;
  // An enemy that has not entered yet.
  struct Coming {
    // Milliseconds after the act began.
    double at = 0;
    int road = 0;
    std::string id;
  };
  std::vector<Coming> _coming;
  std::vector<Foe> _foes;
  std::vector<Event> _events;
  // Seconds left of each card's stroke.
  std::vector<double> _strokes;
  // `_act` counts from 0. `_lastNumber` is that of the newest enemy.
  int _act = 0, _lastNumber = 0;
  // The road that the player tapped while Tarvik was out of the picture; 0 for none.
  int _nextRoad = 0;
  // `_inAct` and `_nextWave` are milliseconds since the act began.
  double _inAct = 0, _nextWave, _seconds = 0, _energy;
  bool _bossBeaten = false;
};

}  // namespace qel
