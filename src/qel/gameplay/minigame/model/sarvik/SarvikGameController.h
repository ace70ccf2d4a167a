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

/// The rules of Sarvik's Run. The street is folded over, so that one half of it hangs overhead. Sarvik runs along it,
/// and a tap makes him jump to the other half. Enemies that he touches during a jump are beaten; those that he runs
/// into hurt him. The way has several parts, the storeys, and each is faster than the last one.
class SarvikGameController : public MiniGamePlay {
 public:
  /// Something that the screen shows once.
  struct Event {
    // kCovered: Sarvik has got the shelter, which takes the next hit. kPicked: he has collected a thing.
    enum Kind { kBeaten, kHurt, kCovered, kPicked, kUniqueSkill, kStorey } kind;
    // The number of the thing that Sarvik has touched, or of the new storey.
    int number = 0;
    double x = 0, y = 0;
    int addScore = 0;
    // The type of the thing that Sarvik has touched.
    SarvikModelType thing = SarvikModelType::kPlayer;
  };

  SarvikGameController(ConfigReader& config, int seed);

  /// Makes Sarvik jump. A tap just before he lands counts as soon as he has landed.
  void tap();

  const SarvikPlayer& getPlayer() const { return _player; }
  const std::vector<SarvikModelBasic>& getEnemyList() const { return _factory.getEnemyList(); }
  const SarvikFightData& data() const { return _data; }
  int getScore() const override { return _data.getScore(); }
  Value report() const override;
  /// The play is over, and Sarvik has reached the end of the last storey.
  bool hasReachedEnd() const { return isOver() && !_player.isDied(); }
  std::string maxPointId() const { return storeyRow()["id"].text(); }
  int storeys() const { return static_cast<int>(_run["storeys"].size()); }
  /// The factor for the street's speed in this storey.
  double rate() const { return storeyRow()["rate"].number(); }
  /// What happened since the last call.
  std::vector<Event> takeEvents() { return std::exchange(_events, {}); }

  /// Whether the server accepts a report that comes `seconds` after the play began. It refuses more pick-ups than there
  /// are up to the reported storey, and scores that are impossible in the time.
  static bool isPossible(ConfigReader& config, const Value& report, double seconds);

 private:
  const Value& storeyRow() const { return _run["storeys"].at(static_cast<std::size_t>(_storey) - 1); }
  void tick() override;
  void enterStorey(int storey);
  void addLines();
  void checkContact(SarvikModelBasic& thing);
  void pickUp(SarvikModelBasic& thing, const char* score);
  void addScore(const char* what, double times = 1) { _data.addScore(_run["score"][what].number() * times); }
  void addEvent(Event::Kind kind, const SarvikModelBasic& thing, int score = 0) {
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
  // Seconds since the storey began.
  double _inStorey = 0;
  // Seconds until the next line of gold or diamonds.
  double _nextLine = 0;
  // Lines of gold and of diamonds still to come in this storey.
  int _gold = 0, _diamond = 0;
  // The player has tapped just before Sarvik lands.
  bool _tapped = false;
};

}  // namespace qel
