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

/// Backdrop Dash: Tarvik is late for his own entrance, and the Watch runs the other way. A tap on a road puts him
/// there; a card folds whoever stands in its reach, and whoever waits for the second one gets his light back. At the
/// end stands Ostrin, whom only somebody with full Flair throws out.
class BreakoutGame : public MiniGamePlay {
 public:
  /// Somebody who runs towards him, or stands on the road.
  struct Foe {
    int number = 0;
    std::string id;
    int road = kCenter;
    double x = 0, speed = 0;
    int health = 0;
  };
  /// What has just happened to a foe.
  struct Event {
    enum Kind { kFolded, kBumped } kind;
    Foe foe;
  };

  // Seconds until a card is back.
  static constexpr double kStroke = 0.55;
  // How far a card reaches.
  static constexpr double kBehind = 30, kBefore = 230;
  static constexpr double kBossX = 0.7 * kFieldWidth;

  BreakoutGame(ConfigReader& config, std::string_view pointId, int seed);

  /// While he is knocked out of the picture, for when he comes back.
  void changeRoad(int road);
  /// From 0. Enough energy, and its last stroke is over.
  bool canUse(std::size_t card) const;
  /// Whether its stroke would hit somebody there.
  bool reaches(std::size_t card, const Foe& foe) const;
  /// How many it folded; -1 when it can't be used now, or nobody is in its reach: then it costs nothing.
  int useCard(std::size_t card);

  int getScore() const override { return _data.getScore(_config); }
  Value report() const override;

  const BreakoutPoint& getPointData() const { return _point; }
  const Breakout& data() const { return _data; }
  const NewBreakoutRoleObject& role() const { return _role; }
  const std::vector<Foe>& foes() const { return _foes; }
  int act() const { return _act; }
  /// Acts that are over, with a share of this one.
  double wayDone() const {
    return _act + (isBossTime() ? 0 : _inAct / _point.acts[static_cast<std::size_t>(_act)].length);
  }
  /// Seconds until a card is back.
  double strokeLeft(std::size_t card) const { return _strokes[card]; }
  double getEnergy() const { return _energy; }
  /// Since the play began, also while he was away.
  double seconds() const { return _seconds; }
  /// The acts are over, and he runs up to Ostrin.
  bool isBossTime() const { return _act >= static_cast<int>(_point.acts.size()); }
  bool isCaught() const { return _caught; }
  /// He has got to the end, with whatever Flair.
  bool isThrough() const { return _role.isAtBoss(); }
  std::vector<Event> takeEvents() { return std::exchange(_events, {}); }

  /// What the server believes, so many seconds after the play began: Ostrin goes only with enough others, and nobody
  /// meets him before the acts are over.
  static bool isPossible(ConfigReader& config, std::string_view pointId, const Value& report, double seconds);

 private:
  void tick() override;
  void send();
  void startWave();
  void meet();
  void finish();

  ConfigReader& _config;
  const BreakoutPoint _point;
  Random _random;
  NewBreakoutRoleObject _role{_point};
  Breakout _data;
  struct Coming {
    // Of the act's time.
    double at = 0;
    int road = 0;
    std::string id;
  };
  std::vector<Coming> _coming;
  std::vector<Foe> _foes;
  std::vector<Event> _events;
  // Left of each card's.
  std::vector<double> _strokes;
  int _act = 0, _sent = 0;
  // Asked for while he was away; 0 for none.
  int _nextRoad = 0;
  double _inAct = 0, _nextWave, _seconds = 0, _energy;
  bool _caught = false;
};

}  // namespace qel
