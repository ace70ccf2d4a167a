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

/// Anybody, as lists, cards and rivals show them.
struct Resident {
  std::string roleId, name, head, headFrame, camp, club, slogan;
  // Of the hero whose head it is.
  std::string model;
  int level = 1;
  double combat = 0;
  // A neighbour, and the card says so.
  bool paper = false;
};

/// The town's computer players, one set for all modes: whoever needs rivals, members or ranks asks here, and invents
/// nobody. server.get<Neighbours>() is the only one.
///
/// People stand in all answers, before neighbours. A neighbour's role id is "n12_1"; those of people begin with a
/// digit.
class Neighbours {
 public:
  static constexpr int kTown = 1000;

  explicit Neighbours(Server& server);
  Neighbours(const Neighbours&) = delete;
  Neighbours& operator=(const Neighbours&) = delete;

  static bool isNeighbour(std::string_view roleId) { return roleId.starts_with('n'); }
  /// Their id in this town, or in another one that exists as a seed only.
  std::string roleId(int number, int town = 0) const;
  static std::string campOf(int number) { return "Group_" + std::to_string((number - 1) % 4 + 1); }
  /// Null for people, and for an id that nobody has.
  const Neighbour* neighbour(std::string_view roleId) const;

  /// An unknown id gives one without a name.
  Resident resident(std::string_view roleId) const;
  bool online(std::string_view roleId) const;
  /// Neighbours grow while days pass; what people will do nobody knows.
  int level(std::string_view roleId, double daysLater = 0) const;
  /// The sum of its heroes, each asked once: what every list shows.
  double combat(std::string_view roleId) const;
  /// What a neighbour has at a level: today's is neighbour.level(floorFixed(age())).
  double combat(const Neighbour& neighbour, double level) const;
  /// One of his own heroes; combat 0 for one that he lacks.
  struct GrownHero {
    std::string id;
    int level = 0, star = 0, quality = 0;
    double combat = 0;
  };
  GrownHero hero(const Neighbour& neighbour, double level, std::string_view heroId) const;
  GrownHero bestHero(const Neighbour& neighbour, double level) const;
  /// What battlePlayerData gives for people. The heroes stand as `matrix`, a row of "BattleMatrix", has room; without
  /// one as the type's own. Of people who defend a place it is the team that rivals meet.
  Value team(std::string_view roleId, std::string_view teamType, std::string_view matrix = {},
             bool defends = false) const;

  /// The heroes among whom a neighbour picks his team for so many places, with all that models know of them; null for
  /// anybody else.
  std::unique_ptr<World> worldOf(std::string_view roleId, int places) const;

  /// Whoever has reached the level of that function of "UnlockSystem": nobody is loaded to learn it.
  bool canUse(std::string_view roleId, std::string_view function, double daysLater = 0) const;
  /// Whom a person may meet where `function` is open: people who still come, then neighbours, each nearest in strength
  /// first. Whoever wants only some of them says so here: picked from the answer, they would be none on a busy server.
  enum class Among { Everybody, WhoIsHere, Neighbours };
  using Fits = std::function<bool(const std::string& roleId)>;
  std::vector<std::string> company(PlayerData& person, std::string_view function, int count,
                                   Among among = Among::Everybody, const Fits& fits = {}) const;

  /// The first one's chance to win, from 0 to 1: reckoned, for what nobody watches. Single combat is less sharp, 5.
  static double chance(double combat, double rival, double sharpness = 6.5);

  /// Whose names hold these small letters.
  std::vector<std::string> named(std::string_view part) const;
  /// Server milliseconds; 0 for neighbours and for who was never here.
  std::int64_t lastSeen(std::string_view roleId) const;
  /// Whole days since a person was last here; 0 while online.
  int daysAway(std::string_view roleId) const;
  /// Those of them on which somebody could have come: a server that was off, or a wrong date, is nobody's fault.
  int daysMissed(std::string_view roleId) const;
  /// A person who has missed a week: nobody counts on him, until he is back.
  bool staysAway(std::string_view roleId) const;

