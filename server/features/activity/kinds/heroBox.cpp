/*
 * Opens hero boxes for the activity kind "SOULBOX" and keeps a list of notable finds that the
 * players of an activity share. `act` picks the operation; opening goes through checks, payment,
 * draw, news entry and answer, in that order. The news is stored by activity id, while free times
 * and the coupon choice lie under the player's own path. `feed` mixes the stored finds with
 * made-up ones of neighbours and stores nothing.
 */
#include <algorithm>

#include "common/Tree.h"
#include "config/ConfigReader.h"
#include "legs/TimeUtil.h"
#include "protocol/develop.h"
#include "qel/gameplay/develop/model/Player.h"
#include "qel/gameplay/recruit/model/HeroBoxActivity.h"
#include "server/core/Goods.h"
#include "server/core/StoredRecords.h"
#include "server/features/activity/Activities.h"
#include "server/features/develop/Draws.h"
#include "server/neighbours/Neighbours.h"

namespace qel {
namespace {

namespace codes = protocol::develop;

/// What players have found in the boxes, the newest find last.
struct BoxNews {
  struct Line {
    // Server seconds when the player has opened the box.
    std::int64_t time = 0;
    std::string nickname;
    Rewards rewardsNeedAnnounce;
    FIELDS(time, nickname, rewardsNeedAnnounce)
  };
  std::vector<Line> lines;
  FIELDS(lines)
};

class HeroBoxes {
 public:
  explicit HeroBoxes(Server& server) : _server(server) {}

  /// kOpen {recruitType} opens boxes -> {rewardsList: a list for each box, flowList}. kFeed lists what players have
  /// found lately -> {flowList}. kChooseCoupons {ifUseNewCoupon} notes whether coupons pay first.
  Answer act(PlayerData& player, const std::string& path, const ActivityRow& row, const Value& param) {
    const Value& box = row.activityConfig["ActivityHeroBoxId"];
    // The client may leave the id out; if it sends one, it has to be the box of this activity row.
    if (!param["ActivityHeroBoxId"].isNull() && param["ActivityHeroBoxId"].view() != box.view())
      return Answer::refuse(codes::kBadRequest);
    switch (param["doActivityType"].integer()) {
      case HeroBoxActivity::kOpen:
        return open(player, path, row, param["recruitType"]);
      case HeroBoxActivity::kFeed:
        return Value::map({{"flowList", feed(row)}});
      case HeroBoxActivity::kChooseCoupons:
        player.set(path + "ifUseNewCoupon", param["ifUseNewCoupon"].boolean());
        return {};
      default:
        return Answer::refuse(codes::kBadRequest);
    }
  }

 private:
  static constexpr std::size_t kLines = 20;

  Answer open(PlayerData& player, const std::string& path, const ActivityRow& row, const Value& recruitType) {
    const auto& boxes = modelOf<HeroBoxActivity>(player, row);
    // A missing type becomes -1 and fails the range check below, instead of passing as way 0.
    const std::int64_t way = recruitType.integer(-1);
    if (way < 0 || way >= HeroBoxActivity::kWays) return Answer::refuse(codes::kBadRequest);
    if (player.world().get<Player>().getVipLevel() < boxes.getVipCondition())
      return Answer::refuse(codes::kConditionMissing);
    const HeroBoxActivity::Price price = boxes.getPrice(static_cast<int>(way));
    // An empty price id means a free opening, which uses up one of the free times. Otherwise
    // `spend` has to return 0, or the request ends before anything is drawn.
    if (price.id.empty())
      player.add(path + "drawMap." + std::to_string(way) + ".freeTimes", -1);
    else if (const int code = spend(player, {{price.id, price.amount}}))
      return Answer::refuse(code);
    const std::string pool = boxes.getPool(static_cast<int>(way));
    const Value found = develop::drawFrom(player, pool);
    const Value& besides = player.world().config().row<"DrawPool">(pool)["NormalReward"];
    Value lists = Value::list();
    // A box has its find first and the pool's NormalReward after it. Two finds make two lists, and
    // both contain the NormalReward.
    for (const Value& thing : found.items()) {
      Value list = Value::list({thing});
      append(list, besides);
      lists.push(list);
    }
    // The news comes before the answer, so that `feed` can already include this find. The
    // NormalReward is left out here.
    announce(player, row, readFields<Rewards>(found));
    return Value::map({{"rewardsList", lists}, {"flowList", feed(row)}});
  }

