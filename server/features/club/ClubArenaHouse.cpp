/*
 * Runs a weekly contest in which clubs of like strength form leagues and players challenge each
 * other for places in the week's themes. Places become scores, the weighted scores of a player
 * become his sum, and the sums of its players become a club's points. The stored week, the
 * fighters and the lazily built orders are the shared state: requests, a timer, the guessing game
 * and the rankings first bring it up to date. A week must be decided, which freezes ranks and
 * scores, before the next one begins, because beginning pays out what is left and erases fighters
 * and orders.
 */
#include "server/features/club/ClubArenaHouse.h"

#include <algorithm>
#include <set>
#include <utility>

#include "config/ConfigReader.h"
#include "config/Strings.h"
#include "legs/ResetRow.h"
#include "legs/TimeUtil.h"
#include "protocol/arena.h"
#include "protocol/club.h"
#include "protocol/develop.h"
#include "qel/gameplay/arena/model/ArenaSeason.h"
#include "qel/gameplay/club/model/ClubArenaThemeRow.h"
#include "qel/gameplay/condition/model/DeedKind.h"
#include "qel/gameplay/develop/model/Fighter.h"
#include "qel/gameplay/develop/model/GameTypes.h"
#include "qel/gameplay/develop/model/hero/HeroList.h"
#include "qel/gameplay/develop/model/team/BattleMatrixRow.h"
#include "qel/gameplay/develop/model/team/TeamRules.h"
#include "qel/gameplay/reward/model/Reward.h"
#include "server/core/Goods.h"
#include "server/core/Lived.h"
#include "server/core/Mail.h"
#include "server/core/Timing.h"
#include "server/features/arena/ArenaReports.h"
#include "server/features/chat/ChatShares.h"
#include "server/features/club/ClubRequests.h"
#include "server/features/club/ClubStreet.h"
#include "server/neighbours/Neighbours.h"

