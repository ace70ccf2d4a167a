// Requests about clubs: founding one, its log, and what only its leader can change. The folder club/ has all others.
#include "protocol/club.h"

#include <algorithm>
#include <memory>
#include <utility>

#include "common/Tree.h"
#include "config/ConfigReader.h"
#include "legs/TimeUtil.h"
#include "protocol/develop.h"
#include "protocol/rank.h"
#include "qel/gameplay/club/model/ClubName.h"
#include "qel/gameplay/develop/model/GameTypes.h"
#include "server/core/Goods.h"
#include "server/core/Mail.h"
#include "server/core/Timing.h"
#include "server/core/Words.h"
#include "server/features/club/ClubArenaHost.h"
#include "server/features/club/ClubFinder.h"
#include "server/features/club/ClubRequests.h"
#include "server/neighbours/Neighbours.h"

namespace qel {
namespace {

using namespace protocol::club;
namespace codes = protocol::develop;

constexpr std::int64_t kLongestNotice = 50;

// `asker` is the id of the club that wants the name, or "" when the club is only being founded.
// freeName() has to come before isNameTaken(), whose answer should count what it has changed.
int checkName(Server& server, std::string_view name, std::string_view asker) {
  if (!isClubName(server.world(), name)) return kBadName;
  auto& finder = server.get<ClubFinder>();
  finder.freeName(name);
  return finder.isNameTaken(name, asker) ? kNameTaken : 0;
}

bool isIcon(Server& server, std::string_view icon) {
  for (const Value& one : server.world().config().constant("Club_Icon").items())
    if (one["id"].view() == icon) return true;
  return false;
}

// --- the player's own club

AnswerTo<ClubNow> found(Server& server, PlayerData& player, const Founding& asked, std::int64_t cost) {
  auto& clubs = server.get<Clubs>();
  if (const int code = refuseLocked(player, "Club_System")) return code;
  if (!clubs.clubOf(player).empty()) return kHasClub;
  if (!isIcon(server, asked.icon)) return codes::kBadRequest;
  if (const int code = checkName(server, asked.name, "")) return code;
  // Paying comes after all checks and right before create(), so a refused founding costs nothing.
  // With a cost of 0, as from foundForFree(), nothing is spent.
  if (cost > 0)
    if (const int code = spend(player, {{std::string(CurrencyIdKind::kDiamond), cost}})) return code;
  return clubs.now(clubs.create(player, asked.name, asked.icon), player);
}

AnswerTo<ClubNow> foundForDiamonds(Server& server, PlayerData& player, const Founding& asked) {
  return found(server, player, asked, server.world().config().constant("Club_CreateCost").integer());
}
AnswerTo<ClubNow> foundForFree(Server& server, PlayerData& player, const Founding& asked) {
  // Refuses a player who has joined a club before and is in none now. One who still has a club
  // passes here on purpose of the code he gets: found() answers kHasClub, which fits better than a
  // missing condition.
  if (player.at("player.playerClub.joinedClubCount").integer() > 0 && server.get<Clubs>().clubOf(player).empty())
    return codes::kConditionMissing;
  return found(server, player, asked, 0);
}

/// The player's club, with the lines that its log has got since he last asked.
Clubhouse clubhouse(Server& server, PlayerData& player) {
  auto& clubs = server.get<Clubs>();
  const auto club = clubs.of(player);
  if (!club) return {};
  std::vector<LogLine> news;
  // The later of two times counts, so that a new member doesn't get lines from before he joined:
  // if he last saw a line of 300 and joined at 500, his news begins after 500.
  const std::int64_t seen = std::max(std::as_const(player).secret("club.seen").integer(),
                                     player.at("player.playerClub.lastJoinTime").integer());
  for (const LogLine& line : club->log)
    if (line.time > seen) news.push_back(line);
  // The last line has to be the newest for this. Nothing is written when the player has already
  // seen it.
  if (!club->log.empty() && club->log.back().time != seen) player.secret("club.seen") = club->log.back().time;
  Clubhouse::Today today{.kettle = hasDailyGift(player)};
  // The times left are filled in only when whyNot() has no reason against the derby; otherwise the
  // field keeps its default.
  if (const auto& derby = server.get<ClubArenaHost>(); !derby.whyNot(player)) today.derby = derby.timesLeft(player);
  return {clubs.describe(*club, player.roleId()), std::move(news), today};
}

// The log is stored with the oldest line first and sent with the newest first.
ClubLog clubLog(Server&, PlayerData&, const Club& club) { return {{club.log.rbegin(), club.log.rend()}}; }

// --- what only the leader can do

/// Handles a change that only the leader can make. `change` returns 0, or the ResultCode to refuse with.
template <class Params>
void handleLeader(Server& server, const Ask<Params, ClubNow>& ask,
                  int (*change)(Server&, PlayerData&, Club&, const Params&)) {
  // Wraps `change` for handleMember(), which supplies the club. The leader's position is tested
  // before `change` runs, so the change functions don't test it themselves. A code other than 0
  // returns before keep() and push(), so the others hear of a change only after it was kept.
  const auto answer = [change](Server& server, PlayerData& player, Club& club,
                               const Params& asked) -> AnswerTo<ClubNow> {
    if (club.positionOf(player.roleId()) != ClubPosition::kProprieter) return kNotAllowed;
    if (const int code = change(server, player, club, asked)) return code;
    auto& clubs = server.get<Clubs>();
    clubs.keep(club);
    clubs.push(club, kPushClubChange, {}, player.roleId());
    return clubs.now(club, player);
  };
  handleMember(server, ask, answer);
}

int changeNotice(Server& server, PlayerData&, Club& club, const Words& asked) {
  // No value means that the words are refused, and the old notice stays.
  const auto words = wordsForOthers(server, asked.text, kLongestNotice);
  if (!words) return codes::kBadRequest;
  club.manifesto = *words;
  return 0;
}

int changeIcon(Server& server, PlayerData&, Club& club, const Icon& asked) {
  if (!isIcon(server, asked.icon)) return codes::kBadRequest;
  club.icon = asked.icon;
  return 0;
}

int rename(Server& server, PlayerData& player, Club& club, const Name& asked) {
  // The present name is refused before anything is paid for it.
  if (asked.name == club.name) return codes::kBadRequest;
  if (const int code = checkName(server, asked.name, club.id)) return code;
  club.name = asked.name;
  // The result of paying is the result of the rename. If spend() refuses, handleLeader() returns
  // its code before keep().
  return spend(
      player, {{std::string(CurrencyIdKind::kDiamond), server.world().config().constant("Club_RenameCost").integer()}});
}

int setWelcome(Server& server, PlayerData& player, Club& club, const Welcome& asked) {
  const auto wordings = static_cast<int>(server.world().config().constant("Club_WelcomeMsg").size());
  // Index 0 stands for the leader's own text, and 1 up to the number of wordings for a ready one.
  // With 5 wordings, 9 becomes 5, while -1 or a missing index becomes 0. A ready wording leaves
  // the club's own text unchanged.
  club.welcomeIndex = std::clamp(asked.index.value_or(0), 0, wordings);
  if (club.welcomeIndex == 0) {
    const auto own = wordsForOthers(server, asked.text.value_or(""), kLongestNotice);
    if (!own) return codes::kBadRequest;
    club.welcome = *own;
  }
  server.get<Clubs>().storeForLeader(player, club);
  return 0;
}

int sendLetter(Server& server, PlayerData& player, Club& club, const Letter& asked) {
  ConfigReader& config = server.world().config();
  const auto letter = wordsForOthers(server, asked.text, config.constant("Club_Mail_Number").integer());
  // Two limits apply: the configured one goes to wordsForOthers(), and kLongestLetter bounds the
  // size of the result. An empty letter is refused here too, before it uses up one of the leader's
  // mails.
  if (!letter || letter->empty() || letter->size() > kLongestLetter) return codes::kBadRequest;
  if (club.mails >= config.constant("Club_MailTimes").integer()) return kNoMailsLeft;
  // Counted before storeForLeader(), so that what is stored includes this letter.
  ++club.mails;
  server.get<Clubs>().storeForLeader(player, club);
  const Value words = Value::map({{"text", *letter}, {"name", player.at("player.nickname")}});
  // Neighbours are sorted out before server.player() is asked, and a member for whom it returns
  // null is skipped.
  for (const auto& [rid, member] : club.members)
    if (PlayerData* reader = Neighbours::isNeighbour(rid) ? nullptr : server.player(rid))
      sendMail(*reader, "Mail_Club_Letter", words);
  return 0;
}

/// On Mondays, mails a member a letter of thanks in the leader's name, with another text each week.
void thankOnMonday(Server& server, PlayerData& player) {
  auto& clubs = server.get<Clubs>();
  const auto& time = server.world().get<TimeUtil>();
  if (time.getWeek(time.now()) != 1) return;
  const auto club = clubs.of(player);
  // The leader gets no thanks from himself.
  if (!club || club->leader() == player.roleId()) return;
  // Six texts take turns. On day 70, 70 / 7 = 10 and 10 % 6 + 1 = 5, so the key ends in "_5"; the
  // first text has a key without a number.
  const std::string number = std::to_string(clubs.today() / 7 % 6 + 1);
  sendMail(player, number == "1" ? "Mail_Club_Monday" : "Mail_Club_Monday_" + number,
           Value::map({{"leader", server.get<Neighbours>().resident(club->leader()).name}}));
}

}  // namespace

// Ranks clubs in a list that is made of players: a club stands there as its leader's role id, and
// a role id is traced back to its club. The order is held by a shared pointer, because the
// returned functions go on using it after this call.
Ranks::Order rankingOf(Server& server, std::function<std::vector<std::pair<std::int64_t, std::string>>()> clubs) {
  // The clubs, the best first. They are sorted whenever a page or a place is asked for; `more` then uses the same
  // order.
  const auto ranked = std::make_shared<std::vector<std::pair<std::int64_t, std::string>>>();
  // Finds the player's club by its id, so any member gets the place of the club, not just its
  // leader. The result is end() when the club isn't in the order.
  const auto find = [&server, ranked](std::string_view rid) {
    const std::string own = server.get<Clubs>().clubOf(rid);
    return std::find_if(ranked->begin(), ranked->end(), [&](const auto& one) { return one.second == own; });
  };
  return {.places =
              [&server, ranked, clubs](int from, int to) {
                *ranked = clubs();
                std::vector<std::string> leaders;
                // Ranks count from 1, so `from` must be at least 1. The end is cut to the number
                // of clubs: places 1 to 20 of 3 clubs give 3 leaders.
                for (int rank = from; rank <= std::min(to, static_cast<int>(ranked->size())); ++rank)
                  leaders.push_back(server.get<Clubs>().leaderOf((*ranked)[static_cast<std::size_t>(rank) - 1].second));
                return leaders;
              },
          .placeOf =
              [ranked, clubs, find](std::string_view rid) {
                *ranked = clubs();
                const auto found = find(rid);
                // 0 means that the player has no place; the first club has place 1.
                return found == ranked->end() ? 0 : static_cast<int>(found - ranked->begin()) + 1;
              },
          .size = [ranked] { return static_cast<int>(ranked->size()); },
          .more =
              [&server, ranked, find](std::string_view rid, Value& row) {
                const auto found = find(rid);
                row.set("value", found == ranked->end() ? 0 : found->first);
                if (found != ranked->end()) row.set("clubIcon", server.get<Clubs>().iconOf(found->second));
              }};
}

namespace features {

void club(Server& server) {
  handleAnybody(server, kClubInfo, clubhouse);
  // The short form of clubhouse(): it sends no log lines and leaves "club.seen" alone, so that the
  // lines are still new when the full request comes. The derby isn't filled in either.
  handleAnybody(server, kClubSimpleInfo, [](Server& server, PlayerData& player) {
    const auto club = server.get<Clubs>().of(player);
    if (!club) return Clubhouse();
    return Clubhouse{.club = server.get<Clubs>().describe(*club, player.roleId()),
                     .today = {{.kettle = hasDailyGift(player)}}};
  });
  handleAnybody(server, kTargetClubInfo,
                [](Server& server, PlayerData& player, const OfClub& asked) -> AnswerTo<ClubNow> {
                  const auto club = server.get<Clubs>().read(asked.clubId);
                  if (!club) return kClubGone;
                  return server.get<Clubs>().now(*club, player);
                });
  handleAnybody(server, kCreateClub, foundForDiamonds);
  handleAnybody(server, kCreateClubFree, foundForFree);
  handleMember(server, kLogList, clubLog);
  handleLeader(server, kChangeAnnounce, changeNotice);
  handleLeader(server, kModifyAnnounce, changeNotice);
  handleLeader(server, kChangeHeadImg, changeIcon);
  handleLeader(server, kChangeName, rename);
  handleLeader(server, kSetWelcome, setWelcome);
  handleLeader(server, kSendMail, sendLetter);
  server.onNewDay([&server](PlayerData& player) { thankOnMonday(server, player); });
  resetBy(server, "Club_MailTimes", "player.playerClub.sendClubMailCount.value");
  // The ranking gets a function instead of a finished list, so that each sorting sees the clubs'
  // present levels.
  server.get<Ranks>().add(protocol::rank::listKey(protocol::rank::kClub),
                          rankingOf(server, [&server] { return server.get<Clubs>().byLevel(); }));

  clubJoining(server);
  clubMembers(server);
  clubDonations(server);
  clubTrunk(server);
  clubTraining(server);
  clubBoss(server);
  clubArena(server);
  clubBonus(server);
  clubDebug(server);
}

}  // namespace features
}  // namespace qel
