#pragma once

#include <cstdint>
#include <functional>
#include <limits>
#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "protocol/ruxfight.h"
#include "qel/gameplay/reward/model/Reward.h"
#include "qel/gameplay/ruxfight/model/RuxFight.h"
#include "server/core/StoredRecords.h"
#include "server/features/battleguess/GuessBoard.h"
#include "server/features/ruxfight/RuxEvening.h"
#include "server/features/ruxfight/RuxOdds.h"

namespace qel {

/// Top Billing: a contest each evening, with one winner. It runs by the clock, and players who are away miss nothing:
/// their teams fight, and their rewards wait. Each list has 64 places. Neighbours have those that real players leave,
/// and another list begins when one is full.
class RuxFightHost {
 public:
  explicit RuxFightHost(Server& server);
  RuxFightHost(const RuxFightHost&) = delete;
  RuxFightHost& operator=(const RuxFightHost&) = delete;

  Answer enter(PlayerData& player);
  Answer apply(PlayerData& player);
  Answer teamUp(PlayerData& player, const RuxForms& form);
  Answer autoTeamUp(PlayerData& player);
  /// A player's card with all teams, of today or of the evening that is shown.
  Answer playerInfo(PlayerData& asking, const std::string& rid, bool today);
  Answer reports(PlayerData& player);
  /// Gives the rewards of a round's box, or those of all boxes when `round` is 0.
  Answer openBoxes(PlayerData& player, int round);
  Answer highlights(PlayerData& player);
  Answer watchHighlight(PlayerData& player, const protocol::ruxfight::Highlight& asked);
  Answer watch(const std::string& reportId);
  /// A fight for the chat, as ChatShares::Reports wants it.
  Value show(const PlayerData& player, std::string_view reportId) const;
  Answer odds(PlayerData& player);
  Answer bet(PlayerData& player, const std::string& rid, int type, double shown);

  /// Begins a new day: mails rewards that were not taken, and makes a new list.
  void turnDay();
  /// The key of today's evening on the player's list, after doing all that is due; "" while there is none.
  std::string evening(PlayerData& player);

  /// Whether the player is on the first list of today, whose fights are not over yet.
  bool isListed(std::string_view rid) const;
  /// The neighbours among the last eight of the latest evening that is over, whose fights can be bet on. Odds for real
  /// players would be wrong: they may grow until the fight, and their strength tells little of their best three heroes.
  GuessBoard::Mode::Candidates lastEight() const;
  /// A fight of two players with the heroes that they have now, for others to watch.
  ContestFight exhibition(const std::string& attacker, const std::string& defender);
  /// Role ids and points of this evening or else the last: the most points first, or once it is over the best places.
  std::vector<std::pair<std::string, int>> ranking() const;

  // --- debug operations
  /// Lets the evening of the player's list go on from this second of the day.
  void moveTo(PlayerData& player, std::int64_t second);
  /// Plays the first rounds to their end, or the last ones, too.
  void finishRounds(PlayerData& player, bool finals);
  void setSpeed(PlayerData& player, double speed);
  /// Throws today's lists away, and begins a new one that is open for signing up.
  void restartDay(PlayerData& player);
  // The following return "", or a message that says why it isn't possible.
  /// Gives the player so many points that the last eight are certain.
  std::string bringToLastEight(PlayerData& player);
  /// Takes the hero away from the player's first rival, who then has no team.
  std::string giveBye(PlayerData& player);
  /// Skips the first `first` neighbours of this evening, and gives the next `count` random points from `least` to
  /// `most`.
  std::string setPoints(PlayerData& player, int first, int count, int least, int most);
  /// Describes the evening for a person to read.
  std::string describe(PlayerData& player);
  const RuxFightPlan& plan() const { return _plan; }

 private:
  using Entrant = RuxEvening::Entrant;
  std::string changePoints(PlayerData& player, const std::function<void(std::vector<Entrant>&)>& change);

  // --- evenings and their rounds are kept by these keys: "20400.1", the day and the list, and "20400.1.7"
  static std::string keyOf(std::int64_t day, int list) { return std::to_string(day) + "." + std::to_string(list); }
  /// The key of the list that the player is on, or else of the first one.
  std::string keyOf(const PlayerData& player, std::int64_t day) const;
  static std::string roundKey(const std::string& evening, int round) { return evening + "." + std::to_string(round); }
  std::vector<const RuxRound*> roundsOf(const std::string& key, int from, int to) const;
  std::string lastEvening(const PlayerData& player) const;