namespace qel {
namespace {

using namespace protocol::club;
namespace codes = protocol::develop;

// The id of the one week.
constexpr const char* kStored = "now";
// The server's secrets that hold a theme's order of places begin so.
constexpr const char* kOrders = "contest.derby.";
// A player's secrets that say which reports he has seen begin so.
constexpr const char* kRead = "derby.";
// The week to which a player's own part belongs.
constexpr const char* kFollowed = "derbyWeek";
const std::string kPart =
    // {challengeTimes, paidTimes: those of them that were bought, buyChallengeTimes: today, clubRank, extra, league,
    // teams}
    "player.playerClubArena";
// These are built from kPart and must stay below it: globals of one file are initialised in the
// order of their definition, so further up they would read a string that does not exist yet.
const std::string kTimes = kPart + ".challengeTimes", kPaid = kPart + ".paidTimes",
                  kBought = kPart + ".buyChallengeTimes";
/// Numbers of weeks, as Lived.h keeps them.
constexpr const char* kPaidWeeks = "derby.paidWeeks";
// One key for three checks: who may send requests, whom an order takes part for, and which club
// members describe() counts.
constexpr const char* kClubArenaDoor = "ClubArena";
// Orders, shared replays and guessed fights get the same value, so that a fight replayed elsewhere
// follows the same rule.
constexpr const char* kPunish = "Club_PowPunish";
// begin() numbers the leagues from 1, starting with the strongest clubs.
constexpr int kBestLeague = 1;

// Asks whether the tables have the theme, not whether it is played this week. fight() needs the
// stricter answer and looks into themesOf() instead.
bool isTheme(Server& server, const std::string& theme) {
  return server.world().config().find<ClubArenaThemeRow>(theme) != nullptr;
}

// For theme "3" this is "player.playerClubArena.teams.3".
std::string teamPath(const std::string& theme) { return kPart + ".teams." + theme; }

/// The id of a report begins with the theme that it was fought by: "3.17".
std::pair<std::string, std::string> reportOf(std::string_view id) {
  // Only the first dot splits, so "3.17" gives "3" and "17". Without a dot both parts are empty;
  // callers ask isTheme() about the first part before they use it as a row's id.
  const std::size_t dot = id.find('.');
  if (dot == std::string_view::npos) return {};
  return {std::string(id.substr(0, dot)), std::string(id.substr(dot + 1))};
}

}  // namespace

ClubArenaHouse::ClubArenaHouse(Server& server)
    : _server(server), _weeks(server, "derbyWeek"), _fighters(server, "derbyFighter") {
  // The old record has to be moved before a request or the timer can read the stored week, or a
  // new week would begin over it.
  readOldWeek();
  handleRequests();
  server.get<ChatShares>().reports(GameEnvType::kClubArena,
                                   {.show = [this](PlayerData& player, const Value& reportId) -> Value {
                                      // A report's number counts within one order, so both the
                                      // theme from the id and the league of the player's club are
                                      // needed to find it. Without either the answer is an empty
                                      // Value.
                                      const auto [theme, id] = reportOf(reportId.view());
                                      const int league = leagueOf(clubOf(player.roleId()));
                                      if (!league || !isTheme(_server, theme)) return {};
                                      return shownReport(_server, order(league, theme), player, id);
                                    },
                                    .records = [this](const Value& fight) -> Value {
                                      // The fight is rebuilt from the shared value itself and
                                      // needs no order, so it can be shown after begin() has
                                      // cleared the orders.
                                      return replayFight(_server.world(), readFields<ContestFight>(fight),
                                                         kPunish)["records"];
                                    }});
  server.get<GuessBoard>().add(
      GameEnvType::kClubArena,
      {.card = [this] { return guessAmong(); },
       .fight = [this](
                    const std::string& theme, const std::string& attacker,
                    const std::string& defender) { return order(kBestLeague, theme).exhibition(attacker, defender); },
       .punish = kPunish});
  server.get<Ranks>().add(protocol::rank::listKey(protocol::rank::kClubArena),
                          rankingOf(server, [this] { return ranked(); }));
  // Fights that were bought and not used survive the night: with 5 a day and 2 bought ones left,
  // the player starts with 7. The count of purchases is removed, so prices start from the first
  // again.
  resetBy(server, "ClubArena_ChallengeTimes", [this](PlayerData& player) {
    // Without the field timesLeft() already answers with the full day, so there is nothing to
    // store.
    if (player.at(kTimes).isNull()) return;
    player.set(kTimes, timesOfADay() + player.at(kPaid).integer());
    player.remove(kBought);
  });
  server.onEveryRequest([this](PlayerData& player) { follow(player); });
  // The week also has to turn when nobody sends a request, for instance to send the letters on
  // Sunday.
  every(server, "club.derby", 600, 0, [this](std::int64_t) { bringUpToDate(); });
  server.onPoll([this] {
    // It rests until Monday.
    if (stored().decided) return;
    // _orders holds just those that order() has built so far; the call does not build any.
    for (const auto& [key, order] : _orders) order->poll(std::chrono::microseconds(200));
  });
}

// --- the week

/// Once all of it was one secret, {week, decided, leagues, people: {rid: club}}, and the rest stood with the players.
void ClubArenaHouse::readOldWeek() {
  // Looks through the const overload, since the other one hands out a reference for writing.
  const Value old = std::as_const(_server).secret("derby");
  if (old.isNull()) return;
  ClubArenaWeek& week = _weeks.edit(kStored);
  week = readFields<ClubArenaWeek>(old);
  // The old record calls the number "week", so it is set by hand. `unstamped` tells follow() to
  // which week players without a stamp belong; their reports of that week then stay.
  week.number = week.unstamped = old["week"].integer();
  for (const auto& [rid, club] : old["people"].members()) {
    ClubArenaFighter& fighter = _fighters.edit(rid);
    // The club comes from the old list and is set after this line, because the assignment replaces
    // the whole fighter.
    fighter = readFields<ClubArenaFighter>(_server.read(rid, kPart));
    fighter.club = club.text();
  }
  // Emptied, so that the next start returns above and does not write the old week over a newer
  // one.
  _server.secret("derby") = {};
}

// Calculated from the clock alone, so it can be ahead of stored() until bringUpToDate() has run.
ClubArenaHouse::Week ClubArenaHouse::week() const {
  const auto& time = _server.world().get<TimeUtil>();
  constexpr std::int64_t kDay = TimeUtil::kDaySeconds;
  Week week;
  week.number = clubWeekOf(time.dayNumber(time.now()));
  week.begins = time.weekBegins(time.now());
  // Six days after Monday 05:00 is Sunday 05:00; taking off the reset's hours gives the midnight
  // before it. From then until `ends` nobody can fight, but rewards can still be taken.
  week.ends = week.begins + 7 * kDay;
  // Saturday at midnight
  week.decided = week.begins + 6 * kDay - TimeUtil::kResetSeconds;
  return week;
}

// Before the first week this gives an empty one with number 0 and no leagues, so callers need no
// check for null, and bringUpToDate() knows by the 0 that there is nothing to decide.
const ClubArenaWeek& ClubArenaHouse::stored() const {
  static const ClubArenaWeek kNone;
  const ClubArenaWeek* week = _weeks.find(kStored);
  return week ? *week : kNone;
}

RowOf<"ClubArenaSeason"> ClubArenaHouse::seasonOf(std::int64_t week) const {
  ConfigReader& config = _server.world().config();
  const std::vector<std::string>& seasons = config.getKeysOfTable("ClubArenaSeason");
  // With 4 seasons, week 10 takes the one at index 2. The table needs at least one row and the
  // number must not be negative, because it becomes unsigned before the remainder is taken.
  return config.row<"ClubArenaSeason">(seasons[static_cast<std::size_t>(week) % seasons.size()]);
}

/// A week may name a theme twice, or one that the tables no longer have.
std::vector<std::string> ClubArenaHouse::themesOf(std::int64_t week) const {
  // The first mention of a theme keeps its position. If one stayed in twice, resultsOf() would
  // count the same place twice, with two weights.
  std::vector<std::string> themes;
  for (const Value& one : seasonOf(week)["Themes"].items())
    if (std::string id = one.text(); isTheme(_server, id) && std::ranges::find(themes, id) == themes.end())
      themes.push_back(std::move(id));
  return themes;
}

// Does nothing while the week stands, so it can be called before each request.
void ClubArenaHouse::bringUpToDate() {
  const Week week = this->week();
  // Compared for being different, not greater, so a clock that was set back begins a week too. The
  // old week is decided first: begin() pays by the ranks and scores that decide() fixes.
  if (const std::int64_t before = stored().number; before != week.number) {
    // The server was off on Sunday.
    if (before && !stored().decided) decide();
    begin(week.number);
  }
  // Also true right after begin() when the server starts on a Sunday; the new week is then decided
  // at once.
  if (_server.world().get<TimeUtil>().now() >= week.decided && !stored().decided) decide();
}

/// Clubs of like strength meet. What somebody has left of the last week comes by letter.
void ClubArenaHouse::begin(std::int64_t number) {
  // waiting() reads the fighter, the stored week and its season. The letters must therefore be
  // written before the fighter is erased and before the stored week is replaced further down.
  for (const std::string& rid : _fighters.ids()) {
    const ClubArenaFighter& one = *_fighters.find(rid);
    std::vector<Rewards> left;
    for (const std::string& reward : waiting(rid))
      left.push_back(_server.world().get<RewardSystem>().getContent(reward));
    if (!left.empty())
      sendMail(_server, rid, "Mail_ClubArena_Season",
               Value::map({{"clubName", _server.get<Clubs>().nameOf(one.club)}, {"rank", one.clubRank}}),
               writeFields(RewardSystem::mergeRewards(left)));
    _fighters.erase(rid);
  }
  // All places are open again.
  _orders.clear();
  // Clearing _orders removes the objects; their places lie in these secrets, and an order built
  // anew would otherwise find last week's.
  for (const std::string& order : _server.secretKeys(kOrders)) _server.secret(order) = {};

  const Value& rules = _server.world().config().constant("ClubArena_League");
  auto clubs = _server.get<ClubStreet>().strengths(static_cast<std::size_t>(rules["members"].integer(5)));
  // Stable, so clubs of equal strength stay in the order in which they were given.
  std::ranges::stable_sort(clubs, [](const auto& a, const auto& b) { return a.first > b.first; });
  // At least 1, because the loop below divides by it.
  const auto size = static_cast<std::size_t>(std::max<std::int64_t>(rules["clubs"].integer(8), 1));
  ClubArenaWeek& week = _weeks.edit(kStored);
  // The assignment resets all other fields, including `decided` and the leagues, so `unstamped`
  // has to be carried over by name.
  week = {.number = number, .unstamped = week.unstamped};
  // With 8 clubs to a league, 20 clubs give leagues 1 and 2 with 8 each, and league 3 with the
  // last 4.
  for (std::size_t i = 0; i < clubs.size(); ++i) week.leagues[clubs[i].second] = static_cast<int>(i / size) + 1;
  // Reads the leagues and the number from the stored week, so it has to come after they are filled
  // in.
  tellThemes();
  followAll();
}

/// Clubs with people in them read what this week asks of them.
void ClubArenaHouse::tellThemes() const {
  ConfigReader& config = _server.world().config();
  std::string themes;
  for (const std::string& theme : themesOf(stored().number))
    themes += (themes.empty() ? "" : ", ") + _server.world().strings().get(config.row<ClubArenaThemeRow>(theme).name);
  auto& clubs = _server.get<Clubs>();
  for (const auto& [id, league] : stored().leagues) {
    if (clubs.people(id).empty()) continue;
    // A copy: note() writes into it, and without keep() the news would be lost.
    Club club = *clubs.read(id);
    clubs.note(club, "Club_News_Derby", Value::map({{"themes", themes}}));
    clubs.keep(club);
  }
}

/// Places in the themes are paid at once, those of the clubs lie in the box.
void ClubArenaHouse::decide() {
  // If a week is decided a second time, ranks and scores are calculated again, but the letters are
  // not sent again.
  const std::int64_t number = stored().number;
  // On a wrong date, before it was over.
  const bool isPaid = livedUpTo(std::as_const(_server).secret(kPaidWeeks), number, 0) >= number;
  if (!isPaid) markLived(_server.secret(kPaidWeeks), number);
  // Keeps one table for each league that has a fighter, so that it is calculated once and serves
  // the news to leaders at the end as well.
  std::map<int, std::vector<ClubArena::Club>> tables;
  for (const std::string& rid : _fighters.ids()) {
    ClubArenaFighter& fighter = _fighters.edit(rid);
    const int league = leagueOf(fighter.club);
    // Without a league there are no places to pay, and rank and score stay as they are.
    if (!league) continue;
    for (const Result& one : resultsOf(rid, league))
      if (const std::string reward = rankRewardOf(_server.world(), storedSeason()["ThemeRankReward"], one.place);
          !reward.empty() && !isPaid)
        sendMail(_server, rid, "Mail_ClubArena_Theme", Value::map({{"themeId", one.theme}, {"rank", one.place}}),
                 reward);
    if (!tables.contains(league)) tables[league] = table(league);
    for (const ClubArena::Club& one : tables[league])
      if (one.clubId == fighter.club) fighter.clubRank = one.rank;
    // Stored because waiting() stops calculating the sum once the week is decided. Later changes
    // of the orders then no longer touch the reward.
    fighter.score = sumOf(rid, league);
  }
  // Set after the loop: from here on waiting() trusts clubRank and score of each fighter, which
  // have to be filled in by then.
  _weeks.edit(kStored).decided = true;
  // Has to follow the edit above, so that players who are online see their club's rank now.
  followAll();
  // Leaders who are neighbours hear of their club's rank. Leagues without a fighter have no table
  // here and bring no news.
  for (const auto& [league, clubs] : tables)
    for (const ClubArena::Club& one : clubs)
      if (const std::string leader = _server.get<Clubs>().leaderOf(one.clubId); Neighbours::isNeighbour(leader))
        _server.get<Neighbours>().happened({.roleId = leader,
                                            .occasion = "Season_Derby",
                                            .facts = Value::map({{"club", one.clubName}, {"rank", one.rank}})});
}

// Makes the player's own part agree with the stored week. It runs at each request and again after
// changes of the week, so a second run has to leave nothing new to do.
void ClubArenaHouse::follow(PlayerData& player) {
  const std::int64_t now = stored().number;
  // A copy, because the stamp is overwritten before it is compared again. A player without a stamp
  // counts as one of week `unstamped`: if that is 40 and the stored week is 40 too, his reports
  // stay; in week 41 they go.
  if (const Value before = std::as_const(player).secret(kFollowed); before.integer() != now) {
    player.secret(kFollowed) = now;
    // The week's fights are numbered anew: under such a number nobody may find one of the last.
    if (before.integer(stored().unstamped) != now)
      for (const char* beginning : {kOrders, kRead})
        for (const std::string& old : player.secretKeys(beginning)) player.secret(old) = {};
    // Once they stood here.
    for (const char* old : {".steps", ".score"}) player.remove(kPart + old);
  }
  const ClubArenaFighter* fighter = _fighters.find(player.roleId());
  // Zero is stored as no field at all.
  const auto tell = [&](const char* field, std::int64_t value) {
    if (value)
      player.set(kPart + field, value);
    else if (player.at(kPart + field).present())
      // To remove nothing would be a change to store, at every request.
      player.remove(kPart + field);
  };
  // Without a fighter the rank and the flag are removed, which clears last week's values on
  // Monday.
  tell(".clubRank", fighter ? fighter->clubRank : 0);
  tell(".extra", fighter && fighter->extra);
  tell(".league", leagueOf(clubOf(player.roleId())));
}

/// Those who are here; the others when they are back.
void ClubArenaHouse::followAll() {
  _server.forEverybody([this](PlayerData& player) { follow(player); });
}

// --- who fights whom

int ClubArenaHouse::leagueOf(std::string_view clubId) const {
  // 0 stands for no league, so callers can test the result as a condition.
  const auto found = stored().leagues.find(std::string(clubId));
  return found == stored().leagues.end() ? 0 : found->second;
}

std::vector<std::string> ClubArenaHouse::clubsOf(int league) const {
  std::vector<std::string> clubs;
  for (const auto& [id, number] : stored().leagues)
    if (number == league) clubs.push_back(id);
  return clubs;
}

// Whoever has fought stays with that club until begin() erases the fighters: after a fight for
// club A on Tuesday and a move to club B on Wednesday, the answer is still A.
std::string ClubArenaHouse::clubOf(std::string_view roleId) const {
  const ClubArenaFighter* fighter = _fighters.find(roleId);
  return fighter ? fighter->club : _server.get<Clubs>().clubOf(roleId);
}

// Built at first use and kept until begin() clears them all, so a reference must not be held
// across a change of week.
Contest& ClubArenaHouse::order(int league, const std::string& theme) {
  const std::string key = std::to_string(league) + "." + theme;
  // Inserts an empty pointer for a new key; being a reference, it also puts the new object into
  // the map below.
  std::unique_ptr<Contest>& order = _orders[key];
  if (order) return *order;
  Value battle = _server.world().config().row<"ClubArenaTheme">(theme);
  // The order fights by the theme's row, but with PlayerAiRules in the place of AiRules.
  battle.set("AiRules", battle["PlayerAiRules"]);
  // The id has to go on beginning with "derby.", because begin() and follow() find the week's
  // secrets by the prefixes kOrders and kRead.
  order = std::make_unique<Contest>(
      _server,
      Contest::Rules{
          .id = "derby." + key,
          .function = kClubArenaDoor,
          .teamType = std::string(TeamType::kClubArena),
          .battle = battle,
          .punish = kPunish,
          .belongs = [this,
                      league](std::string_view rid) { return leagueOf(_server.get<Clubs>().clubOf(rid)) == league; },
          .team =
              [this, theme](std::string_view rid) {
                // This player may not have sent a request since Monday. Following first clears
                // last week's reports, whose numbers this week uses again.
                if (PlayerData* person = Neighbours::isNeighbour(rid) ? nullptr : _server.player(rid)) follow(*person);
                return teamOf(rid, theme);
              },
          // Two of one club would only change places. One that is left over in its league fights itself.
          .spares =
              [this, league](std::string_view person, std::string_view rival) {
                return clubOf(person) == clubOf(rival) && clubsOf(league).size() > 1;
              },
          .attacked = [](PlayerData& defender,
                         const ContestFight&) { defender.set(kPart + ".hasNewBattleReport", true); },
          .news = "Derby"});
  return *order;
}

/// Whom the theme takes: those whom the player has chosen, else the strongest.
std::vector<std::string> ClubArenaHouse::heroesOf(World& world, const std::string& theme, const Value& chosen) const {
  const ClubArenaThemeRow& row = world.config().row<ClubArenaThemeRow>(theme);
  const BattleMatrixRow& layout = world.config().row<BattleMatrixRow>(row.battleMatrix);
  // Substitutes count too: 5 places and 1 substitute make room for 6.
  const auto room = static_cast<std::size_t>(layout.room() + layout.substitution);
  // Keeps the chosen order and drops heroes whom the player lacks, whom the theme does not admit,
  // who come twice or who find no room. An empty result leaves the choice to teamOf().
  std::vector<std::string> heroes;
  for (const Value& hero : chosen.items())
    if (const std::string id = hero.text(); heroes.size() < room && world.get<HeroList>().getHeroById(id) &&
                                            isAllowedIn(world, row, id) &&
                                            std::ranges::find(heroes, id) == heroes.end())
      heroes.push_back(id);
  return heroes;
}

Value ClubArenaHouse::teamOf(std::string_view roleId, const std::string& theme) const {
  const ClubArenaThemeRow& row = _server.world().config().row<ClubArenaThemeRow>(theme);
  const BattleMatrixRow& layout = _server.world().config().row<BattleMatrixRow>(row.battleMatrix);
  PlayerData* person = Neighbours::isNeighbour(roleId) ? nullptr : _server.player(roleId);
  // A neighbour has no stored heroes to read; a world is made for him, with as many as the layout
  // can use. It has to stay alive to the end, since `world` refers into it.
  const auto paper =
      person ? nullptr : _server.get<Neighbours>().worldOf(roleId, layout.places() + layout.substitution);
  // An id that is neither a player nor a neighbour has no team.
  if (!person && !paper) return {};
  World& world = person ? person->world() : *paper;
  const std::vector<std::string> chosen =
      person ? heroesOf(world, theme, person->at(teamPath(theme))) : std::vector<std::string>();
  // All others stay at home.
  Team::Places home;
  // strongest() is told whom to leave out, so the choice is turned round: of heroes a, b, c and d
  // with a and b chosen, c and d go home under the numbers 1 and 2. Without a choice just those
  // whom the theme bars stay out.
  for (const auto& [id, hero] : world.get<HeroList>().getHeros())
    if (!isAllowedIn(world, row, id) || (!chosen.empty() && std::ranges::find(chosen, id) == chosen.end()))
      home[static_cast<int>(home.size()) + 1] = id;
  Team without;
  without.setSupport(std::move(home));
  // Arranges whoever remains by its own rules; the order in which the player chose them has no
  // effect.
  const Team team = TeamRules(world).strongest(layout, layout.substitution, without);
  return battlePlayerData(world, team, GameEnvType::kClubArena);
}

int ClubArenaHouse::placeOf(const std::string& roleId, const std::string& theme) {
  const int league = leagueOf(_server.get<Clubs>().clubOf(roleId));
  return league ? order(league, theme).placeOf(roleId) : 0;
}

double ClubArenaHouse::strengthOf(const std::string& roleId, const std::string& theme) {
  // A real player can change his team at any moment, so his strength is calculated anew at each
  // call.
  if (!Neighbours::isNeighbour(roleId)) return teamOf(roleId, theme)["combat"].number();
  const std::int64_t today = _server.get<Clubs>().today();
  // Stores today and compares the day before it in one step, so the remembered strengths are
  // dropped at the first call of a new day.
  if (std::exchange(_strengthsOf, today) != today) _strengths.clear();
  // The theme belongs to the key because the same neighbour fields another team in each. The 0 is
  // replaced at once if the entry is new.
  const auto [known, isNew] = _strengths.emplace(theme + "." + roleId, 0);
  if (isNew) known->second = teamOf(roleId, theme)["combat"].number();
  return known->second;
}

GuessBoard::Scene::Card ClubArenaHouse::guessAmong() {
  constexpr int kKnown = 16;
  // The guessing game calls this outside the club arena's own requests, so the week may not be up
  // to date yet.
  bringUpToDate();
  const std::vector<std::string> themes = themesOf(week().number);
  const auto day = static_cast<std::size_t>(_server.get<Clubs>().today());
  GuessBoard::Scene::Card card;
  if (themes.empty()) return card;
  // With three themes, day 10 takes index 1 and day 11 index 2.
  card.theme = themes[day % themes.size()];
  for (const std::string& rid : order(kBestLeague, card.theme).places(1, kKnown))
    card.fighters.push_back({rid, strengthOf(rid, card.theme)});
  return card;
}

// --- points

int ClubArenaHouse::scoreOf(int place) const {
  // Needed because a missing place, 0, would otherwise pass as better than the first step.
  if (place < 1) return 0;
  // The steps have to rise by rank, since the first that fits wins. With steps for ranks 1, 3 and
  // 10, place 2 gets the score of rank 3, and place 11 gets 0.
  for (const Value& step : _server.world().config().constant("ClubArena_RankScore").items())
    if (place <= step["rank"].integer()) return step["score"].asInt();
  return 0;
}

// Themes in which the player has no place are left out and use up no weight. League 0 gives an
// empty list without building an order.
std::vector<ClubArenaHouse::Result> ClubArenaHouse::resultsOf(std::string_view roleId, int league) {
  std::vector<Result> results;
  for (const std::string& theme : themesOf(stored().number))
    if (const int place = league ? order(league, theme).placeOf(roleId) : 0; place > 0)
      results.push_back({theme, place, scoreOf(place), 0});
  return weighed(std::move(results));
}

std::vector<ClubArenaHouse::Result> ClubArenaHouse::weighed(std::vector<Result> results) const {
  // Weights go by the position after sorting, not by theme. With weights 1 and 0.5, scores of 80
  // and 100 count as 100 and 40, together 140. A changed score can change the positions, so
  // gainOf() has to weigh again.
  std::ranges::stable_sort(results, [](const Result& a, const Result& b) { return a.score > b.score; });
  const auto season = storedSeason();
  for (std::size_t i = 0; i < results.size(); ++i) results[i].weight = season["ScoreWeight"].at(i).number();
  return results;
}

std::int64_t ClubArenaHouse::sumOf(const std::vector<Result>& results) {
  double sum = 0;
  for (const Result& one : results) sum += one.score * one.weight;
  // Cut once at the end: 12.5 and 12.5 give 25, while cutting each would give 24.
  return static_cast<std::int64_t>(sum);
}

std::vector<ClubArena::Club> ClubArenaHouse::table(int league) {
  const auto& clubs = _server.get<Clubs>();
  std::map<std::string, std::int64_t> scores;
  // Each club starts at 0, so it has a row and a rank even if none of its players has a place.
  for (const std::string& id : clubsOf(league))
    // Others have closed since Monday.
    if (!clubs.nameOf(id).empty()) scores[id] = 0;
  // A player stands in several themes, but sumOf() already covers them together, so he may be
  // counted once only.
  std::map<std::string, bool> seen;
  for (const std::string& theme : themesOf(stored().number)) {
    Contest& order = this->order(league, theme);
    for (const std::string& rid : order.places(1, order.size())) {
      if (std::exchange(seen[rid], true)) continue;
      const ClubArenaFighter* fighter = _fighters.find(rid);
      const std::string club = fighter ? fighter->club : clubs.clubOf(rid);
      // Players whose club has closed or belongs to another league find no entry here and bring
      // nobody points.
      if (const auto found = scores.find(club); found != scores.end()) found->second += sumOf(rid, league);
    }
  }
  std::vector<ClubArena::Club> table;
  for (const auto& [id, score] : scores)
    table.push_back({.clubId = id, .clubName = clubs.nameOf(id), .icon = clubs.iconOf(id), .score = score});
  // Equal scores stay in the order of club ids, and each club still gets a rank of its own.
  std::ranges::stable_sort(table, [](const auto& a, const auto& b) { return a.score > b.score; });
  for (std::size_t i = 0; i < table.size(); ++i) table[i].rank = static_cast<int>(i) + 1;
  return table;
}

std::vector<std::pair<std::int64_t, std::string>> ClubArenaHouse::ranked() {
  bringUpToDate();
  std::set<int> leagues;
  // A league in which no real player has fought is left out of this ranking.
  for (const std::string& rid : _fighters.ids()) leagues.insert(leagueOf(_fighters.find(rid)->club));
  std::vector<std::pair<std::int64_t, std::string>> clubs;
  for (const int league : leagues)
    for (const ClubArena::Club& one : table(league)) clubs.emplace_back(one.score, one.clubId);
  // Leagues mix here: a club of league 2 with more points stands above one of league 1.
  std::ranges::stable_sort(clubs, [](const auto& a, const auto& b) { return a.first > b.first; });
  return clubs;
}

// --- the player

std::int64_t ClubArenaHouse::timesOfADay() const {
  return _server.world().config().row<ResetRow>("ClubArena_ChallengeTimes").beginsWith();
}

std::int64_t ClubArenaHouse::timesLeft(const PlayerData& player) const {
  // The field first appears with a fight or a purchase; until then the whole day's number is left.
  const Value& left = player.at(kTimes);
  return left.isNull() ? timesOfADay() : left.integer();
}

int ClubArenaHouse::whyNot(const PlayerData& player) const {
  if (!leagueOf(clubOf(player.roleId()))) return kNotInClubArena;
  // Goes by the clock and not by the stored flag, so fights stop at midnight even if the week has
  // not been decided yet.
  return _server.world().get<TimeUtil>().now() >= week().decided ? int(kClubArenaOver) : 0;
}

int ClubArenaHouse::admit(PlayerData& player) {
  if (const int code = refuseLocked(player, kClubArenaDoor)) return code;
  // The request may just have begun or ended a week, and the handler reads the player's part next.
  follow(player);
  // Someone who left his club after a fight still gets in, because clubOf() keeps naming it. A
  // club without a league gets in as well and sees the themes only.
  return clubOf(player.roleId()).empty() ? int(kClubGone) : 0;
}

Value ClubArenaHouse::describe(PlayerData& player, const std::string& otherRivals) {
  const Week week = this->week();
  const std::string id = clubOf(player.roleId());
  const int league = leagueOf(id);
  ClubArena arena;
  const auto season = seasonOf(week.number);
  arena.season = season["Id"].text();
  const bool fights = _server.world().get<TimeUtil>().now() < week.decided;
  arena.state = fights ? ClubArenaSeasonType::kFight : ClubArenaSeasonType::kEnded;
  // The moment of the next change: the end of the fights, or Monday once they are over.
  arena.stateChangeTime = fights ? week.decided : week.ends;
  arena.takesPart = league > 0;
  arena.challengeTimes = static_cast<int>(timesLeft(player));
  arena.buyTimes = player.at(kBought).asInt();
  const auto& town = _server.get<Neighbours>();
  // Counts the members for whom the club arena is open; a club that can no longer be read leaves
  // the number as it was.
  if (const auto club = _server.get<Clubs>().read(id))
    for (const auto& [rid, member] : club->members) arena.members += town.canUse(rid, kClubArenaDoor);
  if (!league) {
    // What the others play, for whoever wonders what a Derby is.
    for (const std::string& theme : themesOf(week.number)) arena.themes.push_back({.id = theme});
    return writeFields(arena);
  }
  // Whoever looks in takes part, from the last place on: points and flags below count that already.
  if (fights)
    for (const std::string& theme : themesOf(week.number)) order(league, theme).enter(player);

  arena.clubs = table(league);
  for (const ClubArena::Club& one : arena.clubs)
    if (one.clubId == id) arena.clubRank = one.rank;
  arena.totalScore = sumOf(player.roleId(), league);
  arena.hasFought = _fighters.find(player.roleId()) != nullptr;
  int steps = 0;
  // `steps` receives the steps reached, never fewer than those already taken; it stays 0 for
  // someone who has not fought.
  const bool waits = !waiting(player.roleId(), &steps).empty();
  if (const ClubArenaFighter* fighter = _fighters.find(player.roleId())) arena.stepsTaken = fighter->steps;
  arena.canTakeReward = steps > arena.stepsTaken;
  // Shown when nothing but the reward for the club's place is left. If steps are open too, the
  // first flag covers both, as takeBox() gives them together.
  arena.canTakeExtraReward = waits && !arena.canTakeReward;
  arena.rewardFull = arena.stepsTaken >= static_cast<int>(season["StageNeedScore"].size());

  for (const std::string& theme : themesOf(week.number)) {
    ClubArenaThemeRecord record = describeTheme(player, theme, league);
    // Only the theme that was asked for gets other rivals. gainOf() searches this list, so it has
    // to be filled first; after the fights it stays empty and the gain is 0.
    if (fights) record.matchRivals = rivalsOf(player, theme, league, theme == otherRivals);
    record.gain = gainOf(player.roleId(), record, league);
    arena.themes.push_back(std::move(record));
  }
  return writeFields(arena);
}

ClubArenaThemeRecord ClubArenaHouse::describeTheme(const PlayerData& player, const std::string& theme, int league) {
  ClubArenaThemeRecord record;
  record.id = theme;
  record.rank = order(league, theme).placeOf(player.roleId());
  record.score = scoreOf(record.rank);
  // Strength and heroes are taken from one team, so that they agree with each other.
  const Value team = teamOf(player.roleId(), theme);
  record.combat = team["combat"].number();
  const Value card = teamCard(team);
  for (const Value& hero : card.items()) record.heroes.push_back(hero["id"].text());
  return record;
}

std::vector<ClubArenaThemeRecord::Rival> ClubArenaHouse::rivalsOf(PlayerData& player, const std::string& theme,
                                                                  int league, bool others) {
  std::vector<ClubArenaThemeRecord::Rival> rivals;
  for (const Contest::Rival& rival : order(league, theme).rivals(player, others)) {
    // Strength comes from strengthOf(), which uses the same measure as the player's own record;
    // gainOf() compares the two.
    const Resident who = _server.get<Neighbours>().resident(rival.roleId);
    rivals.push_back({.rid = who.roleId,
                      .nickname = who.name,
                      .headImg = who.head,
                      .hero = who.model,
                      .clubName = who.club,
                      .place = rival.place,
                      .level = who.level,
                      .combat = strengthOf(rival.roleId, theme)});
  }
  return rivals;
}

int ClubArenaHouse::gainOf(const std::string& rid, const ClubArenaThemeRecord& theme, int league) {
  // Takes the first in the list who stands higher and whom the player beats with a chance of at
  // least one half. Someone without a place has rank 0, so no rival stands above him.
  const auto rival = std::ranges::find_if(theme.matchRivals, [&](const ClubArenaThemeRecord::Rival& one) {
    return one.place < theme.rank && Neighbours::chance(theme.combat, one.combat) >= 0.5;
  });
  if (rival == theme.matchRivals.end()) return 0;
  // Works out the sum as if the rival's place were already won. With weights 1 and 0.5, scores of
  // 100 and 50 make 125; if the 50 becomes 80, they make 140 and the gain is 15.
  std::vector<Result> then = resultsOf(rid, league);
  for (Result& result : then)
    if (result.theme == theme.id) result.score = scoreOf(rival->place);
  return static_cast<int>(std::max<std::int64_t>(sumOf(weighed(std::move(then))) - sumOf(rid, league), 0));
}

AnswerTo<ClubArenaFought> ClubArenaHouse::fight(PlayerData& player, const ClubArenaRival& asked) {
  // Has to be read before the fighter is created below: from then on clubOf() answers from that
  // entry, whose club would still be missing.
  const std::string club = clubOf(player.roleId());
  const std::vector<std::string> themes = themesOf(week().number);
  if (std::ranges::find(themes, asked.themeId) == themes.end()) return codes::kBadRequest;
  if (const int code = whyNot(player)) return code;
  const std::int64_t times = timesLeft(player);
  if (times < 1) return codes::kNoTimesLeft;
  Contest& order = this->order(leagueOf(club), asked.themeId);
  // The player chose by the ranking on his screen. If the rival has moved since, the fight would
  // be for another place than the one shown.
  if (order.placeOf(asked.rid) != asked.place) return kRivalMoved;
  // Can still fail, so neither a try nor the fighter's entry is touched before it has succeeded.
  const auto fought = order.challenge(player, asked.rid);
  if (!fought) return kRivalMoved;
  // With 7 left, 2 of them bought, this leaves 6 and both bought ones stay. With 2 left, both
  // bought, one of each goes. The bought number thus does not exceed what is left.
  player.set(kTimes, times - 1);
  // The day's own go first.
  if (player.at(kPaid).integer() >= times) player.set(kPaid, times - 1);
  // Binds the player to this club for the rest of the week and lets him earn rewards.
  _fighters.edit(player.roleId()).club = club;
  player.did({DeedKind::kArena, 1, {"clubArena"}});
  const Value& prizes = _server.world().config().constant("ClubArena_Rewards");
  const Value rewards = give(player, (fought->won ? prizes["win"] : prizes["lose"]).view());
  const Value records = order.replay(*fought)["records"];
  // Described last, so the answer already has the new places, the points and one try fewer.
  return ClubArenaFought{writeFields(ArenaFight{arenaReport(_server, *fought, "playerClubArena"), records}), rewards,
                         describe(player)};
}

// Leaves `steps` untouched for someone who has not fought, so callers set it to 0 first.
std::vector<std::string> ClubArenaHouse::waiting(const std::string& rid, int* steps) {
  std::vector<std::string> rewards;
  const ClubArenaFighter* fighter = _fighters.find(rid);
  // Who has not fought has earned nothing.
  if (!fighter) return rewards;
  const bool decided = stored().decided;
  const Value &season = storedSeason(), &needed = season["StageNeedScore"], &prize = season["StageTimeReward"].at(0);
  // During the week the sum follows the present places; afterwards the one fixed by decide()
  // counts.
  const std::int64_t score = decided ? fighter->score : sumOf(rid, leagueOf(fighter->club));
  const auto taken = static_cast<std::size_t>(fighter->steps);
  // The needed scores have to rise. With 100, 200 and 300 needed, a score of 250 reaches 2 steps;
  // if 1 was taken, the loop below pays the second alone.
  std::size_t reached = 0;
  while (reached < needed.size() && score >= needed.at(reached).integer()) ++reached;
  // A player can lose places after taking rewards, and his score then falls. Without the maximum
  // takeBox() would store fewer steps and pay them again later.
  if (steps) *steps = static_cast<int>(std::max(reached, taken));
  // A step worth 3 puts the same reward into the list three times; callers merge them. Nothing is
  // added when the score has fallen below the steps taken.
  for (std::size_t step = taken; step < reached; ++step)
    for (std::int64_t i = 0; i < prize["amount"].at(step).integer(1); ++i) rewards.push_back(prize["reward"].text());
  if (decided && fighter->clubRank > 0 && !fighter->extra)
    if (const std::string reward = rankRewardOf(_server.world(), season["SeasonRankReward"], fighter->clubRank);
        !reward.empty())
      rewards.push_back(reward);
  return rewards;
}

AnswerTo<ClubArenaBox> ClubArenaHouse::takeBox(PlayerData& player) {
  int steps = 0;
  const std::vector<std::string> rewards = waiting(player.roleId(), &steps);
  if (rewards.empty()) return codes::kAlreadyDone;
  std::vector<Rewards> all;
  for (const std::string& reward : rewards) all.push_back(_server.world().get<RewardSystem>().getContent(reward));
  // A reward can only be waiting for someone who has fought, so this does not create a new
  // fighter.
  ClubArenaFighter& fighter = _fighters.edit(player.roleId());
  fighter.steps = steps;
  // A box taken during the week leaves this false, so the reward for the club's place can still be
  // taken once the week is decided.
  fighter.extra = stored().decided;
  follow(player);
  const Value given = give(player, writeFields(RewardSystem::mergeRewards(all)));
  return ClubArenaBox{given, describe(player)};
}

AnswerTo<ClubArenaNow> ClubArenaHouse::buyTimes(PlayerData& player) {
  // He could not use it.
  if (const int code = whyNot(player)) return code;
  const int bought = player.at(kBought).asInt();
  // The price depends on how many were bought today; none means that the day's purchases are used
  // up.
  const Value& price = priceOfClubArenaTry(_server.world(), bought);
  if (price.isNull()) return codes::kNoTimesLeft;
  // Comes before the changes below, so a player who cannot pay gets nothing.
  if (const int code = spend(player, {{std::string(CurrencyIdKind::kDiamond), price.integer()}})) return code;
  player.set(kBought, bought + 1);
  // Asks timesLeft() and not the field, which may be missing: with 5 a day and no fight yet, the
  // first purchase has to give 6, not 1.
  player.set(kTimes, timesLeft(player) + 1);
  // Must grow together with the tries: fight() and the daily reset tell bought ones from free ones
  // by it.
  player.add(kPaid, 1);
  return ClubArenaNow{describe(player)};
}

// --- teams and reports

AnswerTo<ClubArenaNow> ClubArenaHouse::saveTeam(PlayerData& player, const ClubArenaTeam& asked) {
  const Value chosen = writeFields(asked.heroes);
  // heroesOf() drops whatever does not fit, so any difference from the request means a hero was
  // not allowed. A team may be saved for a theme that is not played this week.
  if (!isTheme(_server, asked.themeId) || chosen.empty() ||
      heroesOf(player.world(), asked.themeId, chosen) != asked.heroes)
    return codes::kBadRequest;
  player.set(teamPath(asked.themeId), chosen);
  return ClubArenaNow{describe(player)};
}

ClubArenaScores ClubArenaHouse::scores(const PlayerData& player) {
  ClubArenaScores scores;
  // The weights depend on the order of results, so the list goes out as sorted, the best first.
  for (const Result& one : resultsOf(player.roleId(), leagueOf(clubOf(player.roleId()))))
    scores.details.push_back({one.theme, one.place, one.score, one.weight});
  return scores;
}

/// Of all themes, the newest first.
ClubArenaReports ClubArenaHouse::reports(PlayerData& player) {
  std::vector<ArenaReport> all;
  if (const int league = leagueOf(clubOf(player.roleId())))
    for (const std::string& theme : themesOf(week().number))
      for (ArenaReport& report : arenaReports(_server, order(league, theme), player, "playerClubArena").own) {
        // Numbers repeat between themes. With the theme in front, 17 becomes "3.17", which
        // replay() can split again.
        report.reportId = theme + "." + report.reportId;
        // Ids of themes have to be numbers, since std::stoi throws on other text.
        report.attacker.stage = report.defender.stage = std::stoi(theme);
        // Rivals stand on the boards.
        report.inReach = false;
        all.push_back(std::move(report));
      }
  // Each theme brought its own list, so they have to be sorted together by time.
  std::ranges::stable_sort(all, [](const auto& a, const auto& b) { return a.time > b.time; });
  // The orders set this mark when the player is attacked; opening the list takes it away.
  player.remove(kPart + ".hasNewBattleReport");
  return {writeFields(all)};
}

AnswerTo<ClubArenaReplay> ClubArenaHouse::replay(PlayerData& player, const OfReport& asked) {
  const auto [theme, id] = reportOf(asked.reportId);
  if (!isTheme(_server, theme)) return codes::kBadRequest;
  const int league = leagueOf(clubOf(player.roleId()));
  // Looks in the order of the player's present league, and builds none if he has no league.
  const auto fight = league ? findReport(_server, order(league, theme), player, id) : std::nullopt;
  // The list was opened last week.
  if (!fight) return protocol::arena::kFightForgotten;
  const Value records = order(league, theme).replay(*fight)["records"];
  return ClubArenaReplay{writeFields(ArenaFight{arenaReport(_server, *fight, "playerClubArena"), records})};
}

// --- requests

void ClubArenaHouse::handleRequests() {
  // Wraps each handler in the same steps: the week first, then the player's admission, which
  // depends on it. A request registered without this could act on last week's places.
  const auto member = [this]<class Params, class Reply>(const Ask<Params, Reply>& ask, auto handler) {
    // The handler is captured by value, because it is called long after `member` has returned.
    _server.handle(ask, [this, handler](PlayerData& player, const Params& asked) -> AnswerTo<Reply> {
      bringUpToDate();
      if (const int code = admit(player)) return code;
      // Lets handlers leave out the parameters they do not need. The choice has to be made at
      // compile time, as the call in the other branch would not compile.
      if constexpr (std::is_invocable_v<decltype(handler), PlayerData&, const Params&>)
        return handler(player, asked);
      else
        return handler(player);
    });
  };
  member(kArenaMain, [this](PlayerData& player) { return ClubArenaNow{describe(player)}; });
  // A theme that is not played this week matches none in describe(), and the answer is then the
  // plain one.
  member(kArenaRivals,
         [this](PlayerData& player, const OfTheme& asked) { return ClubArenaNow{describe(player, asked.themeId)}; });
  member(kArenaFight, [this](PlayerData& player, const ClubArenaRival& asked) { return fight(player, asked); });
  member(kArenaTakeBox, [this](PlayerData& player) { return takeBox(player); });
  member(kArenaBuyTimes, [this](PlayerData& player) { return buyTimes(player); });
  member(kArenaTeam, [this](PlayerData& player, const ClubArenaTeam& asked) { return saveTeam(player, asked); });
  member(kArenaSelfScore, [this](PlayerData& player) { return scores(player); });
  member(kArenaReports, [this](PlayerData& player) { return reports(player); });
  member(kArenaReport, [this](PlayerData& player, const OfReport& asked) { return replay(player, asked); });
}

// The result is not needed: the constructor registers the requests, the timer and the rankings.
void clubArena(Server& server) { server.get<ClubArenaHouse>(); }

}  // namespace qel
