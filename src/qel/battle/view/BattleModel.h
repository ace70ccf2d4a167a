#pragma once

#include <deque>
#include <map>
#include <string>
#include <string_view>
#include <vector>

#include "qel/battle/core/BattleRecorder.h"
#include "qel/battle/view/BattleRoleModel.h"

namespace qel {

/// A player as the record has told of it so far.
struct BattlePlayerModel {
  std::string id;
  int side = 0;
  Value prof;  // name, head ...
  double energyCapacity = 0;
  std::string target;       // the enemy that its skills aim at
  int wave = 0, waves = 0;  // the one that is on, and all there are; 0 when nobody told

  struct Combo {
    bool running = false;
    int count = 0;
    std::string actor;     // of the latest skill
    int level = 0;         // its level: cards have 1, uniques 2
    int minimalLevel = 0;  // that the next one needs: after a unique only uniques follow, unless it broke in
    double bonus = 0;
    double barStart = 0, barEnd = 0;  // for the next tap
    double next = 0;                  // before that no other skill can join
    double ended = 0;
    std::vector<int> costs, recipes;  // that were paid, that were completed
  } combo;

  std::vector<record::HeroCard> heroCards;
  int heroesLeft = 0, heroChances = 0;
  double heroCooldownEnds = 0;

  void setEnergy(double energy, double speed, double time) { _energy = energy, _energySpeed = speed, _since = time; }
  double energy(double time) const;

 private:
  double _energy = 0, _energySpeed = 0, _since = 0;
};

/// All that the record has told so far: the scene draws it, and controls ask it what is possible. Times are battle
/// times in milliseconds.
class BattleModel {
 public:
  enum class Phase : std::uint8_t { Entering, Ready, Fighting, Over };

  /// False for an event that says nothing about how things stand, or that nobody knows.
  bool apply(const Timeline& line, const RecordedEvent& event);

  double time = 0;
  double ahead = 0;  // from a tap until it counts: in a live fight a line lies between
  Phase phase = Phase::Entering;
  bool reinforcing = false;  // the next wave is on its way, and the battle takes no cards
  int fieldCapacity = kBFCapacity6;
  double timeLimit = 0, fightStart = 0;
  bool breaking = true;
  int round = 0;          // of a turn-based battle
  std::string turn;       // whose it is; empty when players act at will
  double turnEnds = 0;    // of its preparation
  std::string lastCombo;  // whose was the last one that is over
  record::Finish end;
  std::deque<BattlePlayerModel> players;

  BattlePlayerModel* player(std::string_view id);
  const BattlePlayerModel* player(std::string_view id) const { return const_cast<BattleModel*>(this)->player(id); }
  BattleRoleModel* role(std::string_view id);
  const BattleRoleModel* role(std::string_view id) const { return const_cast<BattleModel*>(this)->role(id); }
  /// In the order in which they came.
  const std::deque<BattleRoleModel>& roles() const { return _roles; }
  /// Who has the stage; null between combos.
  const BattlePlayerModel* comboPlayer() const;
  /// The share of health that the fighters of its present wave have left together.
  double teamHealth(const BattlePlayerModel& player) const;
  /// When a tap of now counts.
  double tapTime() const { return time + ahead; }
  double timeLeft() const { return std::max(0.0, timeLimit - (phase < Phase::Fighting ? 0 : time - fightStart)); }

 private:
  struct Handlers;
  void endCombo(BattlePlayerModel& player);
  std::deque<BattleRoleModel> _roles;
};

}  // namespace qel
