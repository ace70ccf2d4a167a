#pragma once

#include <string>
#include <utility>
#include <vector>

#include "common/Random.h"
#include "qel/gameplay/minigame/model/MiniGamePlay.h"
#include "qel/gameplay/minigame/model/sarvik/SarvikEnemyFactory.h"
#include "qel/gameplay/minigame/model/sarvik/SarvikFightData.h"
#include "qel/gameplay/minigame/model/sarvik/SarvikPlayer.h"

namespace qel {

class ConfigReader;

/// Sarvik's Run: a street folded over, and he runs on both halves. A tap jumps to the other one. Whoever he meets on
/// the way folds; whoever he runs into hurts him.
class SarvikGameController : public MiniGamePlay {
 public:
  /// What has just happened, for whoever shows it.
  struct Event {
    enum Kind { kFolded, kHurt, kCovered, kPicked, kShowpiece, kStorey } kind;
    // Of the thing he met, or of the house.
    int number = 0;
    double x = 0, y = 0;
    int score = 0;
    // That he met
    SarvikModelType thing = SarvikModelType::kPlayer;
  };

  SarvikGameController(ConfigReader& config, int seed);

  /// Jumps; just before he lands, it counts when he has landed.
  void tap();

  const SarvikPlayer& getPlayer() const { return _player; }
  const std::vector<SarvikModelBasic>& getEnemyList() const { return _factory.getEnemyList(); }
  const SarvikFightData& data() const { return _data; }
  int getScore() const override { return _data.getScore(); }
  Value report() const override;
  /// He ran to the very end.
  bool reachedTop() const { return isOver() && !_player.isDied(); }
  std::string maxPointId() const { return storeyRow()["id"].text(); }
  int storeys() const { return static_cast<int>(_run["storeys"].size()); }
  /// How fast the street runs.
  double rate() const { return storeyRow()["rate"].number(); }
  /// What happened since the last call.
  std::vector<Event> takeEvents() { return std::exchange(_events, {}); }

  /// What the server believes: no more than what stands along the way to a house.
  static bool isPossible(ConfigReader& config, const Value& report, double seconds);

 private:
  const Value& storeyRow() const { return _run["storeys"].at(static_cast<std::size_t>(_storey) - 1); }
  void tick() override;
  void enterStorey(int storey);
  void sendLines();
  void meet(SarvikModelBasic& thing);
  void pick(SarvikModelBasic& thing, const char* score);
  void score(const char* what, double times = 1) { _data.addScore(_run["score"][what].number() * times); }
  void note(Event::Kind kind, const SarvikModelBasic& thing, int score = 0) {
    _events.push_back({kind, thing.number, thing.x, thing.y, score, thing.type});
  }

  ConfigReader& _config;
  const Value& _run;
  Random _random;
  SarvikPlayer _player;
  SarvikEnemyFactory _factory{_random};
  SarvikFightData _data;
  std::vector<Event> _events;
  int _storey = 0;
  double _inStorey = 0;
  double _nextLine = 0;
  // Lines that this house still sends.
  int _gold = 0, _diamond = 0;
  bool _tapped = false;
};

}  // namespace qel
