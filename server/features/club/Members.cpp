// Requests about a club's members: their list, their positions, and leaving the club.
#include <algorithm>
#include <tuple>

#include "protocol/develop.h"
#include "qel/gameplay/club/model/ClubTechnology.h"
#include "server/core/Mail.h"
#include "server/features/club/ClubFacts.h"
#include "server/features/club/ClubRequests.h"
#include "server/features/friends/Friends.h"
#include "server/neighbours/Neighbours.h"

namespace qel {
namespace {

using namespace protocol::club;
namespace codes = protocol::develop;

// Without a club id, the player's own club is listed. Pairs are sorted as a whole, so the role id
// breaks ties between equal merits. The asking player's own row goes into pr only if he belongs to
// the listed club.
AnswerTo<Rows> members(Server& server, PlayerData& player, const MemberPage& asked) {
  auto& clubs = server.get<Clubs>();
  const auto& town = server.get<Neighbours>();
  const auto club = asked.clubId ? clubs.read(*asked.clubId) : clubs.of(player);
  if (!club) return kClubGone;
  // {offline, neighbour, position, minus the donations}: members who are online come first, then real players.
  using Merits = std::tuple<bool, bool, int, int>;
  std::vector<std::pair<Merits, std::string>> order;
  // false sorts before true and smaller numbers come first, hence the negated online flag and
  // gifts: between equal positions, 500 gifts count as -500 and precede 200 gifts at -200.
  for (const auto& [rid, member] : club->members)
    order.emplace_back(
        Merits(!town.online(rid), Neighbours::isNeighbour(rid), static_cast<int>(member.position), -member.gifts), rid);
  std::ranges::sort(order);
  const auto row = [&](const std::string& rid) {
    const ClubMember& member = club->members.at(rid);
    Value row = server.get<Friends>().card(rid);
    row.set("position", static_cast<int>(member.position));
    row.set("joined", member.joined);
    row.set("gifts", member.gifts);
    const auto cheered = club->training.cheered.find(rid);
    // Tells whether the asking player himself has cheered for this member; a member without an
    // entry in the map has had no cheers.
    row.set("cheered", cheered != club->training.cheered.end() &&
                           std::ranges::find(cheered->second, player.roleId()) != cheered->second.end());
    return row;
  };
  Rows rows{.lb = clubPage(asked, order.size(), [&](std::size_t place) { return row(order[place].second); })};
  if (club->members.contains(player.roleId())) rows.pr = row(player.roleId());
  return rows;
}

AnswerTo<ClubNow> kickOut(Server& server, PlayerData& player, Club& club, const OfPlayer& asked) {
  auto& clubs = server.get<Clubs>();
  const ClubPosition own = club.positionOf(player.roleId()), other = club.positionOf(asked.rid);
  if (other == ClubPosition::kNone) return codes::kBadRequest;
  // A smaller value is a higher rank. An elite member can remove plain members but not another
  // elite member, whose value is equal, and for the same reason nobody can remove himself.
  if (own > ClubPosition::kElite || other <= own) return kNotAllowed;
  if (Neighbours::isNeighbour(asked.rid)) {
    clubs.removeNeighbour(asked.rid, club);
  } else if (PlayerData* member = server.player(asked.rid)) {
    clubs.leave(*member, club);
    sendMail(server, asked.rid, "Mail_Club_Left", Value::map({{"clubName", club.name}}));
    member->push(kPushClubChange, {});
  }
  return clubs.now(club, player);
}

AnswerTo<ClubNow> changePosition(Server& server, PlayerData& player, Club& club, const NewPosition& asked) {
  auto& clubs = server.get<Clubs>();
  const std::string& rid = asked.rid;
  // Naming oneself is a request to lead, whatever position was asked for, so a leader can't demote
  // himself here. A nonzero code from askToLead becomes the answer.
  if (rid == player.roleId()) {
    if (const int code = clubs.askToLead(player, club)) return code;
    return clubs.now(club, player);
  }
  // The cast takes any number the request holds, so the range check below has to come before the
  // position is stored.
  const auto position = static_cast<ClubPosition>(asked.position);
  if (club.positionOf(player.roleId()) != ClubPosition::kProprieter) return kNotAllowed;
  if (club.positionOf(rid) == ClubPosition::kNone || position < ClubPosition::kProprieter ||
      position > ClubPosition::kMember)
    return codes::kBadRequest;
  if (position == ClubPosition::kProprieter) {
    // Only a real player can be made the leader.
    if (Neighbours::isNeighbour(rid)) return kNotAllowed;
    clubs.makeLeader(rid, club);
  } else if (club.positionOf(rid) != position) {
    // The member's position differs from elite here, so he isn't in the count yet: with a limit of
    // 3, he is accepted at count 2 and refused at count 3.
    if (position == ClubPosition::kElite &&
        club.count(ClubPosition::kElite) >= technologyOf(server, club).getEliteLimit())
      return kEliteFull;
    // The subscript would add an unknown id to the club; the kNone check above has already turned
    // such ids away.
    club.members[rid].position = position;
    if (position == ClubPosition::kElite)
      clubs.note(club, "Club_News_Helper", Value::map({{"name", server.get<Neighbours>().resident(rid).name}}));
    clubs.push(club, kPushPositionChange, {.positions = {{rid, asked.position}}}, player.roleId());
  }
  // This also runs when the member already had the asked position; nothing is noted or pushed
  // then.
  clubs.keep(club);
  return clubs.now(club, player);
}

int leave(Server& server, PlayerData& player, Club& club) {
  server.get<Clubs>().leave(player, club);
  return 0;
}

}  // namespace

// The member list looks up its club itself, so it also serves players who ask about a club other
// than their own. The other three requests are handed the club they act on.
void clubMembers(Server& server) {
  handleAnybody(server, kMemberList, members);
  handleMember(server, kKickOut, kickOut);
  handleMember(server, kChangePosition, changePosition);
  handleMember(server, kQuitClub, leave);
}

}  // namespace qel
