// How ClubArenaHost answers the requests of the club arena.
#include "server/features/club/ClubArenaHost.h"

#include <algorithm>
#include <utility>

#include "config/ConfigReader.h"
#include "legs/ResetRow.h"
#include "legs/TimeUtil.h"
#include "protocol/arena.h"
#include "protocol/club.h"
#include "protocol/develop.h"
#include "qel/gameplay/arena/model/ArenaSeason.h"
#include "qel/gameplay/club/model/ClubArenaThemeRow.h"
#include "qel/gameplay/condition/model/DeedKind.h"
#include "qel/gameplay/develop/model/GameTypes.h"
#include "qel/gameplay/reward/model/Reward.h"
#include "server/core/CallHandler.h"
#include "server/core/Goods.h"
#include "server/features/arena/ArenaReports.h"
#include "server/neighbours/Neighbours.h"

namespace qel {
namespace {

using namespace protocol::club;
namespace codes = protocol::develop;

}  // namespace

std::int64_t ClubArenaHost::timesOfADay() const {
  return _server.world().config().row<ResetRow>("ClubArena_ChallengeTimes").resetValue();
}

std::int64_t ClubArenaHost::timesLeft(const PlayerData& player) const {
  // A missing counter means the full number of a day's fights, while a stored 0 means that none
  // are left.
  const Value& left = player.at(kTimes);
  return left.isNull() ? timesOfADay() : left.integer();
}

// The league is checked before the time, so a player whose club is in no league gets
// kNotInClubArena even after the week's fights are over.
int ClubArenaHost::whyNot(const PlayerData& player) const {
  if (!leagueOf(clubOf(player.roleId()))) return kNotInClubArena;
  return _server.world().get<TimeUtil>().now() >= week().decided ? int(kClubArenaOver) : 0;
}

// Does more than check: once the feature is unlocked, it also brings the player's own data up to
// date. A club without a league is no reason to refuse here, since describe() still has the themes
// to show. Only a player with no club at all is turned away.
int ClubArenaHost::whyNoEntry(PlayerData& player) {
  if (const int code = refuseLocked(player, kFunction)) return code;
  updatePlayer(player);
  return clubOf(player.roleId()).empty() ? int(kClubGone) : 0;
}

void ClubArenaHost::takePart(PlayerData& player) {
  // Nobody is entered once the week is decided, or while the club has no league to pick a contest
  // by.
  if (whyNot(player)) return;
  const int league = leagueOf(clubOf(player.roleId()));
  for (const std::string& theme : themesOf(week().number)) contest(league, theme).enter(player);
}

Value ClubArenaHost::describe(PlayerData& player, const std::string& otherRivals) {
  const Week week = this->week();
  const std::string id = clubOf(player.roleId());
  const int league = leagueOf(id);
  ClubArena arena;
  const auto season = seasonOf(week.number);
  arena.season = season["Id"].text();
  // The state follows the clock and the week's decision time, not the stored `decided` flag. The
  // same value settles below whether rivals are offered.
  const bool fights = _server.world().get<TimeUtil>().now() < week.decided;
  arena.state = fights ? ClubArenaSeasonType::kFight : ClubArenaSeasonType::kEnded;
  arena.stateChangeTime = fights ? week.decided : week.ends;
  arena.takesPart = league > 0;
  arena.challengeTimes = static_cast<int>(timesLeft(player));
  arena.buyTimes = player.at(kBought).asInt();
  const auto& town = _server.get<Neighbours>();
  if (const auto club = _server.get<Clubs>().read(id))
    for (const auto& [rid, member] : club->members) arena.members += town.canUse(rid, kFunction);
  // Everything after this branch needs a league, because rankings and contests are kept by league.
  // The reply then holds only the season, the times, the number of members and bare theme ids.
  if (!league) {
    // Players whose club takes no part see the week's themes, too.
    for (const std::string& theme : themesOf(week.number)) arena.themes.push_back({.id = theme});
    return writeFields(arena);
  }
  arena.clubs = clubRanking(league);
  for (const ClubArena::Club& one : arena.clubs)
    if (one.clubId == id) arena.clubRank = one.rank;
  arena.totalScore = sumOf(player.roleId(), league);
  arena.hasFought = _fighters.find(player.roleId()) != nullptr;
  const Box box = boxOf(player.roleId());
  if (const ClubArenaFighter* fighter = _fighters.find(player.roleId())) arena.stepsTaken = fighter->steps;
  // The two flags exclude each other. Newly reached steps come first; the extra one is set only
  // when the box holds a prize although no new step was reached, which leaves the prize for the
  // club's place. With 2 steps taken and 3 reached, only canTakeReward is set, even if the place's
  // prize is waiting too.
  arena.canTakeReward = box.steps > arena.stepsTaken;
  arena.canTakeExtraReward = !box.rewards.empty() && !arena.canTakeReward;
  arena.rewardFull = arena.stepsTaken >= static_cast<int>(season["StageNeedScore"].size());

  for (const std::string& theme : themesOf(week.number)) {
    ClubArenaThemeRecord record = describeTheme(player, theme, league);
    // Must come before gainOf(), which searches these rivals. After the decision the list stays
    // empty, and so the gain is 0.
    if (fights) record.matchRivals = rivalsOf(player, theme, league, theme == otherRivals);
    record.gain = gainOf(player.roleId(), record, league);
    arena.themes.push_back(std::move(record));
  }
  return writeFields(arena);
}

ClubArenaThemeRecord ClubArenaHost::describeTheme(const PlayerData& player, const std::string& theme, int league) {
  ClubArenaThemeRecord record;
  record.id = theme;
  record.rank = contest(league, theme).placeOf(player.roleId());
  // A player without a place has rank 0 and therefore score 0.
  record.score = clubArenaScore(_server.world(), record.rank);
  const Value team = _teams.teamOf(player.roleId(), theme);
  record.combat = team["combat"].number();
  const Value card = teamCard(team);
  for (const Value& hero : card.items()) record.heroes.push_back(hero["id"].text());
  return record;
}

std::vector<ClubArenaThemeRecord::Rival> ClubArenaHost::rivalsOf(PlayerData& player, const std::string& theme,
                                                                 int league, bool others) {
  std::vector<ClubArenaThemeRecord::Rival> rivals;
  // The club shown for a rival is the one the rival fights for this week, which may differ from
  // the present one. The strength is that of the rival's team in this very theme.
  for (const Contest::Rival& rival : contest(league, theme).rivals(player, others)) {
    const Resident who = _server.get<Neighbours>().resident(rival.roleId);
    rivals.push_back({.rid = who.roleId,
                      .nickname = who.name,
                      .headImg = who.head,
                      .hero = who.model,
                      .clubName = _server.get<Clubs>().nameOf(clubOf(rival.roleId)),
                      .place = rival.place,
                      .level = who.level,
                      .combat = _teams.strengthOf(rival.roleId, theme)});
  }
  return rivals;
}

int ClubArenaHost::gainOf(const std::string& rid, const ClubArenaThemeRecord& theme, int league) {
  // The first match is taken as the highest rival, so matchRivals has to be ordered with the best
  // place first. Rivals below the player are skipped, as beating them would not improve the place.
  const auto rival = std::ranges::find_if(theme.matchRivals, [&](const ClubArenaThemeRecord::Rival& one) {
    return one.place < theme.rank && Neighbours::chance(theme.combat, one.combat) >= 0.5;
  });
  if (rival == theme.matchRivals.end()) return 0;
  // The whole sum is worked out again with the rival's score in this theme, because a better score
  // can move the theme to a position with another weight. With weights 1, 0.5 and 0.2, scores of
  // 100, 80 and 60 make 152. If the 60 became 90, the order would be 100, 90, 80 and the sum 161,
  // a gain of 9.
  std::vector<ClubArenaResult> then = resultsOf(rid, league);
  for (ClubArenaResult& result : then)
    if (result.theme == theme.id) result.score = clubArenaScore(_server.world(), rival->place);
  then = weighClubArena(storedSeason()["ScoreWeight"], std::move(then));
  return static_cast<int>(std::max<std::int64_t>(sumOfClubArena(then) - sumOf(rid, league), 0));
}

AnswerTo<ClubArenaFought> ClubArenaHost::fight(PlayerData& player, const ClubArenaRival& asked) {
  const std::string club = clubOf(player.roleId());
  const std::vector<std::string> themes = themesOf(week().number);
  // Checked before the contest is looked up, so that an id sent by the client can't name a ranking
  // outside the week's themes.
  if (std::ranges::find(themes, asked.themeId) == themes.end()) return codes::kBadRequest;
  if (const int code = whyNot(player)) return code;
  const std::int64_t times = timesLeft(player);
  if (times < 1) return codes::kNoTimesLeft;
  Contest& contest = this->contest(leagueOf(club), asked.themeId);
  // The client names the rival together with the place it was shown. If the ranking has changed
  // since, the fight is refused instead of being fought for another place.
  if (contest.placeOf(asked.rid) != asked.place) return kRivalMoved;
  const auto fought = contest.challenge(player, asked.rid);
  if (!fought) return kRivalMoved;
  // Reached only after the fight took place, so the refusals above cost no attempt. With 3 fights
  // left, 2 of them bought, the bought ones stay at 2; with 2 left they drop to 1. This keeps them
  // within the number of fights left.
  player.set(kTimes, times - 1);
  // Free fights are used before those that were bought.
  if (player.at(kPaid).integer() >= times) player.set(kPaid, times - 1);
  // Ties the player to this club until Monday, since clubOf() prefers the club already fought for.
  // It also makes the player count as a fighter, without which boxOf() returns nothing.
  _fighters.edit(player.roleId()).club = club;
  player.did({DeedKind::kArena, 1, {"clubArena"}});
  const Value& prizes = _server.world().config().constant("ClubArena_Rewards");
  // A lost fight is rewarded as well, from its own entry.
  const Value rewards = give(player, (fought->won ? prizes["win"] : prizes["lose"]).view());
  return ClubArenaFought{writeFields(ArenaFight{arenaReport(_server, *fought, "playerClubArena"), fought->records}),
                         rewards, describe(player)};
}

ClubArenaHost::Box ClubArenaHost::boxOf(const std::string& rid) {
  const ClubArenaFighter* fighter = _fighters.find(rid);
  // Players who have not fought get no rewards.
  if (!fighter) return {};
  const bool decided = stored().decided;
  const Value &season = storedSeason(), &needed = season["StageNeedScore"], &prize = season["StageTimeReward"].at(0);
  // Until the decision the score is worked out from the present rankings and can still fall.
  // Afterwards the score kept with the fighter counts.
  const std::int64_t score = decided ? fighter->score : sumOf(rid, leagueOf(fighter->club));
  const auto taken = static_cast<std::size_t>(fighter->steps);
  std::size_t reached = 0;
  while (reached < needed.size() && score >= needed.at(reached).integer()) ++reached;
  // Steps already taken stay taken when the score falls. With needs of 100, 200 and 300, a score
  // of 250 and 1 step taken, the box holds the prize of the second step and `steps` is 2. If the
  // score then drops to 90, nothing is reached, but `steps` remains 2 and no prize is offered
  // twice.
  Box box{.steps = static_cast<int>(std::max(reached, taken))};
  // The prize's id is repeated as often as the step's amount says; takeBox() merges the copies.
  for (std::size_t step = taken; step < reached; ++step)
    for (std::int64_t i = 0; i < prize["amount"].at(step).integer(1); ++i)
      box.rewards.push_back(prize["reward"].text());
  // The place's prize exists only after the decision and can be taken once, which `extra` records.
  if (decided && fighter->clubRank > 0 && !fighter->extra)
    if (const std::string reward = rankRewardOf(_server.world(), season["SeasonRankReward"], fighter->clubRank);
        !reward.empty())
      box.rewards.push_back(reward);
  return box;
}

AnswerTo<ClubArenaBox> ClubArenaHost::takeBox(PlayerData& player) {
  const Box box = boxOf(player.roleId());
  // Covers both a player who has not fought and one who has taken everything reached so far.
  if (box.rewards.empty()) return codes::kAlreadyDone;
  std::vector<Rewards> all;
  for (const std::string& reward : box.rewards) all.push_back(_server.world().get<RewardSystem>().getContent(reward));
  // The steps are marked as taken before anything is given. `extra` becomes true only in a decided
  // week, so taking steps earlier leaves the place's prize for later. updatePlayer() has to follow
  // these changes to carry them into the player's own data.
  ClubArenaFighter& fighter = _fighters.edit(player.roleId());
  fighter.steps = box.steps;
  fighter.extra = stored().decided;
  updatePlayer(player);
  const Value given = give(player, writeFields(RewardSystem::mergeRewards(all)));
  return ClubArenaBox{given, describe(player)};
}

AnswerTo<ClubArenaNow> ClubArenaHost::buyTimes(PlayerData& player) {
  // A fight that is bought while the player can't fight would be lost.
  if (const int code = whyNot(player)) return code;
  const int bought = player.at(kBought).asInt();
  // The price depends on how many fights were bought before, starting with 0 for the first. No
  // price means that no more can be bought.
  const Value& price = priceOfClubArenaTry(_server.world(), bought);
  if (price.isNull()) return codes::kNoTimesLeft;
  // Paying comes before the counters change, so a refused payment leaves them as they were.
  if (const int code = spend(player, {{std::string(CurrencyIdKind::kDiamond), price.integer()}})) return code;
  player.set(kBought, bought + 1);
  // Goes through timesLeft() because the counter may be missing: with 5 fights a day, the first
  // purchase must store 6, not 1.
  player.set(kTimes, timesLeft(player) + 1);
  player.add(kPaid, 1);
  return ClubArenaNow{describe(player)};
}

// --- teams and reports

AnswerTo<ClubArenaNow> ClubArenaHost::saveTeam(PlayerData& player, const ClubArenaTeam& asked) {
  // The theme is checked first, so no team is chosen for an unknown one. Teams can be changed even
  // when the player can't fight.
  if (!isTheme(asked.themeId) || !_teams.choose(player, asked.themeId, asked.heroes)) return codes::kBadRequest;
  return ClubArenaNow{describe(player)};
}

ClubArenaScores ClubArenaHost::scores(const PlayerData& player) {
  ClubArenaScores scores;
  for (const ClubArenaResult& one : resultsOf(player.roleId(), leagueOf(clubOf(player.roleId()))))
    scores.details.push_back({one.theme, one.place, one.score, one.weight});
  return scores;
}

/// Reports of all themes, the newest first.
ClubArenaReports ClubArenaHost::reports(PlayerData& player) {
  std::vector<ArenaReport> all;
  if (const int league = leagueOf(clubOf(player.roleId())))
    for (const std::string& theme : themesOf(week().number))
      for (ArenaReport& report : arenaReports(_server, contest(league, theme), player, "playerClubArena").own) {
        // The theme is put in front so that replay() can find the right contest again: report 17
        // of theme 3 becomes "3.17".
        report.reportId = theme + "." + report.reportId;
        // Theme ids have to begin with a number, since std::stoi throws otherwise.
        report.attacker.stage = report.defender.stage = std::stoi(theme);
        // A rival can be fought again only from the theme's ranking, not from the report.
        report.inReach = false;
        all.push_back(std::move(report));
      }
  // Each theme brings its own list, so the joined one has to be sorted by time. Reports of the
  // same time keep the order of the themes.
  std::ranges::stable_sort(all, [](const auto& a, const auto& b) { return a.time > b.time; });
  // Asking for the list clears the mark for a new report.
  player.remove(kPart + ".hasNewBattleReport");
  return {writeFields(all)};
}

AnswerTo<ClubArenaReplay> ClubArenaHost::replay(PlayerData& player, const OfReport& asked) {
  // Undoes the prefix that reports() put before the id. The theme is checked before it is used to
  // look up a contest.
  const auto [theme, id] = reportOf(asked.reportId);
  if (!isTheme(theme)) return codes::kBadRequest;
  const int league = leagueOf(clubOf(player.roleId()));
  const auto fight = league ? findReport(_server, contest(league, theme), player, id) : std::nullopt;
  // The client's list of reports may be from last week.
  if (!fight) return protocol::arena::kFightForgotten;
  const Value records = contest(league, theme).replay(*fight)["records"];
  return ClubArenaReplay{writeFields(ArenaFight{arenaReport(_server, *fight, "playerClubArena"), records})};
}

// --- requests

void ClubArenaHost::handleRequests() {
  // Wraps each handler below in the same steps, whose order matters. The week is brought up to
  // date first, because the player's data, club and themes depend on it; then the player is
  // admitted and updated, and finally entered in the rankings. Handlers can thus rely on the
  // present week and, while the club fights, on the player having a place in each theme.
  const auto member = [this]<class Params, class Reply>(const Ask<Params, Reply>& ask, auto handler) {
    _server.handle(ask, [this, handler](PlayerData& player, const Params& asked) -> AnswerTo<Reply> {
      bringUpToDate();
      if (const int code = whyNoEntry(player)) return code;
      takePart(player);
      return callHandler(handler, asked, player);
    });
  };
  member(kArenaMain, [this](PlayerData& player) { return ClubArenaNow{describe(player)}; });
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

}  // namespace qel
