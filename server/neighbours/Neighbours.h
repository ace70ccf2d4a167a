#pragma once

#include <cstdint>
#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <set>
#include <string>
#include <string_view>
#include <vector>

#include "common/Value.h"
#include "server/neighbours/Neighbour.h"

namespace qel {

class PlayerData;
class Server;
class World;

/// What lists and cards show of a person or a neighbour.
struct Resident {
  std::string roleId, name, head, headFrame, camp, club, slogan;
  // The model of the hero that `head` shows.
  std::string model;
  int level = 1;
  double combat = 0;
  // True for a neighbour, and the player's card says so.
  bool isNeighbour = false;
};

/// The town's computer players, called neighbours: one set for all modes. Whoever needs rivals, members or ranks asks
/// here, and invents nobody. server.get<Neighbours>() is the only instance.
///
/// People are real players. The functions that take a role id answer for them, too. A neighbour's role id looks like
/// "n12_1"; those of people begin with a digit.
class Neighbours {
 public:
  // How many neighbours each town has.
  static constexpr int kPerTown = 1000;

  explicit Neighbours(Server& server);
  Neighbours(const Neighbours&) = delete;
  Neighbours& operator=(const Neighbours&) = delete;

  static bool isNeighbour(std::string_view roleId) { return roleId.starts_with('n'); }
  /// The role id of a neighbour in this town, or in another one, of which nothing but a seed exists.
  std::string roleId(int number, int town = 0) const;
  static std::string campOf(int number) { return "Group_" + std::to_string((number - 1) % 4 + 1); }
  /// Null for people, and for an id that nobody has.
  const Neighbour* neighbour(std::string_view roleId) const;

  /// What others see of a person or a neighbour. For an unknown id the name is empty.
  Resident resident(std::string_view roleId) const;
  bool online(std::string_view roleId) const;
  /// Somebody's level. With `daysLater`, the level that a neighbour will have then; what people will do nobody knows.
  int level(std::string_view roleId, double daysLater = 0) const;
  /// The combat that all lists show: the sum of somebody's strongest heroes.
  double combat(std::string_view roleId) const;
  /// The combat of a neighbour at a level. Today's level is neighbour.level(floorFixed(age())).
  double combat(const Neighbour& neighbour, double level) const;
  /// One of a neighbour's heroes. `combat` is 0 for a hero that the neighbour doesn't have.
  struct GrownHero {
    std::string id;
    int level = 0, star = 0, quality = 0;
    double combat = 0;
  };
  GrownHero hero(const Neighbour& neighbour, double level, std::string_view heroId) const;
  GrownHero bestHero(const Neighbour& neighbour, double level) const;
  /// Somebody's team in the form of battlePlayerData. `matrix`, a row of "BattleMatrix", is the layout for neighbours,
  /// if it isn't that of `teamType`. With `defends`, a person's team is the one that rivals meet.
  Value team(std::string_view roleId, std::string_view teamType, std::string_view matrix = {},
             bool defends = false) const;

  /// A world with the heroes from which a neighbour picks a team for so many places; null for anybody else.
  std::unique_ptr<World> worldOf(std::string_view roleId, int places) const;

  /// Whether somebody has reached the level that unlocks `function`, a row of "UnlockSystem". Loads no player for it.
  bool canUse(std::string_view roleId, std::string_view function, double daysLater = 0) const;
  /// findOthers() gives up to `count` others who have unlocked `function`: first people who still play, then
  /// neighbours, both with the nearest in combat first. `among` and `fits` tell which of them are wanted. Picked from
  /// the result instead, there might be none on a busy server.
  enum class Among { Everybody, WhoIsHere, Neighbours };
  using Fits = std::function<bool(const std::string& roleId)>;
  std::vector<std::string> findOthers(PlayerData& person, std::string_view function, int count,
                                      Among among = Among::Everybody, const Fits& fits = {}) const;

  /// The chance from 0 to 1 that `combat` wins against `rival`, for fights that nobody watches. With a higher
  /// `sharpness` the stronger one wins more surely; for single combat it is 5.
  static double chance(double combat, double rival, double sharpness = 6.5);

  /// The role ids of neighbours whose names contain `part`, which is in small letters.
  std::vector<std::string> findByName(std::string_view part) const;
  /// When a person was last here, in server milliseconds; 0 for neighbours and for who was never here.
  std::int64_t lastSeen(std::string_view roleId) const;
  /// Whole days since a person was last here; 0 while online.
  int daysAway(std::string_view roleId) const;
  /// The days among daysAway() on which a person could have come. Days on which the server was off, or that only a
  /// wrong date has shown, don't count.
  int daysMissed(std::string_view roleId) const;
  /// True for a person who has missed a week, until he is back. Features offer him to nobody meanwhile.
  bool staysAway(std::string_view roleId) const;