  /// Something happened to a neighbour that he may tell, or a person did something for him:
  ///
  ///   town.happened({.roleId = id, .occasion = "RankUp", .facts = {{"rank", 12}}, .holds = [=] { return still(); }});
  struct News {
    // Of who speaks; "" for whoever is there.
    std::string roleId;
    // A row of "ChatOccasion"
    std::string occasion;
    // Shown names, and beside them the ids: {giant: "Hadrel", giantId: ...}
    Value facts = Value::map();
    // Asked again before it is told.
    std::function<bool()> holds = {};
    // Of a club or camp.
    std::string room = {};
    // Server ms, happened() knows it: what persons did is told a little later.
    std::int64_t time = 0;
  };
  void happened(News news);
  /// What nobody has told yet, the oldest first.
  std::vector<News>& news() { return _news; }
  /// Whoever speaks is here for a while.
  void speaks(std::string_view roleId);
  /// Came back after some days, a moment ago.
  bool isBack(const PlayerData& person) const;
  /// The hero that came to a neighbour this game day; "" for none.
  std::string joinedToday(const Neighbour& neighbour) const;

  /// A person wants to be called that: the neighbour who was finds another name.
  void makeWay(std::string_view name);

  /// The clubs of this town, from 1, as they were before any person came: who stays longest shares the first. The
  /// members stand in the same order.
  int clubOf(const Neighbour& neighbour) const;
  std::vector<std::string> clubMembers(int club) const;
  int clubs() const;
  /// Whoever keeps the clubs knows better by now what anybody's is called.
  void nameClubsBy(std::function<std::string(std::string_view roleId)> clubName) { _clubName = std::move(clubName); }

  /// Days since this town's first one.
  double age() const;
  /// When that was, in server seconds.
  std::int64_t began() const;

 private:
  struct Town {
    int id = 0;
    std::vector<Neighbour> folk;
    std::vector<std::string> names;
    std::vector<int> clubs;
    // The day of which the rest tells.
    std::int64_t day = -1;
    // As strong as each of `folk` is; -1 for whom nobody has asked yet.
    std::vector<double> combats;
    // What team() has given: it takes a world of its own, and whoever looks at his rivals asks for several.
    std::map<std::string, Value> teams;
    // reckonSome() has come so far.
    int reckoned = 0;
  };
  Town& town(int id) const;
  /// They grow once a day.
  void followDay(Town& town) const;
  // A neighbour, by his town and his place in its folk.
  std::pair<Town*, int> find(std::string_view roleId) const;
  std::string nameOf(const Neighbour& neighbour, int attempt) const;
  void nameAll(Town& town) const;

  /// Whom he has, the favourites first; a hero's place in it tells how far it has grown.
  std::vector<std::string> cast(const Neighbour& neighbour, int level) const;
  /// The first `count` of his cast, with their levels.
  std::vector<std::pair<std::string, int>> heroes(const Neighbour& neighbour, double level, int count) const;
  Value heroData(std::string_view heroId, int level) const;
  double heroCombat(const std::string& heroId, int level) const;
  double combat(Town& town, int place) const;
  void noteDay();
  void reckonSome();
  int unlockLevel(std::string_view function) const;

  Server& _server;
  std::function<std::string(std::string_view)> _clubName;
  // Parts of names
  std::vector<std::string> _titles, _firsts, _lasts;
  std::vector<News> _news;
  // When neighbours last spoke, and when people came back after some days, in server ms.
  std::map<std::string, std::int64_t, std::less<>> _spoke, _back;
  // Who is known to stay away, on which day.
  mutable std::set<std::string, std::less<>> _away;
  mutable std::int64_t _awayOn = 0;
  std::uint64_t _seed = 0;
  // Server milliseconds
  std::int64_t _began = 0;
  mutable std::map<int, Town> _towns;
};

/// The heroes of such a team as cards show them, whoever waits on the bench last: [{pos, id, level, star, quality,
/// combat}].
Value teamCard(const Value& team);

}  // namespace qel
