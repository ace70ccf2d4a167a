#pragma once

#include <deque>
#include <map>
#include <string>
#include <string_view>
#include <vector>

#include "qel/battle/controller/BattleLogic.h"
#include "qel/battle/core/BattleRecorder.h"
#include "qel/battle/view/BattleRoleModel.h"

namespace qel {

/// A player as the record has told of it so far.
struct BattlePlayerModel {
  std::string id;
  int side = 0;
  // Name, head ...
  Value prof;
  double energyCapacity = 0;
  // The enemy that its skills aim at.
  std::string target;
  // The one that is on, and all there are; 0 when nobody told.
  int wave = 0, waves = 0;

  struct Combo {
    bool running = false;
    int count = 0;
    // Of the latest skill.
    std::string actor;
    // Its level: cards have 1, uniques 2.
    int level = 0;
    // That the next one needs: after a unique only uniques follow, unless it broke in.
    int minimalLevel = 0;
    double bonus = 0;
    // For the next tap. Where the bar waits, it ends later than it is long.
    double barStart = 0, barLength = 0, barEnd = 0;
    // Before that no other skill can join.
    double next = 0;
    double ended = 0;
    // Somebody has interrupted it.
    bool broken = false;
    // That were paid, that were completed.
    std::vector<int> costs, recipes;
  } combo;

  std::vector<record::HeroCard> heroCards;
  int heroesLeft = 0, heroChances = 0;
  double heroCooldownEnds = 0;

  void setEnergy(double energy, double speed, double time) { _energy = energy, _energySpeed = speed, _since = time; }
  double energy(double time) const;

 private:
  double _energy = 0, _energySpeed = 0, _since = 0;
};

/// What the player's hand has tapped: a card, or without an id the Showpiece of its actor.
struct Tap {
  enum class State : std::uint8_t {
    // Came a moment before it could go, and is forgotten unless that moment comes.
    Early,
    // Comes by itself as soon as it can.
    Promised,
    // A Showpiece that comes when no card can go any more.
    Last,
    // Outlasts a turn, and then comes as Last does.
    Kept,
    // Is being played, and comes back when its foe falls before.
    Sent,
    Gone
  };
  BattleInput input;
  State state = State::Promised;
  // Seconds of the client's clock, of an early one.
  double since = 0;
  bool isPromised() const { return state == State::Promised || letsCardsGoFirst(); }
  bool letsCardsGoFirst() const { return state == State::Last || state == State::Kept; }
};

/// All that the record has told so far: the scene draws it, and controls ask it what is possible. Times are battle
/// times in milliseconds.
class BattleModel {
 public:
  enum class Phase : std::uint8_t { Entering, Ready, Fighting, Over };

  /// False for an event that says nothing about how things stand, or that nobody knows.
  bool apply(const Timeline& line, const RecordedEvent& event);

  double time = 0;
  // From a tap until it counts: in a live fight a line lies between.
  double ahead = 0;
  // Only Promises changes them.
  std::vector<Tap> taps;
  Phase phase = Phase::Entering;
  // The next wave is on its way, and the battle takes no cards.
  bool reinforcing = false;
  int fieldCapacity = kBFCapacity6;
  double timeLimit = 0, fightStart = 0;
  bool breaking = true;
  // The bar waits for whoever strikes. Elsewhere a tap belongs to its moment.
  bool barWaits = false;
  // Of a turn-based battle.
  int round = 0;
  // Whose it is; empty when players act at will.
  std::string turn;
  // Of its preparation
  double turnEnds = 0;
  // Whose was the last one that is over.
  std::string lastCombo;
  record::Finish end;
  std::deque<BattlePlayerModel> players;

  BattlePlayerModel* player(std::string_view id);
  const BattlePlayerModel* player(std::string_view id) const { return const_cast<BattleModel*>(this)->player(id); }
  BattleRoleModel* role(std::string_view id);
  const BattleRoleModel* role(std::string_view id) const { return const_cast<BattleModel*>(this)->role(id); }
  /// In the order in which they came.
  const std::deque<BattleRoleModel>& roles() const { return _roles; }
  /// What comes first of all that was tapped ahead for that fighter; null when nothing was.
  const Tap* promiseOf(std::string_view role) const;
  /// A card, or with "" the Showpiece.
  bool isPromised(std::string_view role, std::string_view card) const;
  /// Who has the stage; null between combos.
  const BattlePlayerModel* comboPlayer() const;
  /// The share of health that the fighters of its present wave have left together.
  double teamHealth(const BattlePlayerModel& player) const;
  /// Nobody stands against that player any more, and nobody else comes.
  bool isWonBy(const BattlePlayerModel& player) const;
  /// When a tap of now counts.
  double tapTime() const { return time + ahead; }
  double timeLeft() const { return std::max(0.0, timeLimit - (phase < Phase::Fighting ? 0 : time - fightStart)); }
  /// The time is up: a scene that has begun is played to its end, and the battle ends with it.
  bool isLastScene() const { return timeLimit > 0 && timeLeft() <= 0; }

 private:
  struct Handlers;
  void endCombo(BattlePlayerModel& player);
  std::deque<BattleRoleModel> _roles;
  // Whose skill it is
  std::map<WorkId, std::string> _works;
};

}  // namespace qel
