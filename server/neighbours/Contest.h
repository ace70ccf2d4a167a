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
#include "server/core/Kept.h"

namespace qel {

class BattleSimulator;
class Neighbour;
class Neighbours;
struct ContestFight;
class World;

/// Places in a row, the better one first.
struct ContestSpan {
  double from = 1, to = 1;
};

/// One order of places that all fight over: whoever wins against somebody above takes that place. Each arena, camp and
/// theme has its own. Tries, prizes and seasons are the mode's; it also calls poll() as time goes by.
class Contest {
 public:
  struct Rules {
    // Under which it is stored.
    std::string id;
    // of "UnlockSystem": neighbours who have it open take part.
    std::string function;
    std::string teamType;
    // A row with StageBattleConfig, BattleMatrix, VictoryConditions and AiRules, such as a season's.
    Value battle;
    std::string punish = "Arena_PowPunish";
    // Takes neighbours of this camp only.
    std::string camp;
    /// Which neighbours take part, where the function alone does not say it.
    std::function<bool(std::string_view roleId)> belongs;
    /// Whom somebody sends, in place of the saved team of the type; as battlePlayerData gives it.
    std::function<Value(std::string_view roleId)> team;
    /// The same for whoever is attacked, where that is another one.
    std::function<Value(std::string_view roleId)> defence;
    // Of each town so many, the strongest; 0 takes all.
    int towns = 1, best = 0;
    // Or so many from among this many, evenly, so that there are weaker ones, too.
    int among = 0;
    // People begin each season at the end, and the way up is what it is about.
    bool climb = false;
    // How surely the stronger one wins.
    double sharpness = 6.5;
    /// From which places each of a person's rivals comes, the highest first; nobody from elsewhere can be fought.
    /// Without it three stand above and two below.
    std::function<std::vector<ContestSpan>(PlayerData& person, int place)> meets;
    /// The best place that a neighbour may fight for from his own. Without it the first.
    std::function<int(int place)> ceiling;
    /// Whom a person is not offered, wherever they stand: friends who would only lose what he wins.
    std::function<bool(std::string_view person, std::string_view rival)> spares;
    /// A person was attacked by a neighbour or by somebody else. The fight is already among the reports.
    std::function<void(PlayerData& defender, const ContestFight&)> attacked;
    /// How neighbours call it when they tell of a change: "Rank" makes "RankUp", "RankLost" and "RankFirst" of
    /// "ChatOccasion". Without it they keep silent.
    std::string news;
    /// What they say of a place, beside its number.
    std::function<Value(int place)> tells;
  };
  using Fight = ContestFight;

  Contest(Server& server, Rules rules);
  Contest(const Contest&) = delete;
  Contest& operator=(const Contest&) = delete;

  const Rules& rules() const { return _rules; }
  /// Puts a person at the end of the order, who takes part from now on.
  void enter(PlayerData& person);
  int size();
  /// From 1; 0 for who is not in it.
  int placeOf(std::string_view roleId);
  /// Role ids from one place to another, both included.
  std::vector<std::string> places(int from, int to);
  /// Those who are no neighbours, in no order.
  std::vector<std::string> people();

  struct Rival {
    std::string roleId;
    int place = 0;
    FIELDS(roleId, place)
  };
  /// Three from above and two from below, the highest first. They stay until somebody moves or gets out of reach, or
  /// until others are asked for.
  std::vector<Rival> rivals(PlayerData& person, bool others = false);

  enum class Way {
    // One of rivals(), where the person saw him.
    Fight,
    // The same, won without a fight.
    Sweep,
    // Somebody of the person's reports, wherever he stands now.
    Revenge,
  };
  /// Nothing when the rival was not offered or stands elsewhere by now: somebody was faster. Then nothing has changed,
  /// and rivals() tells who can be fought.
  std::optional<Fight> challenge(PlayerData& person, std::string_view rival, Way way = Way::Fight);
  /// Whether somebody stands where the person may fight by now.
  bool isInReach(PlayerData& person, std::string_view rival);

  /// For makers: the person changes places with whoever stands there, in nobody's way but his.
  void moveTo(PlayerData& person, int place);

  /// The last ten fights of a person, attacks and defences, the newest first.
  std::vector<Fight> reports(const PlayerData& person) const;
  /// Takes from a person all that he keeps of contests which are over, and lets go of their fights. Their ids begin so.
  static void forget(Server& server, PlayerData& person, std::string_view ids);
  /// A fight for others to watch, which moves nobody.
  Fight exhibition(std::string_view attacker, std::string_view defender);
  /// Fought again: {result, reason, winners, statist, records, players: [both sides]}. Null for a sweep, and when it
  /// ends otherwise because the rules have changed since.
  Value replay(const Fight& fight) const;

