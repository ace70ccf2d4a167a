// What members give to their club, and the kettle that thanks them.
#include "config/ConfigReader.h"
#include "protocol/club.h"
#include "protocol/develop.h"
#include "qel/gameplay/club/model/ClubTechnology.h"
#include "qel/gameplay/club/model/PlayerClub.h"
#include "server/core/Goods.h"
#include "server/core/Timing.h"
#include "server/features/club/ClubRequests.h"
#include "server/features/debug/DebugOperations.h"
#include "server/neighbours/Neighbours.h"

namespace qel {
namespace {

using namespace protocol::club;
namespace codes = protocol::develop;

// Turns members' goods into experience for the club's technology points, lets the leader recommend
// a point, lists who gave to one, and pays rewards for the kettle. clubGifts registers each of
// them as a member request, so a handler gets the player together with his club. A donation
// changes both sides: the player loses goods and gifts left, the club gains experience and counts,
// and Clubs::keep must follow. The kettle touches nothing but the player's own record.
constexpr const char* kGiftsLeft = "player.playerClub.donateCount.value";
constexpr const char* kEgg = "club.egg";  // {day: the last one, row: days without a gap, taken: of the third}

// No refusal comes after spend, and neither the club nor the gifts left are changed before it. A
// new check belongs above spend, or the player would pay for a gift that is then refused.
Answer donate(Server& server, PlayerData& player, Club& club, const Value& params) {
  auto& clubs = server.get<Clubs>();
  ClubTechnologyList points = clubs.technologyOf(club);
  ClubTechnology* branch = points.getTechById(params["techId"].view());
  ClubTechPoint* point = branch ? branch->getPointById(params["pointId"].view()) : nullptr;
  if (!point) return Answer::refuse(codes::kBadRequest);
  if (points.getClubLevel() < branch->getUnlockLevel()) return Answer::refuse(kClubTooSmall);
  if (point->isTop()) return Answer::refuse(codes::kLevelLimit);
  const std::vector<ClubDonation> ways = point->getDonationList();
  const auto way = std::find_if(ways.begin(), ways.end(),
                                [&](const ClubDonation& one) { return one.id == params["donation"].view(); });
  // A way of giving may need a club of some size: with a memberLimit of 10, a club of 9 is
  // refused.
  if (way == ways.end() || way->memberLimit > static_cast<int>(club.members.size()))
    return Answer::refuse(codes::kBadRequest);

  const int left = player.world().get<PlayerClub>().getCurDonateCount();
  // A request for 0 times means all gifts that are left; any other number, or none, means one.
  // With 4 left, 0 gives 4 and 3 gives 1. With none left, times may be 0, so the next line must
  // refuse before anything is spent.
  const int times = params["times"].integer(1) == 0 ? left : 1;
  if (left < 1) return Answer::refuse(codes::kNoTimesLeft);
  if (const int code = spend(player, {{way->type, way->demand * times}})) return Answer::refuse(code);
  player.set(kGiftsLeft, left - times);

  // What no longer fits into the hat is thanked for all the same.
  const std::int64_t room = std::max<std::int64_t>(points.getDailyExpLimit() - club.expToday, 0);
  // With 50 per gift, 4 gifts and room for 120, the club gets 120 instead of 200 and "full" is
  // true, while payment, rewards and counts still go by 4 gifts.
  const std::int64_t exp = std::min(way->clubExp * times, room);
  const int grown = point->addExp(exp);
  club.expToday += exp;
  // The point grew in the local list only. Without copying the progress back, the club would be
  // kept with its old levels.
  club.techs = points.progress();
  club.members[player.roleId()].gifts += times;
  club.week[ClubDeed::kDonate][player.roleId()] += times;
  club.givers[point->getId()][player.roleId()] += times;
  if (grown > 0)
    clubs.note(club, "Club_News_Tech", Value::map({{"tech", point->getName()}, {"level", point->getLevel()}}));
  clubs.keep(club);
  return Value::map({{"exp", exp},
                     {"full", exp < way->clubExp * times},
                     {"rewards", give(player, way->reward, times)},
                     {"club", clubs.describe(club, player.roleId())}});
}

// Stores a single point for the whole club, so a new choice replaces the last. It passes the same
// tests of unlocking and top level as a donation, so that members aren't sent to a point which
// would refuse them.
Answer recommend(Server& server, PlayerData& player, Club& club, const Value& params) {
  auto& clubs = server.get<Clubs>();
  if (club.positionOf(player.roleId()) != ClubPosition::kProprieter) return Answer::refuse(kNotAllowed);
  const ClubTechnologyList points = clubs.technologyOf(club);
  const std::string point = params["pointId"].text();
  const ClubTechnology* branch = points.getTechOfPoint(point);
  if (!branch) return Answer::refuse(codes::kBadRequest);
  if (points.getClubLevel() < branch->getUnlockLevel()) return Answer::refuse(kClubTooSmall);
  if (branch->getPointById(point)->isTop()) return Answer::refuse(codes::kLevelLimit);
  club.recommend = point;
  clubs.keep(club);
  return Value::map({{"club", clubs.describe(club, player.roleId())}});
}

Answer givers(Server& server, PlayerData&, Club& club, const Value& params) {
  Value gifts = Value::list();
  // Looked up with find, since operator[] would add an empty entry for whatever id the client
  // sends. A point without gifts gives an empty list.
  const auto found = club.givers.find(params["pointId"].text());
  if (found != club.givers.end())
    for (const auto& [rid, times] : found->second)
      gifts.push(Value::map({{"nickname", server.get<Neighbours>().resident(rid).name}, {"times", times}}));
  return Value::map({{"gifts", gifts}});
}

/// The kettle whistles once a day for whoever taps it, and loudest on the third day in a row.
Answer tapKettle(Server& server, PlayerData& player, bool third) {
  const std::int64_t today = server.get<Clubs>().today();
  const Value egg = std::as_const(player).secret(kEgg);
  int row = static_cast<int>(egg["row"].integer());
  const Value& rewards = player.world().config().constant("Club_EggRewards");
  if (third) {
    // The third reward needs today's ordinary tap first, as that tap is what raises the row to 3.
    if (egg["day"].integer() != today || row < 3) return Answer::refuse(codes::kConditionMissing);
    // The day stays and the row falls to 0. So neither reward can be taken again today, and
    // tomorrow's tap counts as 1. Taps on days 10, 11 and 12 give row 3; the claim leaves day 12,
    // row 0; day 13 gives row 1. Unclaimed, the row would be 4 on day 13 and the reward still
    // open.
    player.secret(kEgg) = Value::map({{"day", today}, {"row", 0}});
    return Value::map({{"rewards", give(player, rewards.at(1)["reward"].view())}});
  }
  if (egg["day"].integer() == today) return Answer::refuse(codes::kAlreadyDone);
  // Only a tap on the very day before continues the row; after a gap it starts again at 1.
  row = egg["day"].integer() == today - 1 ? row + 1 : 1;
  player.secret(kEgg) = Value::map({{"day", today}, {"row", row}});
  return Value::map({{"rewards", give(player, rewards.at(0)["reward"].view())}, {"days", row}});
}

}  // namespace

// True until today's ordinary tap. A third reward that still waits doesn't count here.
bool kettleWhistles(Server& server, const PlayerData& player) {
  return player.secret(kEgg)["day"].integer() != server.get<Clubs>().today();
}

void clubGifts(Server& server) {
  using Handler = Answer (*)(Server&, PlayerData&, Club&, const Value&);
  // The handler is captured by copy, because the list of pairs is gone after the loop while the
  // requests come later.
  for (const auto& [opcode, handler] :
       {std::pair<int, Handler>(kDonate, donate), std::pair<int, Handler>(kRecommendPoint, recommend),
        std::pair<int, Handler>(kDonationInfo, givers)})
    handleMember(server, opcode, [&server, handler = handler](PlayerData& player, Club& club, const Value& params) {
      return handler(server, player, club, params);
    });
  for (const bool third : {false, true})
    handleMember(server, third ? kClubEgg3 : kClubEgg, [&server, third](PlayerData& player, Club&, const Value&) {
      return tapKettle(server, player, third);
    });
  resetBy(server, "Club_DonateTimes", kGiftsLeft);
  server.get<DebugOperations>().add(279, [](PlayerData& player, const Value& values) -> std::string {
    player.add(kGiftsLeft, countOf(values["count"], 1000));
    return {};
  });
  server.get<DebugOperations>().add(423, [](PlayerData& player, const Value&) -> std::string {
    // Without a record, today's tap is open again and the row starts anew.
    player.secret(kEgg) = {};
    return {};
  });
}

}  // namespace qel
