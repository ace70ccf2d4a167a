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
  // The player's profile: name, head ...
  Value prof;
  double energyCapacity = 0;
  // The enemy that its skills aim at.
  std::string target;
  // The current wave, from 1, and the number of waves; 0 while the record has told nothing.
  int wave = 0, waves = 0;

  struct Combo {
    bool running = false;
    int count = 0;
    // The fighter who plays the latest skill.
    std::string actor;
    // The level of the latest skill: 1 for cards, 2 for unique skills.
    int level = 0;
    // The lowest level that can follow. After a unique skill that is 2, unless it has interrupted the rival.
    int minimalLevel = 0;
    // Extra damage as a share: 0.2 is 20 percent more.
    double bonus = 0;
    // The bar that grades the next tap, in battle time. With BattleModel::barWaits it may end later than its length
    // says.
    double barStart = 0, barLength = 0, barEnd = 0;
    // Battle time from which the next skill can follow.
    double next = 0;
    double ended = 0;
    // The other player has interrupted the combo.
    bool isInterrupted = false;
    // Costs of the cards played so far, and the recipes that they have completed.
    std::vector<int> costs, recipes;
  } combo;

  std::vector<record::HeroCard> heroCards;
  // How many heroes wait without a card, and how often the player may exchange the cards for theirs.
  int heroesLeft = 0, heroChances = 0;
  double heroCooldownEnds = 0;

  void setEnergy(double energy, double speed, double time) { _energy = energy, _energySpeed = speed, _since = time; }
  double energy(double time) const;

 private:
  double _energy = 0, _energySpeed = 0, _since = 0;
};

/// A tap of the player on a card, or with an empty `input.id` on the portrait that plays the actor's unique skill.
struct Tap {
  /// What becomes of a tap. TapQueue::next says what ends each state.
  enum class State : std::uint8_t {
    // Came too early. Counts if it becomes possible within a moment, else it is forgotten.
    Early,
    // Is played as soon as possible.
    Due,
    // A unique skill that is played when no card can be played any more.
    AfterCards,
    // Is played in the player's next turn; a unique skill only after the cards.
    NextTurn,
    // Is being played.
    Playing,
    Gone
  };
  BattleInput input;
  State state = State::Due;
  // When it was tapped, in seconds of the client's clock.
  double since = 0;
  /// Whether the tap is still to be played, be it only in the next turn.
  bool isWaiting() const { return state == State::Due || state == State::AfterCards || state == State::NextTurn; }
};

/// All that the record has told so far: the screen draws it, and controls ask it what is possible. Times are battle
/// times in milliseconds.
class BattleModel {
 public:
  enum class Phase : std::uint8_t { Entering, Ready, Fighting, Over };

  /// Answers false for an event that changes nothing here, or that nobody knows.
  bool apply(const Timeline& line, const RecordedEvent& event);

  double time = 0;
  // Milliseconds from a tap until it counts: in a live fight the tap has to reach the server first.
  double ahead = 0;
  // The player's taps that are still to be played or are being played. Only TapQueue changes them.
  std::vector<Tap> taps;
  Phase phase = Phase::Entering;
  // The next wave is on its way, and the battle takes no cards.
  bool reinforcing = false;
  int fieldCapacity = kBFCapacity6;
  double timeLimit = 0, fightStart = 0;
  // Unique skills can interrupt a rival's combo.
  bool hasInterruptions = true;
  // The combo bar stops in its perfect zone, and doesn't run out while a skill still runs. If false, every tap has to
  // come in time.
  bool barWaits = false;
  // The current round of a turn-based battle.
  int round = 0;
  // The player whose turn it is; empty unless the battle is turn-based.
  std::string turn;
  // When the time to begin a combo in this turn is over.
  double turnEnds = 0;
  // The player whose combo ended last.
  std::string lastCombo;
  record::Finish end;
  std::deque<BattlePlayerModel> players;

  BattlePlayerModel* player(std::string_view id);
  const BattlePlayerModel* player(std::string_view id) const { return const_cast<BattleModel*>(this)->player(id); }
  BattleRoleModel* role(std::string_view id);
  const BattleRoleModel* role(std::string_view id) const { return const_cast<BattleModel*>(this)->role(id); }
  /// All fighters, in the order in which they came.
  const std::deque<BattleRoleModel>& roles() const { return _roles; }
  /// The first tap for that fighter that is still to be played; null if there is none.
  const Tap* waitingTapOf(std::string_view role) const;
  /// Whether a card, or with "" the unique skill, was tapped and is still to be played.
  bool isWaiting(std::string_view role, std::string_view card) const;
  /// The player whose combo runs; null between combos.
  const BattlePlayerModel* comboPlayer() const;
  /// The health that the fighters of the player's current wave have left together, from 0 to 1.
  double teamHealth(const BattlePlayerModel& player) const;
  /// All enemies of that player have fallen or fled, and no further wave comes.
  bool isWonBy(const BattlePlayerModel& player) const;
  /// The battle time at which a tap made now counts.
  double tapTime() const { return time + ahead; }
  double timeLeft() const { return std::max(0.0, timeLimit - (phase < Phase::Fighting ? 0 : time - fightStart)); }
  /// The time limit is over, so the battle ends with the combo that is running.
  bool isLastCombo() const { return timeLimit > 0 && timeLeft() <= 0; }

 private:
  struct Handlers;
  void endCombo(BattlePlayerModel& player);
  std::deque<BattleRoleModel> _roles;
  // The fighter who plays each running or former skill.
  std::map<RunId, std::string> _actors;
};

}  // namespace qel
