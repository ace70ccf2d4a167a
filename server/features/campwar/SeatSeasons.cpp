#include "server/features/campwar/SeatSeasons.h"

#include <algorithm>
#include <cstdint>
#include <map>
#include <string>
#include <utility>

#include "common/Fields.h"
#include "config/ConfigReader.h"
#include "qel/gameplay/campwar/model/CampWarMember.h"
#include "qel/gameplay/develop/model/bag/Bag.h"
#include "server/core/Goods.h"
#include "server/core/Lived.h"
#include "server/features/campwar/SeatRules.h"

namespace qel {
namespace {

// A player's secret: the seasons that he has left, as keepInterrupted() stores them.
constexpr const char* kSeasons = "campWar.seasons";
// The goods that belong to a season.
constexpr const char* kGoods[] = {"IR_PlayerTech", "IR_GroupTech", "IR_GBMine"};

/// What a player has left in a season.
struct SeatLeft {
  int base = 0;
  std::map<std::string, int> techs;
  // The goods that have become crystals, from the bag and from what was stored, and how many crystals that were.
  std::map<std::string, std::int64_t> bag;
  std::map<std::string, double> stored;
  std::int64_t crystals = 0;
  template <class F>
  void fields(F& f) {
    f("base", base), f("techs", techs), f("bag", bag), f("can", stored), f("glass", crystals);
  }
};

}  // namespace

Value leaveSeatSeason(PlayerData& player, CampWarMember& member) {
  Value& seasons = player.secret(kSeasons);
  auto left = readFields<SeatLeft>(takeInterrupted(seasons, member.season));
  const std::map<std::string, std::int64_t> waiting = member.takeable();
  std::int64_t sum = 0;
  for (const char* id : kGoods) {
    if (const std::int64_t count = player.world().get<Bag>().count(id); count > 0) {
      left.bag[id] = count;
      spend(player, {{id, count}});
      sum += count;
    }
    if (const auto whole = waiting.find(id); whole != waiting.end()) sum += whole->second;
    left.stored.insert(member.stored.extract(id));
  }
  // Goods that have come back with their season were paid before.
  const std::int64_t crystals = crystalsFor(player.world().config().constant("GB_SeasonChange"), sum) - left.crystals;
  left.crystals += std::max<std::int64_t>(0, crystals);
  left.base = std::exchange(member.base, 0);
  left.techs = std::exchange(member.techs, {});
  if (const int season = std::exchange(member.season, CampWarMember::kNoSeason); season != CampWarMember::kNoSeason)
    keepInterrupted(seasons, season, writeFields(left));
  return crystals > 0 ? Value::list({rewardEntry("IR_CrystalStone", crystals)}) : Value::list();
}

bool enterSeatSeason(PlayerData& player, CampWarMember& member, int season) {
  member.season = season;
  Value& seasons = player.secret(kSeasons);
  const Value known = takeInterrupted(seasons, season);
  if (known.isNull()) return false;
  auto left = readFields<SeatLeft>(known);
  member.base = left.base;
  member.techs = left.techs;
  for (const auto& [id, count] : std::exchange(left.bag, {})) give(player, Amounts{{id, count}});
  for (const auto& [id, amount] : std::exchange(left.stored, {})) member.stored[id] += amount;
  keepInterrupted(seasons, season, writeFields(left));
  return true;
}

}  // namespace qel
