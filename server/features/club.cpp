// Clubs: founding one, finding one, the door, the members, and what the leader has to say. Gifts, Giant, Trunk,
// training and Derby stand in club/.
#include "protocol/club.h"

#include <algorithm>
#include <memory>
#include <utility>

#include "common/Tree.h"
#include "common/Utf8.h"
#include "config/ConfigReader.h"
#include "legs/StringChecker.h"
#include "legs/TimeUtil.h"
#include "protocol/chat.h"
#include "protocol/develop.h"
#include "qel/gameplay/club/model/ClubTechnology.h"
#include "qel/gameplay/develop/model/GameTypes.h"
#include "qel/gameplay/develop/model/unlock/SystemKeeper.h"
#include "server/core/Goods.h"
#include "server/core/Mail.h"
#include "server/core/Timing.h"
#include "server/core/Words.h"
#include "server/features/chat/ChatHall.h"
#include "server/features/club/ClubRequests.h"
#include "server/features/club/Derby.h"
#include "server/features/friends/Friends.h"
#include "server/neighbours/Neighbours.h"

namespace qel {
namespace {

using namespace protocol::club;
namespace codes = protocol::develop;
using protocol::chat::ChatRoomType;
using protocol::chat::MessageType;

constexpr const char* kAsked = Clubs::kAsked;
constexpr std::size_t kMostAsked = 5, kMostApplicants = 100;
constexpr std::size_t kPage = 20;
constexpr std::int64_t kLongestNotice = 50;
constexpr std::size_t kLongestLetterBytes = 301;

bool isOpen(PlayerData& player) { return bool(SystemKeeper(player.world()).isUnlock("Club_System")); }
std::int64_t now(Server& server) { return server.world().get<TimeUtil>().now(); }

int checkName(Server& server, std::string_view name) {
  const Value& length = server.world().config().constant("Club_NameLength");
  const auto letters = static_cast<std::int64_t>(utf8Length(name));
  if (letters < length.at(0).integer() || letters > length.at(1).integer() || cleanText(name) != name ||
      server.world().get<StringChecker>().isForbiddenName(name))
    return kBadName;
  return server.get<Clubs>().isNameTaken(name) ? kNameTaken : 0;
}

bool isIcon(Server& server, std::string_view icon) {
  for (const Value& one : server.world().config().constant("Club_Icon").items())
    if (one["id"].view() == icon) return true;
  return false;
}

Answer described(Clubs& clubs, const Club& club, const PlayerData& player) {
  return Value::map({{"club", clubs.describe(club, player.roleId())}});
}

// --- one's own club

Answer found(Server& server, PlayerData& player, const Value& params, bool free) {
  auto& clubs = server.get<Clubs>();
  if (!isOpen(player)) return Answer::refuse(codes::kLocked);
  if (!clubs.clubOf(player).empty()) return Answer::refuse(kHasClub);
  if (free && player.at("player.playerClub.joinedClubCount").integer() > 0)
    return Answer::refuse(codes::kConditionMissing);
  if (!isIcon(server, params["icon"].view())) return Answer::refuse(codes::kBadRequest);
  if (const int code = checkName(server, params["name"].view())) return Answer::refuse(code);
  const std::int64_t cost = free ? 0 : server.world().config().constant("Club_CreateCost").integer();
  if (cost > 0)
    if (const int code = spend(player, {{std::string(CurrencyIdKind::kDiamond), cost}})) return Answer::refuse(code);
  return described(clubs, clubs.found(player, params["name"].view(), params["icon"].view()), player);
}

/// What happened while the player was away comes with it, once.
Answer clubInfo(Server& server, PlayerData& player) {
  auto& clubs = server.get<Clubs>();
  const auto club = clubs.of(player);
  if (!club) return Value::map();
  Value news = Value::list();
  const std::int64_t seen = std::max(std::as_const(player).secret("club.seen").integer(),
                                     player.at("player.playerClub.lastJoinTime").integer());
  for (const ClubLine& line : club->log)
    if (line.time > seen) news.push(writeFields(line));
  if (!club->log.empty() && club->log.back().time != seen) player.secret("club.seen") = club->log.back().time;
  Value today = Value::map({{"kettle", kettleWhistles(server, player)}});
  if (const auto& derby = server.get<Derby>(); !derby.whyNot(player)) today.set("derby", derby.timesLeft(player));
  return Value::map({{"club", clubs.describe(*club, player.roleId())}, {"news", news}, {"today", today}});
}

// --- coming in

Answer answerInvite(Server& server, PlayerData& player, const Value& params, bool yes);

Answer apply(Server& server, PlayerData& player, const Value& params) {
  auto& clubs = server.get<Clubs>();
  if (!isOpen(player)) return Answer::refuse(codes::kLocked);
  if (!clubs.clubOf(player).empty()) return Answer::refuse(kHasClub);
  auto club = clubs.read(params["clubId"].view());
  if (!club) return Answer::refuse(kClubGone);
  if (clubs.isInvited(player, club->id)) return answerInvite(server, player, params, true);
  const std::int64_t level = player.at("player.level").integer();
  if (club->door.type == ClubAuditType::kClose ||
      !club->door.isMetBy(static_cast<int>(level), server.get<Neighbours>().combat(player.roleId())))
    return Answer::refuse(kDoorClosed);
  if (clubs.isFull(*club)) return Answer::refuse(kClubFull);
  // Neighbours who lead let everybody in.
  if (club->door.type == ClubAuditType::kFreeOpen || Neighbours::isNeighbour(club->leader())) {
    if (const int code = clubs.join(player, *club)) return Answer::refuse(code);
    return described(clubs, *club, player);
  }
  clubs.forgetOldQuestions(player);
  Value asked = player.secret(kAsked);
  if (asked.contains(club->id) || asked.size() >= kMostAsked || club->asking.size() >= kMostApplicants)
    return Answer::refuse(kAskedAlready);
  asked.set(club->id, now(server));
  player.secret(kAsked) = asked;
  club->asking[player.roleId()] = now(server);
  clubs.keep(*club);
  clubs.pushHelpers(*club, kPushRedPoint, Value::map({{"apply", true}}));
  return Value::map();
}

void forgetAsked(PlayerData& player, std::string_view clubId) {
  if (std::as_const(player).secret(kAsked).contains(clubId)) player.secret(kAsked).erase(clubId);
}

Answer cancelApply(Clubs& clubs, PlayerData& player, const Value& params) {
  forgetAsked(player, params["clubId"].view());
  if (auto club = clubs.read(params["clubId"].view()); club && club->asking.erase(player.roleId())) clubs.keep(*club);
  return Value::map();
}

/// Clubs that have closed since are no question any more.
Answer applyList(Clubs& clubs, PlayerData& player) {
  Value rows = Value::list();
  const Value asked = std::as_const(player).secret(kAsked);
  for (const auto& [id, time] : asked.members())
    if (const auto club = clubs.read(id); club && club->asking.contains(player.roleId()))
      rows.push(clubs.describe(*club, player.roleId()));
    else
      forgetAsked(player, id);
  return Value::map({{"lb", rows}});
}

Answer quickJoin(Server& server, PlayerData& player) {
  auto& clubs = server.get<Clubs>();
  if (!isOpen(player)) return Answer::refuse(codes::kLocked);
  if (!clubs.clubOf(player).empty()) return Answer::refuse(kHasClub);
  auto club = clubs.read(clubs.bestFor(player));
  if (!club) return Answer::refuse(kClubFull);
  if (const int code = clubs.join(player, *club)) return Answer::refuse(code);
  return described(clubs, *club, player);
}

Answer search(Clubs& clubs, PlayerData& player, const Value& params) {
  const std::string name = cleanText(params["name"].view());
  std::vector<std::string> found = name.empty() ? clubs.withChairs() : clubs.named(name);
  // Where the player is welcome comes first, then where he has asked, so that he can take it back.
  const Value& asked = std::as_const(player).secret(kAsked);
  const auto after = std::stable_partition(found.begin(), found.end(),
                                           [&](const std::string& id) { return clubs.isInvited(player, id); });
  std::stable_partition(after, found.end(), [&](const std::string& id) { return asked.contains(id); });
  Value page = clubPage(params, found.size(),
                        [&](std::size_t place) { return clubs.describe(*clubs.read(found[place]), player.roleId()); });
  page.set("total", found.size());
  return page;
}

// --- the door, for the leader and the helpers

int invite(Server& server, PlayerData& player, Club& club, const std::string& rid);

Answer auditList(Server& server, PlayerData&, Club& club, const Value& params) {
  std::vector<std::pair<std::int64_t, std::string>> asking;
  for (const auto& [rid, time] : club.asking) asking.emplace_back(time, rid);
  std::sort(asking.rbegin(), asking.rend());
  Value page = clubPage(params, asking.size(), [&](std::size_t place) {
    Value row = server.get<Friends>().card(asking[place].second);
    row.set("applyTime", asking[place].first);
    return row;
  });
  page.set("hasApplyCount", asking.size());
  return page;
}

Answer agree(Server& server, PlayerData& player, Club& club, const Value& params) {
  auto& clubs = server.get<Clubs>();
  if (club.positionOf(player.roleId()) > ClubPosition::kElite) return Answer::refuse(kNotAllowed);
  const std::string rid = params["rid"].text();
  if (!club.asking.contains(rid)) return Answer::refuse(codes::kBadRequest);
  if (Neighbours::isNeighbour(rid)) {
    if (const int code = invite(server, player, club, rid)) return Answer::refuse(code);
    club.asking.erase(rid);
    clubs.keep(club);
    return described(clubs, club, player);
  }
  PlayerData* applicant = server.player(rid);
  if (!applicant || !clubs.isAsking(*applicant, club)) {
    // He has found another club meanwhile: nobody waits at the door, and no chair is lost.
    club.asking.erase(rid);
    clubs.keep(club);
    return Value::map({{"gone", true}, {"club", clubs.describe(club, player.roleId())}});
  }
  if (const int code = clubs.letIn(*applicant, club)) return Answer::refuse(code);
  return described(clubs, club, player);
}

Answer refuse(Server& server, PlayerData& player, Club& club, const Value& params) {
  auto& clubs = server.get<Clubs>();
  if (club.positionOf(player.roleId()) > ClubPosition::kElite) return Answer::refuse(kNotAllowed);
  const std::string rid = params["rid"].text();
  const auto asking = club.asking;
  for (const auto& [one, since] : asking) {
    if (rid != "All" && rid != one) continue;
    club.asking.erase(one);
    PlayerData* applicant = server.player(one);
    if (!applicant) continue;
    forgetAsked(*applicant, club.id);
    if (clubs.clubOf(*applicant).empty()) sendMail(*applicant, "Mail_Club_No", Value::map({{"clubName", club.name}}));
  }
  clubs.keep(club);
  return described(clubs, club, player);
}

/// More than the strongest member has would shut the door for good.
ClubAuditCondition highestTerms(Server& server, const Club& club) {
  ClubAuditCondition most;
  const auto& town = server.get<Neighbours>();
  for (const auto& [rid, member] : club.members) {
    most.level = std::max(most.level, town.level(rid));
    most.combat = std::max(most.combat, town.combat(rid));
  }
  return most;
}

Answer setThreshold(Server& server, PlayerData& player, Club& club, const Value& params) {
  if (club.positionOf(player.roleId()) != ClubPosition::kProprieter) return Answer::refuse(kNotAllowed);
  const auto door = readFields<ClubAuditCondition>(params);
  const ClubAuditCondition most = highestTerms(server, club);
  if (door.type < ClubAuditType::kFreeOpen || door.type > ClubAuditType::kClose || door.level < 0 ||
      !(door.combat >= 0))
    return Answer::refuse(codes::kBadRequest);
  if (door.level > most.level || door.combat > most.combat) return Answer::refuse(kNotAllowed);
  club.door = door;
  server.get<Clubs>().keep(club);
  return described(server.get<Clubs>(), club, player);
}

Answer recruit(Server& server, PlayerData& player, Club& club, const Value&) {
  if (club.positionOf(player.roleId()) > ClubPosition::kElite) return Answer::refuse(kNotAllowed);
  if (now(server) - club.recruitTime < server.world().config().constant("Club_Invite_Cd").integer())
    return Answer::refuse(kTooSoon);
  club.recruitTime = now(server);
  server.get<Clubs>().keep(club);
  const Value params = Value::map({{"club", club.name}, {"link", "view://ClubView&viewType=push&clubId=" + club.id}});
  server.get<ChatHall>().post(
      {ChatRoomType::kWorld, "all"},
      Value::map(
          {{"type", static_cast<int>(MessageType::kSystem)},
           {"sender", player.roleId()},
           {"params", Value::map({{"key", "Club_Recruit"}, {"params", params}, {"messageSubType", "ClubRecruit"}})}}));
  return Value::map({{"recruitTime", club.recruitTime}});
}

// --- invitations

/// People who look for a club, then neighbours who would come; each time others.
Answer inviteList(Server& server, PlayerData& player, Club& club, const Value&) {
  auto& clubs = server.get<Clubs>();
  std::vector<std::string> free;
  for (const std::string& rid : server.get<Neighbours>().company(player, "Club_System", 200))
    if (!club.members.contains(rid) && (Neighbours::isNeighbour(rid) ? clubs.isFree(rid) : clubs.clubOf(rid).empty()))
      free.push_back(rid);
  const auto count = static_cast<std::size_t>(server.world().config().constant("Club_InviteNumber").integer());
  Value& shown = player.secret("club.inviteFrom");
  std::size_t from = static_cast<std::size_t>(shown.integer());
  if (from >= free.size()) from = 0;
  shown = from + count;
  Value rows = Value::list();
  for (std::size_t i = from; i < std::min(from + count, free.size()); ++i) {
    Value row = server.get<Friends>().card(free[i]);
    const PlayerData* person = Neighbours::isNeighbour(free[i]) ? nullptr : server.player(free[i]);
    row.set("isInvited", person && clubs.isInvited(*person, club.id));
    if (const int rank = server.get<Ranks>().rankOf(protocol::rank::listKey(protocol::rank::kCombat), free[i]))
      row.set("rank", rank);
    rows.push(row);
  }
  return Value::map({{"lb", rows}, {"total", free.size()}});
}

int invite(Server& server, PlayerData& player, Club& club, const std::string& rid) {
  auto& clubs = server.get<Clubs>();
  if (clubs.isFull(club)) return kClubFull;
  if (!clubs.clubOf(rid).empty() && !(Neighbours::isNeighbour(rid) && clubs.isFree(rid))) return kHasClub;
  if (Neighbours::isNeighbour(rid)) {
    if (!server.get<Neighbours>().neighbour(rid)) return codes::kBadRequest;
    if (static_cast<int>(club.members.size()) >= clubs.memberLimit(club)) return kClubFull;
    clubs.invite(rid, club);
    clubs.note(club, "Club_News_Join", Value::map({{"name", server.get<Neighbours>().resident(rid).name}}));
    clubs.keep(club);
    return 0;
  }
  PlayerData* guest = server.player(rid);
  if (!guest || !isOpen(*guest)) return codes::kBadRequest;
  if (clubs.isInvited(*guest, club.id)) return kAskedAlready;
  if (server.get<Friends>().ignores(*guest, player.roleId())) return 0;  // he need not know
  guest->secret(Clubs::kInvited).set(club.id, now(server));
  const Value params = Value::map({{"club", club.name}, {"link", "view://ClubView&viewType=push&clubId=" + club.id}});
  server.get<ChatHall>().whisper(player, *guest,
                                 Value::map({{"type", static_cast<int>(MessageType::kSystem)},
                                             {"sender", player.roleId()},
                                             {"params", Value::map({{"key", "Club_Invited"}, {"params", params}})}}));
  guest->push(kPushRecommend, Value::map({{"club", clubs.describe(club, rid)}}));
  return 0;
}

Answer inviteSome(Server& server, PlayerData& player, Club& club, const Value& rids) {
  if (club.positionOf(player.roleId()) > ClubPosition::kElite) return Answer::refuse(kNotAllowed);
  const auto most = static_cast<std::size_t>(server.world().config().constant("Club_InviteNumber").integer());
  int refused = 0, invited = 0;
  for (std::size_t i = 0; i < std::min(rids.size(), most); ++i)
    if (const int code = invite(server, player, club, rids.at(i).text()))
      refused = code;
    else
      ++invited;
  // Who was asked before stands in the same list, and the others still get theirs.
  if (!invited && refused) return Answer::refuse(refused);
  return described(server.get<Clubs>(), club, player);
}

Answer answerInvite(Server& server, PlayerData& player, const Value& params, bool yes) {
  auto& clubs = server.get<Clubs>();
  const std::string id = params["clubId"].text();
  if (!yes) {
    if (clubs.isInvited(player, id)) player.secret(Clubs::kInvited).erase(id);
    return Value::map();
  }
  auto club = clubs.read(id);
  if (!club) return Answer::refuse(kClubGone);
  if (!clubs.isInvited(player, id)) return Answer::refuse(kDoorClosed);
  if (const int code = clubs.join(player, *club)) return Answer::refuse(code);
  return described(clubs, *club, player);
}

// --- the members

Answer members(Server& server, PlayerData& player, const Value& params) {
  auto& clubs = server.get<Clubs>();
  const auto& town = server.get<Neighbours>();
  const auto club = params.has("clubId") ? clubs.read(params["clubId"].view()) : clubs.of(player);
  if (!club) return Answer::refuse(kClubGone);
  using Merits = std::tuple<bool, bool, int, int>;  // who is here comes first, then people
  std::vector<std::pair<Merits, std::string>> order;
  for (const auto& [rid, member] : club->members)
    order.emplace_back(
        Merits(!town.online(rid), Neighbours::isNeighbour(rid), static_cast<int>(member.position), -member.gifts), rid);
  std::sort(order.begin(), order.end());
  const auto row = [&](const std::string& rid) {
    const ClubMember& member = club->members.at(rid);
    Value row = server.get<Friends>().card(rid);
    row.set("position", static_cast<int>(member.position));
    row.set("joined", member.joined);
    row.set("gifts", member.gifts);
    const auto cheered = club->training.cheered.find(rid);
    row.set("cheered",
            cheered != club->training.cheered.end() &&
                std::find(cheered->second.begin(), cheered->second.end(), player.roleId()) != cheered->second.end());
    return row;
  };
  Value page = clubPage(params, order.size(), [&](std::size_t place) { return row(order[place].second); });
  if (club->members.contains(player.roleId())) page.set("pr", row(player.roleId()));
  return page;
}

Answer kickOut(Server& server, PlayerData& player, Club& club, const Value& params) {
  auto& clubs = server.get<Clubs>();
  const std::string rid = params["rid"].text();
  const ClubPosition own = club.positionOf(player.roleId()), other = club.positionOf(rid);
  if (other == ClubPosition::kNone) return Answer::refuse(codes::kBadRequest);
  if (own > ClubPosition::kElite || other <= own) return Answer::refuse(kNotAllowed);
  if (Neighbours::isNeighbour(rid)) {
    clubs.sendHome(rid, club);
  } else if (PlayerData* member = server.player(rid)) {
    clubs.leave(*member, club);
    sendMail(*member, "Mail_Club_Left", Value::map({{"clubName", club.name}}));
    member->push(kPushClubChange, Value::map());
  }
  return described(clubs, club, player);
}

Answer changePosition(Server& server, PlayerData& player, Club& club, const Value& params) {
  auto& clubs = server.get<Clubs>();
  const std::string rid = params["rid"].text();
  if (rid == player.roleId()) {
    if (const int code = clubs.askForKey(player, club)) return Answer::refuse(code);
    return described(clubs, club, player);
  }
  const auto position = static_cast<ClubPosition>(countOf(params["position"], 3));
  if (club.positionOf(player.roleId()) != ClubPosition::kProprieter) return Answer::refuse(kNotAllowed);
  if (club.positionOf(rid) == ClubPosition::kNone || position == ClubPosition::kNone)
    return Answer::refuse(codes::kBadRequest);
  if (position == ClubPosition::kProprieter) {
    if (Neighbours::isNeighbour(rid)) return Answer::refuse(kNotAllowed);  // people first, on every chair
    clubs.lead(rid, club);
  } else if (club.positionOf(rid) != position) {
    if (position == ClubPosition::kElite &&
        club.count(ClubPosition::kElite) >= clubs.technologyOf(club).getEliteLimit())
      return Answer::refuse(kClubFull);
    club.members[rid].position = position;
    if (position == ClubPosition::kElite)
      clubs.note(club, "Club_News_Helper", Value::map({{"name", server.get<Neighbours>().resident(rid).name}}));
    clubs.push(club, kPushPositionChange, Value::map({{"positions", Value::map({{rid, static_cast<int>(position)}})}}),
               player.roleId());
  }
  clubs.keep(club);
  return described(clubs, club, player);
}

// --- what the leader has to say

/// A change that only the leader makes: 0, or the ResultCode to refuse with.
void handleLeader(Server& server, int opcode, std::function<int(PlayerData&, Club&, const Value&)> change) {
  handleMember(server, opcode,
               [&server, change = std::move(change)](PlayerData& player, Club& club, const Value& params) {
                 if (club.positionOf(player.roleId()) != ClubPosition::kProprieter) return Answer::refuse(kNotAllowed);
                 if (const int code = change(player, club, params)) return Answer::refuse(code);
                 auto& clubs = server.get<Clubs>();
                 clubs.keep(club);
                 clubs.push(club, kPushClubChange, Value::map(), player.roleId());
                 return described(clubs, club, player);
               });
}

int rename(Server& server, PlayerData& player, Club& club, const Value& params) {
  if (params["name"].view() == club.name) return codes::kBadRequest;
  if (const int code = checkName(server, params["name"].view())) return code;
  club.name = params["name"].text();
  return spend(
      player, {{std::string(CurrencyIdKind::kDiamond), server.world().config().constant("Club_RenameCost").integer()}});
}

int setWelcome(Server& server, PlayerData& player, Club& club, const Value& params) {
  const Value& words = server.world().config().constant("Club_WelcomeMsg");
  club.welcomeIndex = countOf(params["index"], static_cast<int>(words.size()));
  if (club.welcomeIndex == 0) {
    const auto own = wordsForOthers(server, params["text"], kLongestNotice);
    if (!own) return codes::kBadRequest;
    club.welcome = *own;
  }
  server.get<Clubs>().tellLeader(player, club);
  return 0;
}

int sendLetter(Server& server, PlayerData& player, Club& club, const Value& params) {
  ConfigReader& config = server.world().config();
  const auto letter = wordsForOthers(server, params["text"], config.constant("Club_Mail_Number").integer());
  if (!letter || letter->empty() || letter->size() > kLongestLetterBytes) return codes::kBadRequest;
  if (club.mails >= config.constant("Club_MailTimes").integer()) return kNoMailsLeft;
  ++club.mails;
  server.get<Clubs>().tellLeader(player, club);
  const Value words = Value::map({{"text", *letter}, {"name", player.at("player.nickname")}});
  for (const auto& [rid, member] : club.members)
    if (PlayerData* reader = Neighbours::isNeighbour(rid) ? nullptr : server.player(rid))
      sendMail(*reader, "Mail_Club_Letter", words);
  return 0;
}

/// Thanks from whoever leads, in another wording each week.
void thankOnMonday(Server& server, PlayerData& player) {
  auto& clubs = server.get<Clubs>();
  const auto& time = server.world().get<TimeUtil>();
  if (time.getWeek(time.now()) != 1) return;
  const auto club = clubs.of(player);
  if (!club || club->leader() == player.roleId()) return;
  const std::string number = std::to_string(clubs.today() / 7 % 6 + 1);
  sendMail(player, number == "1" ? "Mail_Club_Monday" : "Mail_Club_Monday_" + number,
           Value::map({{"leader", server.get<Neighbours>().resident(club->leader()).name}}));
}

}  // namespace

void handleMember(Server& server, int opcode, std::function<Answer(PlayerData&, Club&, const Value& params)> handler) {
  server.handle(opcode, [&server, handler = std::move(handler)](Request request) {
    auto club = server.get<Clubs>().of(request.player);
    return club ? handler(request.player, *club, request.params) : Answer::refuse(kClubGone);
  });
}

Value clubPage(const Value& params, std::size_t size, const std::function<Value(std::size_t place)>& row) {
  const auto first = static_cast<std::size_t>(std::max(countOf(params["start"]), 1));
  const auto last = static_cast<std::size_t>(std::max(countOf(params["end"]), 0));
  Value rows = Value::list();
  for (std::size_t rank = first; rank <= std::min({last ? last : first + kPage - 1, first + kPage - 1, size}); ++rank) {
    Value one = row(rank - 1);
    one.set("rank", rank);
    rows.push(one);
  }
  return Value::map({{"lb", rows}});
}

Ranks::Order rankingOf(Server& server, std::function<std::vector<std::pair<std::int64_t, std::string>>()> clubs) {
  // Worked out when somebody asks for places: what rows tell besides follows at once.
  const auto ranked = std::make_shared<std::vector<std::pair<std::int64_t, std::string>>>();
  const auto find = [&server, ranked](std::string_view rid) {
    const std::string own = server.get<Clubs>().clubOf(rid);
    return std::find_if(ranked->begin(), ranked->end(), [&](const auto& one) { return one.second == own; });
  };
  return {.places =
              [&server, ranked, clubs](int from, int to) {
                *ranked = clubs();
                std::vector<std::string> leaders;
                for (int rank = from; rank <= std::min(to, static_cast<int>(ranked->size())); ++rank)
                  leaders.push_back(server.get<Clubs>().leaderOf((*ranked)[static_cast<std::size_t>(rank) - 1].second));
                return leaders;
              },
          .placeOf =
              [ranked, clubs, find](std::string_view rid) {
                *ranked = clubs();
                const auto found = find(rid);
                return found == ranked->end() ? 0 : static_cast<int>(found - ranked->begin()) + 1;
              },
          .size = [ranked] { return static_cast<int>(ranked->size()); },
          .more =
              [ranked, find](std::string_view rid, Value& row) {
                const auto found = find(rid);
                row.set("value", found == ranked->end() ? 0 : found->first);
              }};
}

namespace features {

void club(Server& server) {
  auto& clubs = server.get<Clubs>();
  using Handler = Answer (*)(Server&, PlayerData&, Club&, const Value&);
  const auto member = [&server](int opcode, Handler handler) {
    handleMember(server, opcode, [&server, handler](PlayerData& player, Club& club, const Value& params) {
      return handler(server, player, club, params);
    });
  };
  server.handle(kClubInfo, [&](Request request) { return clubInfo(server, request.player); });
  server.handle(kClubSimpleInfo, [&](Request request) -> Answer {
    const auto club = clubs.of(request.player);
    return club ? described(clubs, *club, request.player) : Answer(Value::map());
  });
  server.handle(kTargetClubInfo, [&](Request request) {
    const auto club = clubs.read(request.params["clubId"].view());
    return club ? described(clubs, *club, request.player) : Answer::refuse(kClubGone);
  });
  server.handle(kCreateClub, [&](Request request) { return found(server, request.player, request.params, false); });
  server.handle(kCreateClubFree, [&](Request request) { return found(server, request.player, request.params, true); });

  server.handle(kApplyEnterClub, [&](Request request) { return apply(server, request.player, request.params); });
  server.handle(kCancelJoinApply, [&](Request request) { return cancelApply(clubs, request.player, request.params); });
  server.handle(kApplyList, [&](Request request) { return applyList(clubs, request.player); });
  server.handle(kQuickJoinClub, [&](Request request) { return quickJoin(server, request.player); });
  server.handle(kSearchClub, [&](Request request) { return search(clubs, request.player, request.params); });
  server.handle(kAgreeInvite,
                [&](Request request) { return answerInvite(server, request.player, request.params, true); });
  server.handle(kDenyInvite,
                [&](Request request) { return answerInvite(server, request.player, request.params, false); });

  member(kAuditList, auditList);
  member(kAgreeApply, agree);
  member(kRefuseApply, refuse);
  member(kSetThreshold, setThreshold);
  member(kSendRecruit, recruit);
  member(kInviteList, inviteList);
  handleMember(server, kThresholdMax,
               [&](PlayerData&, Club& club, const Value&) { return Answer(writeFields(highestTerms(server, club))); });
  handleMember(server, kInviteOne, [&](PlayerData& player, Club& club, const Value& params) {
    return inviteSome(server, player, club, Value::list({params["rid"]}));
  });
  handleMember(server, kInviteAll, [&](PlayerData& player, Club& club, const Value& params) {
    return inviteSome(server, player, club, params["rids"]);
  });

  server.handle(kMemberList, [&](Request request) { return members(server, request.player, request.params); });
  member(kKickOut, kickOut);
  member(kChangePosition, changePosition);
  handleMember(server, kQuitClub, [&](PlayerData& player, Club& club, const Value&) {
    clubs.leave(player, club);
    return Answer(Value::map());
  });
  handleMember(server, kLogList, [](PlayerData&, Club& club, const Value&) {
    Value lines = Value::list();
    for (auto line = club.log.rbegin(); line != club.log.rend(); ++line) lines.push(writeFields(*line));
    return Answer(Value::map({{"lb", lines}}));
  });

  for (const int opcode : {kChangeAnnounce, kModifyAnnounce})
    handleLeader(server, opcode, [&](PlayerData&, Club& club, const Value& params) {
      const auto words = wordsForOthers(server, params["text"], kLongestNotice);
      if (!words) return int(codes::kBadRequest);
      club.manifesto = *words;
      return 0;
    });
  handleLeader(server, kChangeHeadImg, [&](PlayerData&, Club& club, const Value& params) {
    if (!isIcon(server, params["icon"].view())) return int(codes::kBadRequest);
    club.icon = params["icon"].text();
    return 0;
  });
  const auto leader = [&server](int opcode, int (*change)(Server&, PlayerData&, Club&, const Value&)) {
    handleLeader(server, opcode, [&server, change](PlayerData& player, Club& club, const Value& params) {
      return change(server, player, club, params);
    });
  };
  leader(kChangeName, rename);
  leader(kSetWelcome, setWelcome);
  leader(kSendMail, sendLetter);
  server.onNewDay([&server](PlayerData& player) { thankOnMonday(server, player); });
  resetBy(server, "Club_MailTimes", "player.playerClub.sendClubMailCount.value");

  server.get<Ranks>().add(protocol::rank::listKey(protocol::rank::kClub),
                          rankingOf(server, [&clubs] { return clubs.byLevel(); }));

  clubGifts(server);
  clubTrunk(server);
  clubTraining(server);
  clubGiant(server);
  clubDerby(server);
  clubBonus(server);
  clubMakers(server);
}

}  // namespace features
}  // namespace qel
