#pragma once

#include <chrono>
#include <cstdint>
#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

#include "common/Value.h"
#include "qel/battle/core/BattleSetup.h"
#include "server/core/StoredRecords.h"

namespace qel {

class BattleSimulator;
class Neighbour;
class Neighbours;
struct ContestFight;
class World;

/// A range of places, the better one first.
struct ContestSpan {
  double from = 1, to = 1;
};

/// An order of places: whoever wins against somebody above takes that place. Each arena, camp and theme has its own.
/// The mode that owns it brings tries, prizes and seasons, and calls poll() as time goes by.
class Contest {
 public:
  struct Rules {
    // The id under which the contest is stored.
    std::string id;
    // A row of "UnlockSystem". Neighbours who have unlocked it take part.
    std::string function;
    std::string teamType;
    // A row with StageBattleConfig, BattleMatrix, VictoryConditions and AiRules, such as a season's.
    Value battle;
    std::string punish = "Arena_PowPunish";
    // Only neighbours of this camp take part; "" for all.
    std::string camp;
    /// Which neighbours take part, where the function alone does not say it.
    std::function<bool(std::string_view roleId)> belongs;
    /// The team of an attacker, as battlePlayerData gives it. Without it, the saved team of `teamType`.
    std::function<Value(std::string_view roleId)> team;
    /// The team of a defender, where it isn't the same as `team`.
    std::function<Value(std::string_view roleId)> defence;
    // How many towns take part, and how many neighbours of each, the strongest first; 0 takes all.
    int towns = 1, best = 0;
    // Above 0, `best` neighbours are picked evenly from among this many, so that there are weaker ones, too.
    int among = 0;
    // People begin each season at the end, not where their strength would put them.
    bool peopleBeginLast = false;
    // How surely the stronger neighbour wins: see Neighbours::chance().
    double sharpness = 6.5;
    /// From which places each of a person's rivals comes, the highest first; nobody from elsewhere can be fought.
    /// Without it three stand above and two below.
    std::function<std::vector<ContestSpan>(PlayerData& person, int place)> rivalPlaces;
    /// The best place that a neighbour may fight for from his own. Without it the first.
    std::function<int(int place)> bestPlaceFor;
    /// Whether a person is never offered this rival: two of the same club, for example, would only change places.
    std::function<bool(std::string_view person, std::string_view rival)> neverOffers;
    /// A person was attacked by a neighbour or by somebody else. The fight is already among the reports.
    std::function<void(PlayerData& defender, const ContestFight&)> onAttacked;
    /// The rows of "ChatOccasion" by which neighbours tell of a new place: "Rank" stands for "RankUp", "RankLost" and
    /// "RankFirst". With "" they keep silent.
    std::string news;
    /// What else the texts of `news` can say of a place.
    std::function<Value(int place)> newsFacts;
  };
  using Fight = ContestFight;

  Contest(Server& server, Rules rules);
  Contest(const Contest&) = delete;
  Contest& operator=(const Contest&) = delete;

  const Rules& rules() const { return _rules; }
  /// Puts a person at the end of the order, who takes part from now on.
  void enter(PlayerData& person);
  int size();
  /// Somebody's place, from 1; 0 for who is not in the order.
  int placeOf(std::string_view roleId);
  /// Role ids from one place to another, both included.
  std::vector<std::string> places(int from, int to);
  /// The role ids of all people who take part, in no order.
  std::vector<std::string> people();

  struct Rival {
    std::string roleId;
    int place = 0;
    FIELDS(roleId, place)
  };
  /// Whom a person can fight: three from above and two from below, the highest first. They stay until one of them moves
  /// or gets out of reach, or until `others` are asked for.
  std::vector<Rival> rivals(PlayerData& person, bool others = false);

  enum class Way {
    // Against one of rivals(), who still has the place that the person saw.
    Fight,
    // Like Fight, but won without a battle.
    Sweep,
    // Against somebody from the person's reports, at any place.
    Revenge,
  };
  /// Fights a rival. Nothing when the rival was not offered, or stands elsewhere by now because somebody was faster.
  /// Then nothing has changed, and rivals() tells who can be fought.
  std::optional<Fight> challenge(PlayerData& person, std::string_view rival, Way way = Way::Fight);
  /// Whether the rival now stands at a place that the person may fight for.
  bool isInReach(PlayerData& person, std::string_view rival);

  /// For debug commands: the person changes places with whoever stands at `place`.
  void moveTo(PlayerData& person, int place);

  /// The last ten fights of a person, attacks and defences, the newest first.
  std::vector<Fight> reports(const PlayerData& person) const;
  /// Deletes a person's part of the contests whose ids begin with `ids`, with its fights. They have to be over.
  static void forget(Server& server, PlayerData& person, std::string_view ids);
  /// A fight for others to watch, which moves nobody.
  Fight exhibition(std::string_view attacker, std::string_view defender);
  /// Simulates the fight again, to be watched: {result, reason, winners, statist, records, players: [both sides]}. Null
  /// for a sweep, and when it ends otherwise because the rules have changed since.
  Value replay(const Fight& fight) const;

