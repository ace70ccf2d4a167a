#pragma once

#include <string>
#include <vector>

#include "common/Fields.h"
#include "config/RowOf.h"
#include "qel/gameplay/activity/model/BaseActivity.h"
#include "qel/gameplay/reward/model/Reward.h"

namespace qel {

/// Boxes with one featured hero, opened one or five at a time: a row of "HeroBox". The server keeps "drawMap" {0 or 1:
/// {freeTimes}} and "ifUseNewCoupon" (coupons pay first).
class HeroBoxActivity : public BaseActivity {
 public:
  static constexpr std::string_view kTypes[] = {"SOULBOX"};
  // Values of "doActivityType" in requests: open boxes, ask for all players' rare finds, choose whether coupons pay.
  static constexpr int kOpen = 101, kFeed = 102, kChooseCoupons = 103;
  /// The number of ways to open: `recruitType` 0 opens one box, 1 opens five at once.
  static constexpr int kWays = 2;

  using BaseActivity::BaseActivity;
  void synchronize(const Value& data) override;
  bool hasRewardToGet() const override { return isOpenToPlayer() && getFreeTimes(0) + getFreeTimes(1) > 0; }

  std::string getTabName() const { return getTitle(); }
  RowOf<"HeroBox"> getHeroBoxConfig() const;
  std::string getHeroId() const { return getHeroBoxConfig()["ShowHero"].text(); }
  /// The row of "DrawPool" that is drawn from.
  std::string getPool(int recruitType) const {
    return getHeroBoxConfig()["DrawPool"].at(static_cast<std::size_t>(recruitType)).text();
  }
  /// In how many openings the hero comes for certain. All ways to open share this count.
  int getPromise() const;
  int getFreeTimes(int recruitType) const { return _free[static_cast<std::size_t>(recruitType)]; }
  bool getUseSoulCoupon() const { return _useCoupons; }
  int getVipCondition() const { return getActivityConfig()["vipCondition"].asInt(); }
  /// False when the player's VIP level is too low.
  bool isOpenToPlayer() const;
  /// The chances that the page shows: {desc: a text key, num: from 0 to 1} each.
  const Value& getProShow() const { return getActivityConfig()["proShow"]; }

  /// The price of the next opening: an item and its amount; empty while one is free.
  struct Price {
    std::string id;
    int amount = 0;
  };
  Price getPrice(int recruitType) const;

  struct ObtainableHero {
    std::string hero;
    int star = 1;
    FIELDS(hero, star)
  };
  /// The featured hero first, four at most.
  std::vector<ObtainableHero> getObtainableHeroes() const;

  /// The rare rewards that some player has found, which all players can read.
  struct Message {
    std::string nickname;
    Rewards rewardsNeedAnnounce;
    FIELDS(nickname, rewardsNeedAnnounce)
  };

 private:
  int _free[kWays] = {};
  bool _useCoupons = true;
};

}  // namespace qel