  /// Reports what neighbours may tell in the chat: what happened to one of them, or what a person did for one:
  ///
  ///   town.addNews({.roleId = id, .occasion = "RankUp", .facts = {{"rank", 12}}, .isStillTrue = [=] { return
  ///   isThere(); }});
  struct News {
    // The neighbour who tells it; "" for anybody who is there.
    std::string roleId;
    // A row of "ChatOccasion".
    std::string occasion;
    // Shown names, and beside them the ids: {giant: "Hadrel", giantId: ...}
    Value facts = Value::map();
    // Asked just before the news is told. When it is false, the news is dropped.
    std::function<bool()> isStillTrue = {};
    // The id of the club or camp in whose chat it is told.
    std::string room = {};
    // From when on the news can be told, in server milliseconds. addNews() sets it: what people did is told a little
    // later.
    std::int64_t time = 0;
  };
  void addNews(News news);
  /// What nobody has told yet, the oldest first.
  std::vector<News>& news() { return _news; }
  /// Notes that a neighbour writes in the chat, and so is online for a while.
  void noteSpeaking(std::string_view roleId);
  /// Whether a person came back a moment ago, after some days.
  bool isBack(const PlayerData& person) const;
  /// The hero that came to a neighbour this game day; "" for none.
  std::string joinedToday(const Neighbour& neighbour) const;

  /// A person takes this name, so a neighbour who has it gets another one.
  void freeName(std::string_view name);

  /// A neighbour's club, from 1, as it was before any person came. The neighbours who go on playing longest are in the
  /// first one. clubMembers() has them in the same order.
  int clubOf(const Neighbour& neighbour) const;
  std::vector<std::string> clubMembers(int club) const;
  int clubs() const;
  /// Sets who knows the present name of anybody's club. The clubs begin as clubOf() says, and change as people join.
  void nameClubsBy(std::function<std::string(std::string_view roleId)> clubName) { _clubName = std::move(clubName); }

  /// Days since this town's first one.
  double age() const;
  /// When the town's first day began, in server seconds.
  std::int64_t began() const;

 private:
  struct Town {
    int id = 0;
    std::vector<Neighbour> neighbours;
    std::vector<std::string> names;
    std::vector<int> clubs;
    // The day for which `combats` and `teams` hold.
    std::int64_t day = -1;
    // The combat of each of `neighbours`; -1 when nobody has asked for it yet.
    std::vector<double> combats;
    // Results of team(): each takes a world of its own, and a list of rivals asks for several.
    std::map<std::string, Value> teams;
    // How many of `combats` computeSomeCombats() has worked out.
    int computed = 0;
  };
  Town& town(int id) const;
  /// Forgets yesterday's `combats` and `teams`, because neighbours grow once a day.
  void followDay(Town& town) const;
  // A neighbour's town, and the index in its `neighbours`; null for anybody else.
  std::pair<Town*, int> find(std::string_view roleId) const;
  std::string nameOf(const Neighbour& neighbour, int attempt) const;
  void nameAll(Town& town) const;

  /// All heroes that a neighbour can have at this level, the favourites first. The first ones have the highest levels.
  std::vector<std::string> possibleHeroes(const Neighbour& neighbour, int level) const;
  /// The first `count` of possibleHeroes(), with their levels.
  std::vector<std::pair<std::string, int>> heroes(const Neighbour& neighbour, double level, int count) const;
  Value heroData(std::string_view heroId, int level) const;
  double heroCombat(const std::string& heroId, int level) const;
  double combat(Town& town, int place) const;
  /// Notes that the server runs today, because daysMissed() counts only such days.
  void noteDay();
  void computeSomeCombats();
  int unlockLevel(std::string_view function) const;

  Server& _server;
  std::function<std::string(std::string_view)> _clubName;
  // The parts that neighbours' names are made of.
  std::vector<std::string> _titles, _firsts, _lasts;
  std::vector<News> _news;
  // When neighbours last spoke, and when people came back after some days, in server ms.
  std::map<std::string, std::int64_t, std::less<>> _spoke, _back;
  // People who are known to stay away, and the day for which that holds.
  mutable std::set<std::string, std::less<>> _away;
  mutable std::int64_t _awayOn = 0;
  std::uint64_t _seed = 0;
  // When the town's first day began, in server milliseconds.
  std::int64_t _began = 0;
  mutable std::map<int, Town> _towns;
};

/// The heroes of a team as cards show them, substitutes last: [{pos, id, level, star, quality, combat}].
Value teamCard(const Value& team);

}  // namespace qel