  /// Adds a find to the list that other players see, if it is a hero or many pieces of one.
  void announce(PlayerData& player, const ActivityRow& row, const Rewards& found) {
    constexpr std::int64_t kMany = 8;
    Rewards notable;
    for (const Reward& thing : found) {
      const bool manyPieces = thing.code.starts_with("IM_FH") && thing.amount >= kMany;
      if (thing.type == RewardType::kHero || !thing.heroId.empty() || manyPieces) notable.push_back(thing);
    }
    if (notable.empty()) return;
    auto& lines = _news.edit(row.id).lines;
    lines.push_back({player.world().get<TimeUtil>().now(), player.world().get<Player>().getNickName(), notable});
    if (lines.size() > kLines) lines.erase(lines.begin());
  }

  /// What players have found, and for each of the last hours a find of a rich neighbour. Neighbours are played by the
  /// server.
  Value feed(const ActivityRow& row) const {
    constexpr std::int64_t kHour = 3600;
    constexpr double kHeroes = 0.1;
    std::vector<BoxNews::Line> lines;
    if (const BoxNews* news = _news.find(row.id)) lines = news->lines;
    const auto& town = _server.get<Neighbours>();
    const std::string hero =
        _server.world().config().row<"HeroBox">(row.activityConfig["ActivityHeroBoxId"].view())["ShowHero"].text();
    const std::int64_t now = _server.world().get<TimeUtil>().now() / kHour;
    // Covers 20 hours including the current one: in hour 100 it runs from 81 to 100.
    for (std::int64_t hour = now - static_cast<std::int64_t>(kLines) + 1; hour <= now; ++hour) {
      const Neighbour* finder = nullptr;
      // The search starts at a number that depends on the hour alone and steps on until it meets a
      // rich neighbour, so the finder doesn't depend on who asks. It relies on the town having at
      // least one. Role numbers start at 1, hence the + 1.
      for (std::int64_t turn = hour * 37; !finder || !finder->rich(); ++turn)
        finder = town.neighbour(town.roleId(static_cast<int>(turn % Neighbours::kPerTown) + 1));
      const bool wholeHero = finder->randomFor("herobox", hour) < kHeroes;
      const Reward found = wholeHero ? Reward{.type = RewardType::kHero, .code = hero, .amount = 1}
                                     : Reward{.code = "IM_F" + hero, .amount = 8};
      lines.push_back({hour * kHour, town.resident(town.roleId(finder->number())).name, {found}});
    }
    // Stable, so a player's find stays before a neighbour's of the same second, having been copied
    // in first. The neighbours alone fill the 20 lines kept below, so a player's find from before
    // the earliest of those hours drops out.
    std::ranges::stable_sort(lines, [](const auto& a, const auto& b) { return a.time > b.time; });
    lines.resize(std::min(lines.size(), kLines));
    return writeFields(lines);
  }

  Server& _server;
  // Has to stay below `_server`, which its initializer uses: members are initialized in the order
  // of declaration.
  StoredRecords<BoxNews> _news{_server, "heroBox"};
};

}  // namespace

namespace kinds {

void heroBox(Server& server) {
  auto& boxes = server.get<HeroBoxes>();
  server.get<Activities>().add(
      "SOULBOX", {.begin = [](PlayerData& player, const std::string& path,
                              const ActivityRow&) { player.set(path + "ifUseNewCoupon", true); },
                  .newDay =
                      [](PlayerData& player, const std::string& path, const ActivityRow& row) {
                        const Value& free = player.world().config().row<"HeroBox">(
                            row.activityConfig["ActivityHeroBoxId"].view())["FreeTimes"];
                        // The position in FreeTimes is the way of opening. The number is set and
                        // not added, so unused free times don't carry over.
                        for (std::size_t way = 0; way < free.size(); ++way)
                          player.set(path + "drawMap." + std::to_string(way) + ".freeTimes", free.at(way));
                      },
                  .act = [&boxes](PlayerData& player, const std::string& path, const ActivityRow& row,
                                  const Value& param) { return boxes.act(player, path, row, param); }});
}

}  // namespace kinds
}  // namespace qel
