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
#include "server/core/Kept.h"
#include "server/features/battleguess/GuessBoard.h"
#include "server/features/ruxfight/BillingEvening.h"
#include "server/features/ruxfight/BillingOdds.h"

namespace qel {

/// Top Billing: one evening, one winner. The clock leads it; who is away misses nothing, as teams fight and boxes wait.
/// Each list has 64 places, neighbours fill those that people leave, and a second list begins when the first is full.
class RuxFightHouse {
 public:
  explicit RuxFightHouse(Server& server);
  RuxFightHouse(const RuxFightHouse&) = delete;
  RuxFightHouse& operator=(const RuxFightHouse&) = delete;

  Answer enter(PlayerData& player);
  Answer apply(PlayerData& player);
  Answer teamUp(PlayerData& player, const BillingForms& form);
  Answer autoTeamUp(PlayerData& player);
  /// Of today, or of the evening that is on show.
  Answer playerInfo(PlayerData& asking, const std::string& rid, bool today);
  Answer reports(PlayerData& player);
  /// `round` 0 opens all.
  Answer openBoxes(PlayerData& player, int round);
  Answer highlights(PlayerData& player);
  Answer watchHighlight(PlayerData& player, const protocol::ruxfight::Highlight& asked);
  Answer watch(const std::string& reportId);
  /// For the chat, as ChatShares::Reports wants it.
  Value show(const PlayerData& player, std::string_view reportId) const;
  Answer odds(PlayerData& player);
  Answer bet(PlayerData& player, const std::string& rid, int type, double shown);

  /// The day turns: what was left goes out by mail, and there is a new list.
  void turnDay();
  /// Today's, with all that is due; "" while there is none.
  std::string evening(PlayerData& player);

  /// Whether somebody fights tonight.
  bool isListed(std::string_view rid) const;
  /// Of the last evening that is over.
  GuessBoard::Scene::Card lastEight() const;
  /// Two of them as they stand now, for others to watch.
  ContestFight exhibition(const std::string& attacker, const std::string& defender);
  /// Everybody's points, of tonight or else of last night, the most first.
  std::vector<std::pair<std::string, int>> ranking() const;

  /// For makers: the evening of the player's list goes on from this second of the day.
  void moveTo(PlayerData& player, std::int64_t second);
  /// Plays the first rounds to their end, or the last ones, too.
  void finishRounds(PlayerData& player, bool finals);
  void setSpeed(PlayerData& player, double speed);
  void drawAnew(PlayerData& player);
  // What is in the way is told in words.
  /// So many points that he is among the last eight.
  std::string lift(PlayerData& player);
  /// Whoever meets the player in the first round sends nobody.
  std::string giveBye(PlayerData& player);
  /// So many of tonight's neighbours have points between these.
  std::string setPoints(PlayerData& player, int first, int count, int least, int most);
  /// Where the evening stands, in words.
  std::string state(PlayerData& player);
  const RuxFightPlan& plan() const { return _plan; }

 private:
  using Entrant = BillingEvening::Entrant;
  std::string score(PlayerData& player, const std::function<void(std::vector<Entrant>&)>& change);

  // --- evenings and their rounds are kept by these keys: "20400.1", the day and the list, and "20400.1.7"
  static std::string keyOf(std::int64_t day, int house) { return std::to_string(day) + "." + std::to_string(house); }
  /// Of the list on which somebody stands, or else the first.
  std::string keyOf(const PlayerData& player, std::int64_t day) const;
  static std::string roundKey(const std::string& evening, int round) { return evening + "." + std::to_string(round); }
  std::vector<const BillingRound*> roundsOf(const std::string& key, int from, int to) const;
  std::string lastEvening(const PlayerData& player) const;

  // --- the clock
  std::int64_t today() const;
  /// Of the day, as the evening counts.
  std::int64_t secondOf(const BillingEvening& evening) const;
  /// In server seconds.
  std::int64_t timeOf(const BillingEvening& evening, std::int64_t second) const;
  void poll();
  /// Does what is due, in so many steps at most, and tells how many are left.
  int advance(const std::string& key, int steps = std::numeric_limits<int>::max());
  /// One fight, or the way into the next round.
  void step(const std::string& key);
  void fightNext(const std::string& key);
  void finish(const std::string& key);
  void close(const std::string& key);
  void tellTheTown(const BillingEvening& evening) const;

  // --- who comes
  /// Without a level it is that of the people who were here lately. False when there is nobody for whom to play.
  bool begin(std::int64_t day, int house, double level = 0);
  double middleLevel() const;
  /// Of an ordinary hero of his; of people the most that was seen here within a month, since whoever makes himself
  /// small for the bets has grown back by the evening.
  double strengthOf(std::string_view rid) const;
  /// By strength, the best first.
  static std::vector<std::string> bestHeroes(World& world);
  /// Of a person or a neighbour, with his heroes; null for nobody.
  World* worldOf(const std::string& rid) const;
  BillingForms formsOf(World& world, std::string_view rid, std::int64_t day) const;
  Value sideOf(const Entrant& one, std::int64_t day, int round) const;
  /// The first round whose teams may still be changed.
  int firstOpen(const BillingEvening& evening) const;

  // --- what players see
  /// A round's results are told when its time is over.
  static bool isKnown(const BillingEvening& evening, int round) { return round < evening.round || evening.over; }
  RuxFight::State tell(const PlayerData& player, const std::string& key) const;
  std::map<std::string, RuxRival> rivalsOf(const std::string& key, const Entrant& one) const;
  std::map<std::string, RuxMatch> treeOf(const std::string& key) const;
  std::vector<RuxFightPlayer> bestThree(const std::string& key) const;
  std::vector<RuxHighlight> highlightsOf(const std::string& key) const;
  RuxFightPlayer cardOf(std::string_view rid) const;
  /// With the teams of all rounds.
  RuxFightPlayer fullCardOf(const std::string& key, const Entrant& one) const;
  Value ownTeams(const std::string& key, const PlayerData& player) const;
  /// Null for one that can't be watched.
  const BillingBout* boutOf(std::string_view reportId) const;
  /// As RuxRival::rewardState.
  int boxOf(const BillingEvening& evening, const Entrant& one, int round, const BillingBout& bout) const;
  /// Those that are still shut, by round.
  std::map<int, Rewards> boxesOf(PlayerData& player, const std::string& key, const Entrant& one) const;

  // --- bets
  struct Odds {
    std::map<std::string, double> chances;
    std::unique_ptr<BillingOdds> running;
    // For whom it runs.
    std::vector<std::string> next;
    // Server seconds
    std::int64_t begun = 0;
    // Somebody has come since.
    bool changed = false;
  };
  void beginOdds(Odds& odds, const BillingEvening& evening);
  static void takeOdds(Odds& odds);
  std::vector<RuxFightOddPlayer> oddsOf(const PlayerData& player, const std::string& key);
  std::string betKey(const PlayerData& player) const;

  Server& _server;
  RuxFightPlan _plan;
  Kept<BillingEvening> _evenings;
  Kept<BillingRound> _rounds;
  // By evening
  std::map<std::string, Odds> _odds;
  // Neighbours of tonight
  mutable std::map<std::string, std::unique_ptr<World>> _papers;
  // Server seconds
  std::int64_t _checked = 0;
  // A round has begun, and not everybody has fought.
  bool _fighting = false;
};

}  // namespace qel
