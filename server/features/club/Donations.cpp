// Requests about donations to a club's technology points, and about the daily gift that each member can take in the
// clubhouse.
#include <algorithm>

#include "config/ConfigReader.h"
#include "protocol/club.h"
#include "protocol/develop.h"
#include "qel/gameplay/club/model/ClubTechnology.h"
#include "qel/gameplay/club/model/PlayerClub.h"
#include "server/core/Goods.h"
#include "server/core/Lived.h"
#include "server/core/Timing.h"
#include "server/features/club/ClubFacts.h"
#include "server/features/club/ClubRequests.h"
#include "server/features/debug/DebugOperations.h"
#include "server/neighbours/Neighbours.h"

namespace qel {
namespace {

using namespace protocol::club;
namespace codes = protocol::develop;

// Kept as a path because donate reads the count through PlayerClub but writes it back here, and
// clubDonations hangs the reset on the same path.
constexpr const char* kDonationsLeft = "player.playerClub.donateCount.value";
// The player's secret about the daily gift: {day: the game day when he last took it, row: on how many days in a row}.
constexpr const char* kDailyGift = "club.egg";

// Checks run from the point to the way of giving to the times left, and nothing is changed before
// spend has succeeded. From there on no step refuses, so a paid donation is carried through to its
// reward.
AnswerTo<DonationResult> donate(Server& server, PlayerData& player, Club& club, const Donation& asked) {
  auto& clubs = server.get<Clubs>();
  ClubTechnologyList points = technologyOf(server, club);
  ClubTechnology* branch = points.getTechById(asked.techId);
  ClubTechPoint* point = branch ? branch->getPointById(asked.pointId) : nullptr;
  if (!point) return codes::kBadRequest;
  if (points.getClubLevel() < branch->getUnlockLevel(*point)) return kClubLevelTooLow;
  if (point->isTop()) return codes::kLevelLimit;
  const std::vector<ClubDonation> ways = point->getDonationList();
  const auto way = std::ranges::find_if(ways, [&](const ClubDonation& one) { return one.id == asked.donation; });
  // A way of giving may ask for a club of some size: with a memberLimit of 10, a club of 9 is
  // refused and one of 10 passes.
  if (way == ways.end() || way->memberLimit > static_cast<int>(club.members.size())) return codes::kBadRequest;

  const int left = player.world().get<PlayerClub>().getCurDonateCount();
  if (left < 1) return codes::kNoTimesLeft;
  // Zero times asks for as many donations as the point needs, with the times left handed in as the
  // bound. Another number, whatever its size, counts as one donation.
  const int times = asked.times == 0 ? point->getDonationsNeeded(*way, left) : 1;
  if (const int code = spend(player, {{way->type, way->demand * times}})) return code;
  player.set(kDonationsLeft, left - times);

  // The club takes exp only up to its daily limit, but the player is rewarded for the whole donation.
  const std::int64_t room = std::max<std::int64_t>(points.getDailyExpLimit() - club.expToday, 0);
  // With a daily limit of 1000 and 900 taken today, room is 100. A donation worth 300 then adds
  // 100 to the point and to expToday, and full tells the player that some of it was cut.
  const std::int64_t worth = point->getExpOf(*way, times);
  const std::int64_t exp = std::min(worth, room);
  // The point belongs to the local list, so the new exp reaches the club only when progress() is
  // written to club.techs below.
  const int grown = point->addExp(exp);
  club.expToday += exp;
  club.techs = points.progress();
  // These three tallies count donations and not exp, so one that the daily limit cuts still counts
  // in full for the member.
  club.members[player.roleId()].gifts += times;
  club.week[ClubDeed::kDonate][player.roleId()] += times;
  club.donations[point->getId()][player.roleId()] += times;
  if (grown > 0)
    clubs.note(club, "Club_News_Tech", Value::map({{"tech", point->getName()}, {"level", point->getLevel()}}));
  clubs.keep(club);
  const Value now = clubs.describe(club, player.roleId());
  // Members who are online get only the fields that a donation changes. If they got none, each of them would ask for
  // the whole club.
  Value changed = Value::map();
  for (const char* part :
       {"clubId", "level", "memberLimit", "eliteLimit", "recommend", "expToday", "expLimit", "techs"})
    changed.set(part, now[part]);
  clubs.tell(club, kPushClubChange, {changed}, player.roleId());
  const bool full = exp < worth;
  const Value rewards = give(player, way->reward, times);
  return DonationResult{exp, full, rewards, now};
}

// Tests level and top as donate does, so a point that donate would refuse on these grounds can't
// be recommended.
AnswerTo<ClubNow> recommend(Server& server, PlayerData& player, Club& club, const OfPoint& asked) {
  auto& clubs = server.get<Clubs>();
  if (club.positionOf(player.roleId()) != ClubPosition::kProprieter) return kNotAllowed;
  const ClubTechnologyList points = technologyOf(server, club);
  const ClubTechnology* branch = points.getTechOfPoint(asked.pointId);
  if (!branch) return codes::kBadRequest;
  const ClubTechPoint& point = *branch->getPointById(asked.pointId);
  if (points.getClubLevel() < branch->getUnlockLevel(point)) return kClubLevelTooLow;
  if (point.isTop()) return codes::kLevelLimit;
  club.recommend = asked.pointId;
  clubs.keep(club);
  clubs.push(club, kPushClubChange, {}, player.roleId());
  return clubs.now(club, player);
}

// The donors are kept by role id and their names looked up now. A point without donations gives an
// empty list, not a refusal.
Donors donorsOf(Server& server, PlayerData&, const Club& club, const OfPoint& asked) {
  Donors givers;
  if (const auto found = club.donations.find(asked.pointId); found != club.donations.end())
    for (const auto& [rid, times] : found->second)
      givers.gifts.push_back({server.get<Neighbours>().resident(rid).name, times});
  return givers;
}

// --- the daily gift

/// Gives the reward at place `which`, from 0, of "Club_EggRewards": the daily gift, or the other one on the third day.
Value giveDailyReward(PlayerData& player, std::size_t which) {
  return give(player, player.world().config().constant("Club_EggRewards").at(which)["reward"].view());
}

AnswerTo<DailyGift> takeDailyGift(Server&, PlayerData& player, Club&) {
  const std::int64_t today = livedDay(player);
  const Value egg = std::as_const(player).secret(kDailyGift);
  if (egg["day"].integer() == today) return codes::kAlreadyDone;
  // If the last gift was on day 41 with row 2, day 42 makes it 3, while day 43 begins again at 1.
  const int row = egg["day"].integer() == today - 1 ? egg["row"].asInt() + 1 : 1;
  player.secret(kDailyGift) = Value::map({{"day", today}, {"row", row}});
  return DailyGift{giveDailyReward(player, 0), row};
}

AnswerTo<TakenRewards> takeThirdDayGift(Server&, PlayerData& player, Club&) {
  const std::int64_t today = livedDay(player);
  const Value egg = std::as_const(player).secret(kDailyGift);
  // The daily gift has to be taken first on the same day, since that raises row. A row of 4 or
  // more still passes, so this gift can wait a day or two if the row isn't broken.
  if (egg["day"].integer() != today || egg["row"].integer() < 3) return codes::kConditionMissing;
  // Row 0 closes this gift at once, and tomorrow's daily gift makes it 1 again. The day must stay,
  // or today's daily gift could be taken twice.
  player.secret(kDailyGift) = Value::map({{"day", today}, {"row", 0}});
  return TakenRewards{giveDailyReward(player, 1)};
}

}  // namespace

// Looks at the day alone, so it says nothing about a third-day gift that is still waiting.
bool hasDailyGift(const PlayerData& player) { return player.secret(kDailyGift)["day"].integer() != livedDay(player); }

void clubDonations(Server& server) {
  handleMember(server, kDonate, donate);
  handleMember(server, kRecommendPoint, recommend);
  handleMember(server, kDonationInfo, donorsOf);
  handleMember(server, kTakeDailyGift, takeDailyGift);
  handleMember(server, kTakeThirdDayGift, takeThirdDayGift);
  resetBy(server, "Club_DonateTimes", kDonationsLeft);
  server.get<DebugOperations>().add(279, [](PlayerData& player, const Value& values) -> std::string {
    player.add(kDonationsLeft, countOf(values["count"], 1000));
    return {};
  });
  // Forgets day and row together: the gift can be taken again today, and the row starts over at 1.
  server.get<DebugOperations>().add(423, [](PlayerData& player, const Value&) -> std::string {
    player.secret(kDailyGift) = {};
    return {};
  });
}

}  // namespace qel