  // --- the clock
  std::int64_t today() const;
  /// The present second of the day, as this evening counts.
  std::int64_t secondOf(const RuxEvening& evening) const;
  /// When the evening comes to a second of the day, in server seconds.
  std::int64_t timeOf(const RuxEvening& evening, std::int64_t second) const;
  void poll();
  /// Does what is due, in so many steps at most, and tells how many are left.
  int advance(const std::string& key, int steps = std::numeric_limits<int>::max());
  /// Runs one fight, or counts the round and prepares the next one.
  void step(const std::string& key);
  /// Decides who meets whom in the round, and makes it the present one.
  void prepare(const std::string& key, int round);
  void fightLostRoundsAgain();
  void fightNext(const std::string& key);
  void finish(const std::string& key);
  void close(const std::string& key);
  /// Lets the winner and some others talk about the evening, as far as they are neighbours.
  void addNews(const RuxEvening& evening) const;

  // --- players and their teams
  /// Makes a list, filled with neighbours who are about as strong as this player; "" stands for the middle one of
  /// active players. False without active players for that, or with too few neighbours.
  bool begin(std::int64_t day, int list, const std::string& rid = {});
  std::string middlePlayer() const;
  /// Average combat of a neighbour's heroes. For a real player it is that of neighbours who do as well, and the highest
  /// of the last month, because a player could seem weak while others bet, and be strong again in the evening.
  double strengthOf(std::string_view rid) const;
  /// Hero ids, the strongest first.
  static std::vector<std::string> bestHeroes(World& world);
  /// The models of a real player or a neighbour, with the heroes; null for an unknown id.
  World* worldOf(const std::string& rid) const;
  RuxForms formsOf(World& world, std::string_view rid, std::int64_t day) const;
  Value sideOf(const Entrant& one, std::int64_t day, int round) const;
  /// The first round whose teams may still be changed.
  int firstOpen(const RuxEvening& evening) const;

  // --- what players see
  /// Whether players may see the results of a round, because its time is over.
  static bool isKnown(const RuxEvening& evening, int round) { return round < evening.round || evening.over; }
  RuxFight::State stateFor(const PlayerData& player, const std::string& key) const;
  std::map<std::string, RuxRival> rivalsOf(const std::string& key, const Entrant& one) const;
  std::map<std::string, RuxMatch> treeOf(const std::string& key) const;
  std::vector<RuxFightPlayer> bestThree(const std::string& key) const;
  std::vector<RuxHighlight> highlightsOf(const std::string& key) const;
  RuxFightPlayer cardOf(std::string_view rid) const;
  /// The player's card with the teams of all rounds.
  RuxFightPlayer fullCardOf(const std::string& key, const Entrant& one) const;
  Value ownTeams(const std::string& key, const PlayerData& player) const;
  /// The fight of a report; null when it can't be watched.
  const RuxBout* boutOf(std::string_view reportId) const;
  /// The states of the player's boxes by round, as RuxRival::rewardState has them.
  std::map<int, int> boxStates(const std::string& key, const Entrant& one) const;
  /// Rewards that the player has not taken yet, by round.
  std::map<int, Rewards> boxesOf(PlayerData& player, const std::string& key, const Entrant& one) const;

  // --- bets
  struct Odds {
    std::map<std::string, double> chances;
    std::unique_ptr<RuxOdds> running;
    // Role ids of the players, in the order in which `running` has them.
    std::vector<std::string> runningRids;
    // When the last simulation began, in server seconds.
    std::int64_t begun = 0;
    // A player has joined the list since `begun`.
    bool changed = false;
  };
  /// An entrant's strength with what all fights so far have shown of it.
  double shownStrength(const Entrant& one) const;
  void learnFrom(const RuxEvening& evening, const RuxBout& bout);
  void beginOdds(Odds& odds, const RuxEvening& evening);
  static void takeOdds(Odds& odds);
  std::vector<RuxFightOddPlayer> oddsOf(const PlayerData& player, const std::string& key);
  std::string betKey(const PlayerData& player) const;

  Server& _server;
  RuxFightPlan _plan;
  StoredRecords<RuxEvening> _evenings;
  StoredRecords<RuxRound> _rounds;
  // The odds of each evening, by its key.
  std::map<std::string, Odds> _odds;
  // Models of this evening's neighbours, by role id.
  mutable std::map<std::string, std::unique_ptr<World>> _neighbourWorlds;
  // When poll() last looked for what is due, in server seconds.
  std::int64_t _checked = 0;
  // Whether a round has begun whose fights have not all been run.
  bool _fighting = false;
};

}  // namespace qel
