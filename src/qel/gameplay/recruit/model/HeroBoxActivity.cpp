/*
 * Turns the server's data and the row of "HeroBox" into what the page shows: prices, free
 * openings, the count until the sure hero, and the heroes on display. synchronize merges the free
 * openings and the coupon choice into members that getPrice reads, so a price follows the latest
 * data. The config row is looked up anew on each call.
 */
#include "qel/gameplay/recruit/model/HeroBoxActivity.h"

#include "config/ConfigReader.h"
#include "legs/World.h"
#include "qel/gameplay/develop/model/GameTypes.h"
#include "qel/gameplay/develop/model/Player.h"
#include "qel/gameplay/develop/model/bag/Bag.h"
#include "qel/gameplay/develop/model/recruit/Recruit.h"

namespace qel {

void HeroBoxActivity::synchronize(const Value& data) {
  BaseActivity::synchronize(data);
  // A way that is absent from the data keeps its old count.
  for (int way = 0; way < kWays; ++way)
    if (const Value& free = data["drawMap"][std::to_string(way)]["freeTimes"]; !free.isNull())
      _free[way] = free.asInt();
  if (data.contains("ifUseNewCoupon")) _useCoupons = data["ifUseNewCoupon"].boolean();
}

RowOf<"HeroBox"> HeroBoxActivity::getHeroBoxConfig() const {
  return _world.config().row<"HeroBox">(getActivityConfig()["ActivityHeroBoxId"].view());
}

int HeroBoxActivity::getPromise() const { return Recruit(_world).nextGuarantee(getPool(0)).draws; }

bool HeroBoxActivity::isOpenToPlayer() const { return _world.get<Player>().getVipLevel() >= getVipCondition(); }

// A free opening comes first, then coupons, then diamonds. Coupons pay in full or not at all: with
// 4 coupons and a price of 5, the whole diamond price is returned.
HeroBoxActivity::Price HeroBoxActivity::getPrice(int recruitType) const {
  if (getFreeTimes(recruitType) > 0) return {};
  const auto way = static_cast<std::size_t>(recruitType);
  const std::string coupon = _world.config().constant("HeroSoulBoxCommonItem").text();
  const auto coupons = getHeroBoxConfig()["RecruitCount"].at(way).asInt();
  if (_useCoupons && _world.get<Bag>().count(coupon) >= coupons) return {coupon, coupons};
  return {std::string(CurrencyIdKind::kDiamond), getHeroBoxConfig()["DiamondCost"].at(way).asInt()};
}

std::vector<HeroBoxActivity::ObtainableHero> HeroBoxActivity::getObtainableHeroes() const {
  constexpr std::size_t kShown = 4;
  const Value& groups = getHeroBoxConfig()["ItemShow"];
  auto heroes = readFields<std::vector<ObtainableHero>>(groups.at(0)["list"]);
  // The first group gives one hero at most and the second fills up the rest: groups of 2 and 5
  // give 1 + 3.
  heroes.resize(std::min<std::size_t>(heroes.size(), 1));
  for (const ObtainableHero& hero : readFields<std::vector<ObtainableHero>>(groups.at(1)["list"]))
    if (heroes.size() < kShown) heroes.push_back(hero);
  return heroes;
}

}  // namespace qel
