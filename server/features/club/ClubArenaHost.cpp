#include "server/features/club/ClubArenaHost.h"

#include <algorithm>
#include <set>
#include <utility>

#include "config/ConfigReader.h"
#include "config/Strings.h"
#include "legs/TimeUtil.h"
#include "protocol/club.h"
#include "qel/gameplay/arena/model/ArenaSeason.h"
#include "qel/gameplay/club/model/ClubArenaThemeRow.h"
#include "qel/gameplay/develop/model/GameTypes.h"
#include "qel/gameplay/reward/model/Reward.h"
#include "server/core/Lived.h"
#include "server/core/Mail.h"
#include "server/core/Timing.h"
#include "server/features/arena/ArenaReports.h"
#include "server/features/chat/ChatShares.h"
#include "server/features/club/ClubFinder.h"
#include "server/features/club/ClubRequests.h"
#include "server/neighbours/Neighbours.h"

namespace qel {
namespace {

using namespace protocol::club;

// The id of the only record in _weeks.
constexpr const char* kStored = "now";
// Prefix of the server's secrets that hold the rankings.
constexpr const char* kRankings = "contest.derby.";
// Prefix of the ids that the rankings have as contests.
constexpr const char* kContests = "derby.";
// Prefix of the player's secrets that tell which reports were seen.
constexpr const char* kSeenReports = "derby.";
// The player's secret with the number of the week that kPart belongs to.
constexpr const char* kUpdatedWeek = "derbyWeek";
/// The server's secret that says who has got the rewards for places in the last weeks.
constexpr const char* kPaidWeeks = "derby.paidWeeks";
/// The server's secret with the data of the last weeks, see comeBackTo.
constexpr const char* kLeftWeeks = "derby.leftWeeks";
constexpr const char* kPunish = "Club_PowPunish";
constexpr int kBestLeague = 1;

}  // namespace

ClubArenaHost::ClubArenaHost(Server& server)
    : _server(server),
      _teams(server.get<ClubArenaTeams>()),
      _weeks(server, "derbyWeek"),
      _fighters(server, "derbyFighter") {
  handleRequests();
  server.get<ChatShares>().reports(GameEnvType::kClubArena,
                                   {.show = [this](PlayerData& player, const Value& reportId) -> Value {
                                      const auto [theme, id] = reportOf(reportId.view());
                                      const int league = leagueOf(clubOf(player.roleId()));
                                      if (!league || !isTheme(theme)) return {};
                                      return shownReport(_server, contest(league, theme), player, id);
                                    },
                                    .records = [this](const Value& fight) -> Value {
                                      return replayFight(_server.world(), readFields<ContestFight>(fight),
                                                         kPunish)["records"];
                                    }});
  server.get<GuessBoard>().add(
      GameEnvType::kClubArena,
      {.candidates = [this] { return chooseGuessFighters(); },
       .fight = [this](
                    const std::string& theme, const std::string& attacker,
                    const std::string& defender) { return contest(kBestLeague, theme).exhibition(attacker, defender); },
       .punish = kPunish});
  server.get<Ranks>().add(protocol::rank::listKey(protocol::rank::kClubArena),
                          rankingOf(server, [this] { return rankedClubs(); }));
  resetBy(server, "ClubArena_ChallengeTimes", [this](PlayerData& player) {
    if (player.at(kTimes).isNull()) return;
    player.set(kTimes, timesOfADay() + player.at(kPaid).integer());
    player.remove(kBought);
  });
  server.get<Clubs>().onLeaving([this](PlayerData& player, Club& club) {
    const bool fights = leagueOf(club.id) && _server.get<Neighbours>().canUse(player.roleId(), kFunction);
    if (fights) _weeks.edit(kStored).left.emplace(player.roleId(), club.id);
  });
  server.onEveryRequest([this](PlayerData& player) { updatePlayer(player); });
  every(server, "club.derby", 600, 0, [this](std::int64_t) { bringUpToDate(); });
  server.onPoll([this] {
    // Once the week is decided, the neighbours fight no more.
    if (stored().decided) return;
    for (const auto& [key, contest] : _contests) contest->poll(std::chrono::microseconds(200));
  });
}

bool ClubArenaHost::isTheme(const std::string& theme) const {
  return _server.world().config().find<ClubArenaThemeRow>(theme) != nullptr;
}

std::pair<std::string, std::string> ClubArenaHost::reportOf(std::string_view id) {
  const std::size_t dot = id.find('.');
  if (dot == std::string_view::npos) return {};
  return {std::string(id.substr(0, dot)), std::string(id.substr(dot + 1))};
}

// --- the week

ClubArenaHost::Week ClubArenaHost::week() const {
  const auto& time = _server.world().get<TimeUtil>();
  constexpr std::int64_t kDay = TimeUtil::kDaySeconds;
  Week week;
  week.number = clubWeekOf(time.today());
  week.begins = time.weekBegins(time.now());
  week.ends = week.begins + 7 * kDay;
  // Saturday at midnight
  week.decided = week.begins + 6 * kDay - TimeUtil::kResetSeconds;
  return week;
}

const ClubArenaWeek& ClubArenaHost::stored() const {
  static const ClubArenaWeek kNone;
  const ClubArenaWeek* week = _weeks.find(kStored);
  return week ? *week : kNone;
}

RowOf<"ClubArenaSeason"> ClubArenaHost::seasonOf(std::int64_t week) const {
  ConfigReader& config = _server.world().config();
  const std::vector<std::string>& seasons = config.getKeysOfTable("ClubArenaSeason");
  return config.row<"ClubArenaSeason">(seasons[static_cast<std::size_t>(week) % seasons.size()]);
}

/// A week may name a theme twice, or one that the tables no longer have.
std::vector<std::string> ClubArenaHost::themesOf(std::int64_t week) const {
  std::vector<std::string> themes;
  for (const Value& one : seasonOf(week)["Themes"].items())
    if (std::string id = one.text(); isTheme(id) && std::ranges::find(themes, id) == themes.end())
      themes.push_back(std::move(id));
  return themes;
}

void ClubArenaHost::bringUpToDate() {
  const Week week = this->week();
  if (const std::int64_t before = stored().number; before != week.number) {
    // The server was off on Sunday, so the last week is not decided yet.
    if (before && !stored().decided) endFights();
    if (before) closeWeek();
    if (!comeBackTo(week.number)) begin(week.number);
    updateEverybody();
  }
  const bool isOver = _server.world().get<TimeUtil>().now() >= week.decided;
  if (isOver && !stored().decided) endFights();
  // The week was decided too early, because the clock was wrong.
  if (!isOver && stored().decided) _weeks.edit(kStored).decided = false;
}

/// Mails the rewards that nobody has taken, and deletes the week's rankings. A copy of all data stays for comeBackTo,
/// since the week may have ended only because the clock was wrong.
void ClubArenaHost::closeWeek() {
  Value fighters = Value::map(), rankings = Value::map();
  for (const std::string& rid : _fighters.ids()) {
    const Box box = boxOf(rid);
    ClubArenaFighter& one = _fighters.edit(rid);
    std::vector<Rewards> left;
    for (const std::string& reward : box.rewards)
      left.push_back(_server.world().get<RewardSystem>().getContent(reward));
    // A club that has closed has no name any more.
    const std::string club = _server.get<Clubs>().nameOf(one.club);
    if (!left.empty())
      sendMail(_server, rid, club.empty() ? "Mail_Task_Left" : "Mail_ClubArena_Season",
               Value::map({{"clubName", club}, {"rank", one.clubRank}}), writeFields(RewardSystem::mergeRewards(left)));
    one.steps = box.steps;
    one.extra = true;
    fighters.set(rid, writeFields(one));
    _fighters.erase(rid);
  }
  _contests.clear();
  for (const std::string& contest : _server.secretKeys(kRankings))
    rankings.set(contest, std::exchange(_server.secret(contest), Value()));
  keepInterrupted(_server.secret(kLeftWeeks), stored().number,
                  Value::map({{"week", writeFields(stored())}, {"fighters", fighters}, {"orders", rankings}}));
}

bool ClubArenaHost::comeBackTo(std::int64_t number) {
  const Value left = takeInterrupted(_server.secret(kLeftWeeks), number);
  if (left.isNull()) return false;
  _weeks.edit(kStored) = readFields<ClubArenaWeek>(left["week"]);
  for (const auto& [rid, fighter] : left["fighters"].members())
    _fighters.edit(rid) = readFields<ClubArenaFighter>(fighter);
  for (const auto& [contest, places] : left["orders"].members()) _server.secret(contest) = places;
  return true;
}

/// Begins a week: the strongest clubs form the first league, the next ones the second, and so on.
void ClubArenaHost::begin(std::int64_t number) {
  const Value& rules = _server.world().config().constant("ClubArena_League");
  auto clubs = _server.get<ClubFinder>().strengths(static_cast<std::size_t>(rules["members"].integer(5)));
  std::ranges::stable_sort(clubs, [](const auto& a, const auto& b) { return a.first > b.first; });
  const auto size = static_cast<std::size_t>(std::max<std::int64_t>(rules["clubs"].integer(8), 1));
  ClubArenaWeek& week = _weeks.edit(kStored);
  week = {.number = number};
  for (std::size_t i = 0; i < clubs.size(); ++i) week.leagues[clubs[i].second] = static_cast<int>(i / size) + 1;
  tellThemes();
}

/// Writes the week's themes into the log of all clubs that have real players.
void ClubArenaHost::tellThemes() const {
  ConfigReader& config = _server.world().config();
  std::string themes;
  for (const std::string& theme : themesOf(stored().number))
    themes += (themes.empty() ? "" : ", ") + _server.world().strings().get(config.row<ClubArenaThemeRow>(theme).name);
  auto& clubs = _server.get<Clubs>();
  for (const auto& [id, league] : stored().leagues) {
    if (clubs.people(id).empty()) continue;
    Club club = *clubs.read(id);
    clubs.note(club, "Club_News_Derby", Value::map({{"themes", themes}}));
    clubs.keep(club);
  }
}

/// Players take the rewards for their clubs' places themselves, see boxOf().
void ClubArenaHost::endFights() {
  std::map<std::string, std::vector<ClubArena::Club>> tables;
  for (const std::string& rid : _fighters.ids()) {
    ClubArenaFighter& fighter = _fighters.edit(rid);
    const int league = leagueOf(fighter.club);
    if (!league) continue;
    // False when this week was decided before, while the clock was wrong.
    const bool pays = markIfUnpaid(_server.secret(kPaidWeeks), stored().number, rid);
    for (const ClubArenaResult& one : resultsOf(rid, league))
      if (const std::string reward = rankRewardOf(_server.world(), storedSeason()["ThemeRankReward"], one.place);
          !reward.empty() && pays)
        sendMail(_server, rid, "Mail_ClubArena_Theme", Value::map({{"themeId", one.theme}, {"rank", one.place}}),
                 reward);
    std::vector<ClubArena::Club>& clubs = tables[std::to_string(league)];
    if (clubs.empty()) clubs = clubRanking(league);
    // A club that was closed in the meantime has the place after all others.
    fighter.clubRank = static_cast<int>(clubs.size()) + 1;
    for (const ClubArena::Club& one : clubs)
      if (one.clubId == fighter.club) fighter.clubRank = one.rank;
    fighter.score = sumOf(rid, league);
  }
  ClubArenaWeek& week = _weeks.edit(kStored);
  week.decided = true;
  week.clubRankings = tables;
  updateEverybody();
  for (const auto& [league, clubs] : tables)
    for (const ClubArena::Club& one : clubs)
      if (const std::string leader = _server.get<Clubs>().leaderOf(one.clubId); Neighbours::isNeighbour(leader))
        _server.get<Neighbours>().addNews({.roleId = leader,
                                           .occasion = "Season_Derby",
                                           .facts = Value::map({{"club", one.clubName}, {"rank", one.rank}})});
}

void ClubArenaHost::updatePlayer(PlayerData& player) {
  const std::int64_t now = stored().number;
  if (std::as_const(player).secret(kUpdatedWeek).integer() != now) {
    player.secret(kUpdatedWeek) = now;
    // Reports are numbered anew each week, so those of the last week must go before they are mistaken for new ones.
    Contest::forget(_server, player, kContests);
    for (const std::string& old : player.secretKeys(kSeenReports)) player.secret(old) = {};
  }
  const ClubArenaFighter* fighter = _fighters.find(player.roleId());
  const auto tell = [&](const char* field, std::int64_t value) {
    if (value)
      player.set(kPart + field, value);
    else if (player.at(kPart + field).present())
      // Not when the field is already absent, because removing counts as a change to store, and this runs at every
      // request.
      player.remove(kPart + field);
  };
  tell(".clubRank", fighter ? fighter->clubRank : 0);
  tell(".extra", fighter && fighter->extra);
  tell(".league", leagueOf(clubOf(player.roleId())));
}

void ClubArenaHost::updateEverybody() {
  _server.forEverybody([this](PlayerData& player) { updatePlayer(player); });
}

// --- who fights whom

int ClubArenaHost::leagueOf(std::string_view clubId) const {
  const auto found = stored().leagues.find(std::string(clubId));
  return found == stored().leagues.end() ? 0 : found->second;
}

std::vector<std::string> ClubArenaHost::clubsOf(int league) const {
  std::vector<std::string> clubs;
  for (const auto& [id, number] : stored().leagues)
    if (number == league) clubs.push_back(id);
  return clubs;
}

std::string ClubArenaHost::clubOf(std::string_view roleId) const {
  if (const ClubArenaFighter* fighter = _fighters.find(roleId)) return fighter->club;
  const auto& clubs = _server.get<Clubs>();
  const auto left = stored().left.find(std::string(roleId));
  // If the club that the player has left was closed, he may fight for his present one.
  return left == stored().left.end() || clubs.nameOf(left->second).empty() ? clubs.clubOf(roleId) : left->second;
}

Contest& ClubArenaHost::contest(int league, const std::string& theme) {
  const std::string key = std::to_string(league) + "." + theme;
  std::unique_ptr<Contest>& contest = _contests[key];
  if (contest) return *contest;
  Value battle = _server.world().config().row<"ClubArenaTheme">(theme);
  battle.set("AiRules", battle["PlayerAiRules"]);
  const auto team = [this, theme](bool defends) {
    return [this, theme, defends](std::string_view rid) {
      if (PlayerData* person = Neighbours::isNeighbour(rid) ? nullptr : _server.player(rid)) updatePlayer(*person);
      return _teams.teamOf(rid, theme, defends);
    };
  };
  contest = std::make_unique<Contest>(
      _server,
      Contest::Rules{
          .id = kContests + key,
          .function = kFunction,
          .teamType = std::string(TeamType::kClubArena),
          .battle = battle,
          .punish = kPunish,
          .belongs = [this,
                      league](std::string_view rid) { return leagueOf(_server.get<Clubs>().clubOf(rid)) == league; },
          .team = team(false),
          .defence = team(true),
          // Members of one club aren't rivals, since they would only swap places. But when their club is alone in its
          // league, there is nobody else.
          .neverOffers =
              [this, league](std::string_view person, std::string_view rival) {
                return clubOf(person) == clubOf(rival) && clubsOf(league).size() > 1;
              },
          .onAttacked = [](PlayerData& defender,
                           const ContestFight&) { defender.set(kPart + ".hasNewBattleReport", true); },
          .news = "Derby"});
  return *contest;
}

int ClubArenaHost::placeOf(const std::string& roleId, const std::string& theme) {
  const int league = leagueOf(clubOf(roleId));
  return league ? contest(league, theme).placeOf(roleId) : 0;
}

GuessBoard::Mode::Candidates ClubArenaHost::chooseGuessFighters() {
  constexpr int kKnown = 16;
  bringUpToDate();
  const std::vector<std::string> themes = themesOf(week().number);
  const auto day = static_cast<std::size_t>(_server.get<Clubs>().today());
  if (themes.empty()) return {};
  const std::string& theme = themes[day % themes.size()];
  GuessBoard::Mode::Candidates candidates = _server.get<GuessBoard>().bestNeighbours(
      contest(kBestLeague, theme), kKnown, [&](const std::string& rid) { return _teams.strengthOf(rid, theme); });
  candidates.theme = theme;
  return candidates;
}

// --- points

std::vector<ClubArenaResult> ClubArenaHost::resultsOf(std::string_view roleId, int league) {
  std::vector<ClubArenaResult> results;
  for (const std::string& theme : themesOf(stored().number))
    if (const int place = league ? contest(league, theme).placeOf(roleId) : 0; place > 0)
      results.push_back({theme, place, clubArenaScore(_server.world(), place)});
  return weighClubArena(storedSeason()["ScoreWeight"], std::move(results));
}

std::int64_t ClubArenaHost::sumOf(std::string_view roleId, int league) {
  return sumOfClubArena(resultsOf(roleId, league));
}

std::vector<ClubArena::Club> ClubArenaHost::clubRanking(int league) {
  if (const ClubArenaWeek& week = stored(); week.decided && week.clubRankings.contains(std::to_string(league)))
    return week.clubRankings.at(std::to_string(league));
  const auto& clubs = _server.get<Clubs>();
  std::map<std::string, std::int64_t> scores;
  for (const std::string& id : clubsOf(league))
    // Clubs that were closed since Monday are left out.
    if (!clubs.nameOf(id).empty()) scores[id] = 0;
  std::map<std::string, bool> seen;
  for (const std::string& theme : themesOf(stored().number)) {
    Contest& contest = this->contest(league, theme);
    for (const std::string& rid : contest.places(1, contest.size())) {
      if (std::exchange(seen[rid], true)) continue;
      if (const auto found = scores.find(clubOf(rid)); found != scores.end()) found->second += sumOf(rid, league);
    }
  }
  std::vector<ClubArena::Club> table;
  for (const auto& [id, score] : scores)
    table.push_back({.clubId = id, .clubName = clubs.nameOf(id), .icon = clubs.iconOf(id), .score = score});
  std::ranges::stable_sort(table, [](const auto& a, const auto& b) { return a.score > b.score; });
  for (std::size_t i = 0; i < table.size(); ++i) table[i].rank = static_cast<int>(i) + 1;
  return table;
}

std::vector<std::pair<std::int64_t, std::string>> ClubArenaHost::rankedClubs() {
  bringUpToDate();
  std::set<int> leagues;
  for (const auto& [id, league] : stored().leagues)
    if (!_server.get<Clubs>().people(id).empty()) leagues.insert(league);
  std::vector<std::pair<std::int64_t, std::string>> clubs;
  for (const int league : leagues)
    for (const ClubArena::Club& one : clubRanking(league))
      // Clubs that were closed since the week was decided are left out.
      if (!_server.get<Clubs>().nameOf(one.clubId).empty()) clubs.emplace_back(one.score, one.clubId);
  std::ranges::stable_sort(clubs, [](const auto& a, const auto& b) { return a.first > b.first; });
  return clubs;
}

void clubArena(Server& server) { server.get<ClubArenaHost>(); }

}  // namespace qel
