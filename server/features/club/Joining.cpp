// Requests for joining a club: the list of clubs, applications, answers to applicants, and invitations.
#include <algorithm>

#include "common/Utf8.h"
#include "config/ConfigReader.h"
#include "legs/StringChecker.h"
#include "legs/TimeUtil.h"
#include "protocol/chat.h"
#include "protocol/develop.h"
#include "protocol/rank.h"
#include "qel/gameplay/develop/model/unlock/SystemKeeper.h"
#include "server/core/Goods.h"
#include "server/core/Mail.h"
#include "server/features/chat/ChatHall.h"
#include "server/features/club/ClubFacts.h"
#include "server/features/club/ClubFinder.h"
#include "server/features/club/ClubRequests.h"
#include "server/features/friends/Friends.h"
#include "server/neighbours/Neighbours.h"

namespace qel {
namespace {

using namespace protocol::club;
namespace codes = protocol::develop;
using protocol::chat::ChatRoomType;
using protocol::chat::MessageType;

// Brings players and clubs together from both sides: players apply, search or follow invitations,
// and members answer, recruit and invite. An application is held twice, in the player's secret
// data and among the club's applicants, so whoever changes one side has to mind the other; the
// readers treat an application found on one side only as void. Players who come by themselves pass
// through enter and Clubs::join, accepted applicants through Clubs::accept, and neighbours are
// added directly by invite. Changes to a club last only when Clubs::keep follows them.
constexpr const char* kFunction = "Club_System";
// The first limit is for the open applications of one player, the second for those waiting at one
// club. apply checks both before it writes to either side.
constexpr std::size_t kMostApplications = 5, kMostApplicants = 100;

// Asks the world of the given player, so for a guest the answer is about the guest and not about
// whoever invites him.
bool hasClubs(PlayerData& player) { return bool(SystemKeeper(player.world()).isUnlock(kFunction)); }
std::int64_t now(Server& server) { return server.world().get<TimeUtil>().now(); }
// Positions are compared by number, the higher rank having the lower one. A new position in the
// enum must keep this order, or it gains or loses the right to answer here.
bool mayAnswerApplicants(const Club& club, const PlayerData& player) {
  return club.positionOf(player.roleId()) <= ClubPosition::kElite;
}
/// Parameters of a chat message that opens the club when it is tapped.
Value linkTo(const Club& club) {
  return Value::map({{"club", club.name}, {"link", "view://ClubView&viewType=push&clubId=" + club.id}});
}

// Limits both a page of playersToInvite and the ids that inviteAll takes, so that one request can
// cover a whole page.
std::size_t mostAtOnce(Server& server) {
  return static_cast<std::size_t>(server.world().config().constant("Club_InviteNumber").integer());
}

// The common last step of apply, quickJoin and acceptInvitation. The club is described after
// joining, so the answer already shows the player in it.
AnswerTo<ClubNow> enter(Server& server, PlayerData& player, Club& club) {
  auto& clubs = server.get<Clubs>();
  if (const int code = clubs.join(player, club)) return code;
  return clubs.now(club, player);
}

// Clears the player's side only; the caller takes care of the club's applicants. It looks through
// the const access first and writes only when there is something to erase.
void forgetApplication(PlayerData& player, std::string_view clubId) {
  if (std::as_const(player).secret(Clubs::kApplications).contains(clubId))
    player.secret(Clubs::kApplications).erase(clubId);
}

/// Invites somebody to the club. Neighbours join at once, real players get an invitation. Returns 0, or the ResultCode
/// to refuse with.
int invite(Server& server, PlayerData& player, Club& club, const std::string& rid) {
  auto& clubs = server.get<Clubs>();
  if (isFull(server, club)) return kClubFull;
  // Being in a club rules out a real player, but not a neighbour whom Clubs counts as free.
  if (!clubs.clubOf(rid).empty() && !(Neighbours::isNeighbour(rid) && clubs.isFree(rid)))
    return player.because(kHasClub, "Club_GuestHasClub");
  if (Neighbours::isNeighbour(rid)) {
    const auto& town = server.get<Neighbours>();
    if (!town.neighbour(rid)) return codes::kBadRequest;
    // A neighbour takes his seat at once, so the members themselves are counted against the limit
    // here: 30 members with a limit of 30 leave no seat.
    if (static_cast<int>(club.members.size()) >= memberLimit(server, club)) return kClubFull;
    clubs.addNeighbour(rid, club);
    clubs.note(club, "Club_News_Join", Value::map({{"name", town.resident(rid).name}}));
    clubs.keep(club);
    return 0;
  }
  PlayerData* guest = server.player(rid);
  if (!guest || !hasClubs(*guest)) return codes::kBadRequest;
  if (clubs.isInvited(*guest, club.id)) return kAskedAlready;
  // A guest who ignores the player gets no invitation, and the player isn't told.
  if (server.get<Friends>().ignores(*guest, player.roleId())) return 0;
  // The invitation is written to the guest's data alone. The club stays as it was, so nothing is
  // kept here, unlike in the neighbour's branch.
  guest->secret(Clubs::kInvitations).set(club.id, now(server));
  const Value line = Value::map({{"key", "Club_Invited"}, {"params", linkTo(club)}});
  server.get<ChatHall>().postPrivate(
      player, *guest,
      Value::map({{"type", static_cast<int>(MessageType::kSystem)}, {"sender", player.roleId()}, {"params", line}}));
  // Described for the guest's id, not the sender's, since the guest is the one who sees it.
  guest->push(kPushRecommend, ClubNow{clubs.describe(club, rid)});
  return 0;
}

// --- for players who look for a club

AnswerTo<ClubNow> apply(Server& server, PlayerData& player, const OfClub& asked) {
  auto& clubs = server.get<Clubs>();
  if (const int code = refuseLocked(player, kFunction)) return code;
  if (!clubs.clubOf(player).empty()) return kHasClub;
  auto club = clubs.read(asked.clubId);
  if (!club) return kClubGone;
  // An invitation goes before the ignore list, the conditions and the check for room below.
  // Further down, it would be worthless to a player who misses the club's conditions.
  if (clubs.isInvited(player, club->id)) return enter(server, player, *club);
  // Answers with the same code as unmet conditions, so the player doesn't learn that the leader
  // ignores him.
  if (server.get<Friends>().isIgnoredBy(player, club->leader())) return kMayNotJoin;
  const double combat = server.get<Neighbours>().combat(player.roleId());
  if (club->conditions.obstacleFor(player.at("player.level").integer(), combat) != JoinObstacle::kNone)
    return kMayNotJoin;
  if (isFull(server, *club)) return kClubFull;
  // Neighbours who lead accept everybody.
  if (club->conditions.type == ClubAuditType::kFreeOpen || Neighbours::isNeighbour(club->leader()))
    return enter(server, player, *club);
  // Old applications have to go before the count below, or they would use up the player's places.
  clubs.forgetOldApplications(player);
  // A copy, written back only after the last refusal, so a refused request leaves the stored
  // applications alone.
  Value open = player.secret(Clubs::kApplications);
  if (open.contains(club->id)) return kAskedAlready;
  if (open.size() >= kMostApplications)
    return player.because(kAskedAlready, "Club_AskedOthers", Value::map({{"num", kMostApplications}}));
  if (club->applicants.size() >= kMostApplicants) return kMayNotJoin;
  open.set(club->id, now(server));
  player.secret(Clubs::kApplications) = open;
  // The club's side of the same application. Without it, applications would drop the entry as void
  // the next time the player looks at his list.
  club->applicants[player.roleId()] = now(server);
  clubs.keep(*club);
  clubs.pushToElite(*club, kPushRedPoint, {.apply = true});
  // Carries no club, unlike the answer of enter, because the player is still waiting.
  return ClubNow();
}

int withdrawApplication(Server& server, PlayerData& player, const OfClub& asked) {
  auto& clubs = server.get<Clubs>();
  // The player's side is cleared even if the club no longer exists. Withdrawing twice does no
  // harm: the club is kept only if an applicant was really erased.
  forgetApplication(player, asked.clubId);
  if (auto club = clubs.read(asked.clubId); club && club->applicants.erase(player.roleId())) clubs.keep(*club);
  return 0;
}

/// The clubs to which the player has applied. Applications to clubs that were closed since are deleted.
Rows applications(Server& server, PlayerData& player) {
  auto& clubs = server.get<Clubs>();
  Rows rows;
  // Must be a copy, since forgetApplication erases from the stored value while this loop runs.
  const Value asked = std::as_const(player).secret(Clubs::kApplications);
  // Shown only when both sides agree. If the club is gone or has dropped the applicant, the
  // player's half is erased here.
  for (const auto& [id, time] : asked.members())
    if (const auto club = clubs.read(id); club && club->applicants.contains(player.roleId()))
      rows.lb.push_back(clubs.describe(*club, player.roleId()));
    else
      forgetApplication(player, id);
  return rows;
}

AnswerTo<ClubNow> quickJoin(Server& server, PlayerData& player) {
  auto& clubs = server.get<Clubs>();
  if (const int code = refuseLocked(player, kFunction)) return code;
  if (!clubs.clubOf(player).empty()) return kHasClub;
  auto club = clubs.read(server.get<ClubFinder>().bestFor(player));
  // Also the answer when the finder has no club to offer.
  if (!club) return kClubFull;
  return enter(server, player, *club);
}

Rows search(Server& server, PlayerData& player, const ClubSearch& asked) {
  auto& clubs = server.get<Clubs>();
  const std::string name = cleanText(asked.name);
  auto& finder = server.get<ClubFinder>();
  // Without a name only clubs with room are listed; a search by name takes what the finder has
  // under it.
  std::vector<std::string> found = name.empty() ? finder.withRoom() : finder.named(name);
  const std::string best = name.empty() ? finder.bestFor(player) : std::string();
  std::ranges::stable_partition(found, [&](const std::string& id) { return id == best; });
  // Clubs that have invited the player come first, then those to which he has applied, then the best one to join.
  const Value& open = std::as_const(player).secret(Clubs::kApplications);
  // The partitions are stable and run from the weakest wish to the strongest. Take A, B, C, D with
  // C the best, D inviting and B applied to: the first pass gives C A B D, this one D C A B, and
  // the last, which starts after the invited clubs, D B C A.
  const auto after = std::stable_partition(found.begin(), found.end(),
                                           [&](const std::string& id) { return clubs.isInvited(player, id); });
  std::stable_partition(after, found.end(), [&](const std::string& id) { return open.contains(id); });
  const auto row = [&](std::size_t place) {
    Value club = clubs.describe(*clubs.read(found[place]), player.roleId());
    club.set("best", found[place] == best);
    return club;
  };
  return {.lb = clubPage(asked, found.size(), row), .total = static_cast<int>(found.size())};
}

AnswerTo<ClubNow> acceptInvitation(Server& server, PlayerData& player, const OfClub& asked) {
  auto& clubs = server.get<Clubs>();
  auto club = clubs.read(asked.clubId);
  if (!club) return kClubGone;
  // Checked against the stored invitations, since the club id comes from the client and enter asks
  // for no conditions.
  if (!clubs.isInvited(player, club->id)) return kMayNotJoin;
  return enter(server, player, *club);
}

int declineInvitation(Server& server, PlayerData& player, const OfClub& asked) {
  server.get<Clubs>().declineForToday(player, asked.clubId);
  return 0;
}

// --- for the leader and the elite members

AnswerTo<Rows> applicants(Server& server, PlayerData& player, const Club& club, const Page& asked) {
  if (!mayAnswerApplicants(club, player)) return kNotAllowed;
  // The time stands first in the pair so that it decides the order. Sorting from the reverse end
  // puts the latest application on top.
  std::vector<std::pair<std::int64_t, std::string>> asking;
  for (const auto& [rid, time] : club.applicants) asking.emplace_back(time, rid);
  std::sort(asking.rbegin(), asking.rend());
  const auto row = [&](std::size_t place) {
    Value row = server.get<Friends>().card(asking[place].second);
    row.set("applyTime", asking[place].first);
    return row;
  };
  // The count covers all applicants, not just the page.
  return Rows{.lb = clubPage(asked, asking.size(), row), .hasApplyCount = static_cast<int>(asking.size())};
}

AnswerTo<AcceptedApplicant> acceptApplicant(Server& server, PlayerData& player, Club& club, const OfPlayer& asked) {
  auto& clubs = server.get<Clubs>();
  if (!mayAnswerApplicants(club, player)) return kNotAllowed;
  const std::string& rid = asked.rid;
  const bool waits = club.applicants.contains(rid);
  if (waits && Neighbours::isNeighbour(rid)) {
    // A neighbour has no player data to accept, so he comes in through invite. If that refuses, he
    // stays among the applicants and can be tried again.
    if (const int code = invite(server, player, club, rid)) return code;
    club.applicants.erase(rid);
    // invite has kept the club before the applicant was erased, so it is kept once more.
    clubs.keep(club);
    return AcceptedApplicant{.club = clubs.describe(club, player.roleId())};
  }
  PlayerData* applicant = waits ? server.player(rid) : nullptr;
  // An id that isn't waiting leaves applicant null and ends here too, as does an application that
  // survives on the club's side only.
  if (!applicant || !clubs.hasApplied(*applicant, club)) {
    // The applicant has withdrawn the application or joined another club, or another member has already answered.
    if (club.applicants.erase(rid)) clubs.keep(club);
    // Not a refusal: the member gets the club as it is now, with a mark that this applicant is
    // gone.
    return AcceptedApplicant{.gone = true, .club = clubs.describe(club, player.roleId())};
  }
  if (const int code = clubs.accept(*applicant, club)) return code;
  return AcceptedApplicant{.club = clubs.describe(club, player.roleId())};
}

AnswerTo<ClubNow> refuseApplicants(Server& server, PlayerData& player, Club& club, const OfPlayer& asked) {
  auto& clubs = server.get<Clubs>();
  if (!mayAnswerApplicants(club, player)) return kNotAllowed;
  // A copy, because erasing from the club's own map would destroy the entry that the loop stands
  // on.
  const auto asking = club.applicants;
  for (const auto& [one, since] : asking) {
    // The word "All" refuses everybody; any other value refuses only the applicant with that id.
    if (asked.rid != "All" && asked.rid != one) continue;
    club.applicants.erase(one);
    PlayerData* applicant = server.player(one);
    if (!applicant) continue;
    forgetApplication(*applicant, club.id);
    // Whoever has found another club meanwhile gets no letter about this one.
    if (clubs.clubOf(*applicant).empty()) sendMail(server, one, "Mail_Club_No", Value::map({{"clubName", club.name}}));
  }
  clubs.keep(club);
  return clubs.now(club, player);
}

/// The highest conditions that the leader may set: the highest level and combat among the members.
JoinTerms highestTerms(Server& server, const Club& club) {
  const auto& town = server.get<Neighbours>();
  int level = 0;
  double combat = 0;
  // The two maxima are taken apart and may come from different members: level 40 with combat 900
  // and level 35 with combat 1200 give 40 and 1200.
  for (const auto& [rid, member] : club.members) {
    level = std::max(level, town.level(rid));
    combat = std::max(combat, town.combat(rid));
  }
  return {.level = level, .combat = combat};
}

AnswerTo<ClubNow> setTerms(Server& server, PlayerData& player, Club& club, const JoinTerms& asked) {
  auto& clubs = server.get<Clubs>();
  if (club.positionOf(player.roleId()) != ClubPosition::kProprieter) return kNotAllowed;
  // A level or combat that the client leaves out becomes 0, it doesn't keep the old condition.
  const ClubAuditCondition door{static_cast<ClubAuditType>(asked.type), asked.level.value_or(0),
                                asked.combat.value_or(0)};
  // The type is cast from a plain number, so its range is checked afterwards. The combat is tested
  // as not at least 0 because this also catches NaN, which a test for less than 0 would let
  // through.
  if (door.type < ClubAuditType::kFreeOpen || door.type > ClubAuditType::kClose || door.level < 0 ||
      !(door.combat >= 0))
    return codes::kBadRequest;
  const JoinTerms most = highestTerms(server, club);
  // The strongest member may have left while the leader was choosing.
  if (door.level > *most.level || door.combat > *most.combat) return codes::kBadRequest;
  club.conditions = door;
  clubs.keep(club);
  clubs.push(club, kPushClubChange, {}, player.roleId());
  return clubs.now(club, player);
}

/// Posts a call for members in the chat of the town.
AnswerTo<RecruitSent> recruit(Server& server, PlayerData& player, Club& club) {
  auto& clubs = server.get<Clubs>();
  if (!mayAnswerApplicants(club, player)) return kNotAllowed;
  // Counted from the last call. If the constant were 600, a call at 1000 would block the next
  // until 1599 and allow it at 1600.
  if (now(server) - club.recruitTime < server.world().config().constant("Club_Invite_Cd").integer()) return kTooSoon;
  club.recruitTime = now(server);
  clubs.keep(club);
  const Value line = Value::map({{"key", "Club_Recruit"}, {"params", linkTo(club)}, {"messageSubType", "ClubRecruit"}});
  server.get<ChatHall>().post(
      {ChatRoomType::kWorld, "all"},
      Value::map({{"type", static_cast<int>(MessageType::kSystem)}, {"sender", player.roleId()}, {"params", line}}));
  return RecruitSent{club.recruitTime};
}

/// A page of players whom the club can invite: friends, then other real players without a club, then neighbours.
Rows playersToInvite(Server& server, PlayerData& player, const Club& club, const InviteSearch& asked) {
  auto& clubs = server.get<Clubs>();
  const auto& friends = server.get<Friends>();
  const auto& town = server.get<Neighbours>();
  // The same rule about clubs as in invite, so that nobody is listed who would be refused for
  // having one.
  const auto isFree = [&](const std::string& rid) {
    return !club.members.contains(rid) &&
           (Neighbours::isNeighbour(rid) ? clubs.isFree(rid) : clubs.clubOf(rid).empty());
  };
  std::vector<std::string> free = friends.of(player);
  std::erase_if(free, [&](const std::string& rid) {
    return !town.canUse(rid, kFunction) || town.staysAway(rid) || !isFree(rid);
  });
  // One button invites all listed players, so nobody whom the player ignores may be among them.
  const auto isStranger = [&](const std::string& rid) {
    return !friends.areFriends(player, rid) && !friends.ignores(player, rid) && isFree(rid);
  };
  const std::vector<std::string> others =
      town.findOthers(player, kFunction, 200, Neighbours::Among::Everybody, isStranger);
  free.insert(free.end(), others.begin(), others.end());
  // A reference into the player's secret data: it holds the place where the next page starts, and
  // the assignment below moves it on.
  Value& shown = player.secret("club.inviteFrom");
  std::size_t from = asked.others.value_or(false) ? static_cast<std::size_t>(shown.integer()) : 0;
  // Starts over after the last page, and also when the list has become shorter since. With 25
  // persons and 10 at once, the pages start at 0, 10 and 20; then 30 is past the end and becomes
  // 0.
  if (from >= free.size()) from = 0;
  shown = from + mostAtOnce(server);
  Rows rows{.total = static_cast<int>(free.size())};
  for (std::size_t i = from; i < std::min(from + mostAtOnce(server), free.size()); ++i) {
    Value row = server.get<Friends>().card(free[i]);
    const PlayerData* person = Neighbours::isNeighbour(free[i]) ? nullptr : server.player(free[i]);
    // Neighbours are never marked as invited, since they join at once instead of getting an
    // invitation.
    row.set("isInvited", person && clubs.isInvited(*person, club.id));
    // A rank of 0 means that the person isn't on the list, and the field is left out.
    if (const int rank = server.get<Ranks>().rankOf(protocol::rank::listKey(protocol::rank::kCombat), free[i]))
      row.set("rank", rank);
    rows.lb.push_back(std::move(row));
  }
  return rows;
}

/// Invites several players. Refused only when none of them can be invited, since some may have been invited before.
AnswerTo<ClubNow> inviteAll(Server& server, PlayerData& player, Club& club, const ManyPlayers& asked) {
  auto& clubs = server.get<Clubs>();
  const std::vector<std::string>& rids = asked.rids;
  if (!mayAnswerApplicants(club, player)) return kNotAllowed;
  int refused = 0, invited = 0;
  // Ids beyond the limit are passed over without an error.
  for (std::size_t i = 0; i < std::min(rids.size(), mostAtOnce(server)); ++i)
    if (const int code = invite(server, player, club, rids[i]))
      refused = code;
    else
      ++invited;
  // If three invitations give kAskedAlready, 0 and kClubFull, the request succeeds. If all fail,
  // the last code is returned. An empty list leaves both numbers at 0 and simply answers with the
  // club.
  if (!invited && refused) return refused;
  return clubs.now(club, player);
}
// Goes through inviteAll for the check of the position. With a single id, a refusal by invite
// reaches the client as its own code.
AnswerTo<ClubNow> inviteOne(Server& server, PlayerData& player, Club& club, const OfPlayer& asked) {
  return inviteAll(server, player, club, {.rids = {asked.rid}});
}

}  // namespace

// Handlers under handleAnybody get no club and have to read the one they need, while those under
// handleMember are handed the player's own club.
void clubJoining(Server& server) {
  handleAnybody(server, kApplyEnterClub, apply);
  handleAnybody(server, kCancelJoinApply, withdrawApplication);
  handleAnybody(server, kApplyList, applications);
  handleAnybody(server, kQuickJoinClub, quickJoin);
  handleAnybody(server, kSearchClub, search);
  handleAnybody(server, kAgreeInvite, acceptInvitation);
  handleAnybody(server, kDenyInvite, declineInvitation);
  handleMember(server, kAuditList, applicants);
  handleMember(server, kAgreeApply, acceptApplicant);
  handleMember(server, kRefuseApply, refuseApplicants);
  handleMember(server, kThresholdMax,
               [](Server& server, PlayerData&, Club& club) { return highestTerms(server, club); });
  handleMember(server, kSetThreshold, setTerms);
  handleMember(server, kSendRecruit, recruit);
  handleMember(server, kInviteList, playersToInvite);
  handleMember(server, kInviteOne, inviteOne);
  handleMember(server, kInviteAll, inviteAll);
}

}  // namespace qel
