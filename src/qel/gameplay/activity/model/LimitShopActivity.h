#pragma once

#include <algorithm>
#include <vector>

#include "config/ConfigReader.h"
#include "legs/World.h"
#include "qel/gameplay/activity/model/BaseActivity.h"

namespace qel {

/// Several packs for money, each of which the player can buy a few times: "ActivityConfig.packs" names rows of
/// "TimeLimitPurchasePack". The server keeps "bought" {pack: how often}.
class LimitShopActivity : public BaseActivity {
 public:
  static constexpr std::string_view kTypes[] = {"TIME_LIMIT_PURCHASE"};
  struct Pack {
    RowOf<"TimeLimitPurchasePack"> row;
    int bought = 0;
    int left() const { return std::max(row["Limit"].asInt() - bought, 0); }
  };
  LimitShopActivity(World& world, std::string id) : BaseActivity(world, std::move(id)) {
    for (const Value& pack : getActivityConfig()["packs"].items())
      _packs.push_back({world.config().requireRow<"TimeLimitPurchasePack">(pack.view())});
  }
  void synchronize(const Value& data) override {
    BaseActivity::synchronize(data);
    for (Pack& pack : _packs)
      if (const Value& bought = data["bought"][pack.row["Id"].view()]; !bought.isNull()) pack.bought = bought.asInt();
  }
  bool hasRedPoint() const override { return !isFinished(); }
  bool isNewOnce() const override { return true; }
  bool isFinished() const override {
    return std::ranges::all_of(_packs, [](const Pack& pack) { return pack.left() == 0; });
  }

  const std::vector<Pack>& getPacks() const { return _packs; }

 private:
  std::vector<Pack> _packs;
};

}  // namespace qel