  /// Lets the neighbours fight for the time that has passed, at most a week, and stops when the budget is spent.
  void poll(std::chrono::microseconds budget = std::chrono::milliseconds(2));
  /// A new season: everybody stands by strength again, people where they would. Towns that send their best choose anew.
  /// One that a wrong date has interrupted goes on where it was left.
  void restart(Value battle, int season);

 private:
  struct Member {
    std::string roleId;
    // Null for people
    const Neighbour* neighbour;
    int place = 0;
    // Of a neighbour: today's strength, and tries an hour.
    double combat = 0, tries = 0;
  };
  struct Standing {
    // The neighbours have fought up to this hour, counted from 1970.
    std::int64_t hour = 0;
    std::int64_t fights = 0;
    // Role ids with a blank between them, "12" for the own neighbour "n12_1"
    std::string order;
    // Whose order it is.
    int season = 0;
    FIELDS(hour, fights, order, season)
    /// The members below hold what it says. An undone request drops this record, and with it their claim to be true.
    mutable bool known = false;
  };
  /// Where a person keeps his part of this contest.
  static std::string keyOf(std::string_view id) { return "contest." + std::string(id); }
  std::string key() const { return keyOf(_rules.id); }
  /// What is stored, with the members below as it says.
  const Standing& load();
  Standing& change();
  void storeOrder();
  void add(std::string_view roleId);
  void newDay();
  void sortByStrength();
  std::vector<ContestSpan> spans(PlayerData& person);
  /// The places that a person may fight for, or in.
  ContestSpan reach(PlayerData& person);
  void playHour(std::int64_t hour);
  /// Once the hour's fights are over. `before` holds where each member stood.
  void tellWhoMoved(const std::vector<int>& before);
  void attack(Member& attacker, std::int64_t hour);
  bool sparesNow(PlayerData& person, std::int64_t hour);
  Value team(std::string_view roleId) const;
  Value defence(std::string_view roleId) const;
  Fight fight(std::string_view attacker, Value attackers, std::string_view defender, BattleSeeds seeds,
              bool watched = false);
  void changePlaces(Fight& fight);
  void exchange(Member& one, Member& other);
  /// What a person keeps of a fight. The fight itself lies on the shelf.
  struct Note {
    std::int64_t number = 0;
    std::string attacker, defender;
    FIELDS(number, attacker, defender)
  };
  void report(const Fight& fight, const std::vector<PlayerData*>& people);

  Neighbours& _town;
  Server& _server;
  Rules _rules;

  Kept<Standing> _kept;
  std::int64_t _day = -1;
  std::vector<Member> _members;
  // Members by place
  std::vector<std::size_t> _order;
  std::unordered_map<std::string, std::size_t> _byId;
  // News that neighbours still have to tell may outlive the contest, and looks here first.
  const std::shared_ptr<const int> _alive = std::make_shared<const int>(0);
};

/// Who fought whom, and all that the fight can be shown from again.
struct ContestFight {
  // Within its contest
  std::int64_t id = 0;
  std::string attacker, defender;
  // Server milliseconds
  std::int64_t time = 0;
  BattleSeeds seeds;
  // By the attacker
  bool won = false;
  // The attacker's
  int before = 0, place = 0;
  // The defender's; after a lost defence it is the attacker's old one.
  int rivalBefore = 0;
  // The teams as they stood; null for a sweep.
  Value attackers, defenders;
  // The rules of its season, as duelBattle takes them.
  Value battle;
  /// Health that was left, of all and of each hero: {role id: {hp, hpMax, heroes: {hero id: 0 to 1}}}
  Value left;
  // All that it can be watched by, from challenge() alone. It is not stored: replay() makes it again from the rest.
  Value records;
  FIELDS(id, attacker, defender, time, seeds, won, before, place, rivalBefore, attackers, defenders, battle, left)
};

/// For a fight that nobody can foretell.
BattleSeeds drawSeeds(World& world);
/// Fights what has its teams, rules and seeds, and notes who won and what was left: for modes whose fights are about
/// more than places. `punish` is as duelBattle takes it. Of a fight that is `watched` the records are kept, too.
void fightOut(World& world, ContestFight& fight, std::string_view punish, bool watched = false);
/// All that it can be watched by; null when it ends otherwise because the rules have changed since.
Value replayFight(World& world, const ContestFight& fight, std::string_view punish);

}  // namespace qel