  /// Lets the neighbours fight for the time that has passed, at most a week, and stops when the budget is spent.
  void poll(std::chrono::microseconds budget = std::chrono::milliseconds(2));
  /// Begins a season: everybody stands by strength again, people as Rules::peopleBeginLast says. With Rules::best the
  /// towns choose their neighbours anew. A season that a wrong date has interrupted goes on where it was left.
  void restart(Value battle, int season);

 private:
  struct Member {
    std::string roleId;
    // Null for people.
    const Neighbour* neighbour;
    int place = 0;
    // For neighbours: today's combat, and attacks an hour.
    double combat = 0, tries = 0;
  };
  /// What is stored of a contest.
  struct StoredContest {
    // The neighbours have fought up to this hour, counted from 1970.
    std::int64_t hour = 0;
    // The id of the last fight.
    std::int64_t fights = 0;
    // The role ids by place, with a blank between them. "12" stands for this town's "n12_1".
    std::string order;
    // The season that `order` belongs to.
    int season = 0;
    FIELDS(hour, fights, order, season)
    /// True while `_members` and `_order` match this record. An undone request drops it, and they are read anew.
    mutable bool isLoaded = false;
  };
  /// The secret in which a person keeps his part of a contest.
  static std::string keyOf(std::string_view id) { return "contest." + std::string(id); }
  std::string key() const { return keyOf(_rules.id); }
  /// Returns what is stored, with `_members` and `_order` read from it.
  const StoredContest& load();
  StoredContest& change();
  void storeOrder();
  void add(std::string_view roleId);
  void newDay();
  void sortByStrength();
  std::vector<ContestSpan> rivalSpans(PlayerData& person);
  /// The best and the last place that a person may fight for.
  ContestSpan reach(PlayerData& person);
  void playHour(std::int64_t hour);
  /// Lets neighbours tell of places that they won or lost in an hour. `before` holds the places that all members had.
  void tellWhoMoved(const std::vector<int>& before);
  void attack(Member& attacker, std::int64_t hour);
  bool leavesAlone(PlayerData& person, std::int64_t hour);
  Value team(std::string_view roleId) const;
  Value defence(std::string_view roleId) const;
  Fight fight(std::string_view attacker, Value attackers, std::string_view defender, BattleSeeds seeds,
              bool watched = false);
  void changePlaces(Fight& fight);
  void swapPlaces(Member& one, Member& other);
  /// What a person keeps of a fight. The fight itself is in the server's archive, under `number`.
  struct Note {
    std::int64_t number = 0;
    std::string attacker, defender;
    FIELDS(number, attacker, defender)
  };
  void storeReport(const Fight& fight, const std::vector<PlayerData*>& people);

  Neighbours& _town;
  Server& _server;
  Rules _rules;

  StoredRecords<StoredContest> _stored;
  std::int64_t _day = -1;
  std::vector<Member> _members;
  // The indices of `_members`, by place.
  std::vector<std::size_t> _order;
  std::unordered_map<std::string, std::size_t> _byId;
  // Ends with the contest. News that neighbours haven't told yet may outlive it, and watch this to know.
  const std::shared_ptr<const int> _alive = std::make_shared<const int>(0);
};

/// Who fought whom, and all that the fight can be shown from again.
struct ContestFight {
  // Unique within its contest.
  std::int64_t id = 0;
  std::string attacker, defender;
  // When the fight took place, in server milliseconds.
  std::int64_t time = 0;
  BattleSeeds seeds;
  // The attacker has won.
  bool won = false;
  // The attacker's place before and after the fight.
  int before = 0, place = 0;
  // The defender's place before the fight. After a lost defence it is the attacker's old one.
  int rivalBefore = 0;
  // The teams as they stood; null for a sweep.
  Value attackers, defenders;
  // The rules of its season, as duelBattle takes them.
  Value battle;
  /// Health that was left, of all and of each hero: {role id: {hp, hpMax, heroes: {hero id: 0 to 1}}}
  Value left;
  // The battle's records, from which clients show the fight. Only challenge() fills it in; it is not stored, because
  // replay() makes it again.
  Value records;
  FIELDS(id, attacker, defender, time, seeds, won, before, place, rivalBefore, attackers, defenders, battle, left)
};

/// Random seeds for a fight.
BattleSeeds drawSeeds(World& world);
/// Simulates a fight whose teams, rules and seeds are set, and fills in `won` and `left`; for one that is `watched`,
/// also `records`. For modes that have no Contest, or fights outside of it. `punish` names a constant, see
/// duelBattle().
void simulateFight(World& world, ContestFight& fight, std::string_view punish, bool watched = false);
/// Contest::replay() for fights of simulateFight().
Value replayFight(World& world, const ContestFight& fight, std::string_view punish);

}  // namespace qel
