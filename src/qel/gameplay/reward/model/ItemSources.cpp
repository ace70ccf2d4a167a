#include "qel/gameplay/reward/model/ItemSources.h"

#include <algorithm>

#include "config/ConfigReader.h"
#include "config/Strings.h"
#include "qel/gameplay/activity/model/ActivityList.h"
#include "qel/gameplay/activity/model/PotentialTreasureActivity.h"
#include "qel/gameplay/develop/model/Player.h"
#include "qel/gameplay/develop/model/unlock/SystemKeeper.h"
#include "qel/gameplay/reward/model/Reward.h"
#include "qel/gameplay/shop/model/Shops.h"
#include "qel/gameplay/stage/model/StagePointRow.h"
#include "qel/gameplay/stage/model/Stages.h"

namespace qel {

namespace {

bool contains(World& world, std::string_view rewardId, std::string_view itemId) {
  const Rewards rewards = world.get<RewardSystem>().getContent(rewardId);
  return std::ranges::any_of(rewards, [&](const Reward& reward) { return reward.code == itemId; });
}

ItemSource sourceAt(World& world, const StagePointRow& row) {
  const Stages& stages = world.get<Stages>();
  const BaseStagePoint& point = *stages.getPointById(row.id);
  const BaseStageMap& map = point.getOwner();
  ItemSource source{
      .name = stages.pointNumber(point) + " " + world.strings().get(row.name),
      .link = "view://stageView&viewType=push&stageType=" + row.type + "&mapId=" + row.map + "&pointId=" + row.id};
  for (const Unlock& way : {map.getOwner().isUnlock(), map.isUnlock(), point.isUnlock()})
    if (source.locked.empty() && !point.isPass()) source.locked = way.tip;
  return source;
}

/// Whether a point of the campaign is hidden or on no map. Hidden points are for the player to find, so they are no
/// sources.
bool isHidden(World& world, std::string_view pointId) {
  const BaseStagePoint* point = world.get<Stages>().getPointById(pointId);
  return !point || point->isHide();
}

/// Points of the campaign that pay the item every time: the latest open ones, and the next locked one while there is
/// room.
std::vector<ItemSource> pointsThatPay(World& world, std::string_view itemId) {
  constexpr std::ptrdiff_t kPoints = 3;
  std::vector<ItemSource> points;
  for (const StagePointRow& row : world.config().rows<StagePointRow>())
    if (contains(world, row.showItem, itemId) && !isHidden(world, row.id)) points.push_back(sourceAt(world, row));
  const auto locked =
      std::stable_partition(points.begin(), points.end(), [](const ItemSource& point) { return point.locked.empty(); });
  std::reverse(points.begin(), locked);
  const std::ptrdiff_t open = locked - points.begin();
  points.resize(static_cast<std::size_t>(std::min({kPoints, open + 1, std::ssize(points)})));
  return points;
}

/// Adds the next point whose first win pays the item.
void addFirstWin(World& world, std::string_view itemId, std::vector<ItemSource>& sources) {
  for (const StagePointRow& row : world.config().rows<StagePointRow>())
    if (!world.get<Stages>().isPass(row.id) && contains(world, row.firstKillReward, itemId) && !isHidden(world, row.id))
      return sources.push_back(sourceAt(world, row));
}

// The beginning of a link, and the key of the name of its screen.
constexpr std::pair<std::string_view, const char*> kPlaces[] = {
    {"view://recruitHeroView", "Source_Recruit"},
    {"view://RecruitEquipView", "EquipRecruit_Title"},
    {"view://stageView", "Stage_Tab_Main"},
    {"view://mythMapView", "Unlock_Myth_System_Name"},
    {"view://InfiniteTowerView", "Unlock_InfiniteTower_Name"},
    {"view://MonthSignInView", "GrowUp_Name_CheckIn"},
    {"view://ArenaEntranceView", "Unlock_Arena_System_Name"},
    {"view://ClubView", "Unlock_Club_System_Name"},
    {"view://RTPvpEntranceView", "Unlock_RTPK_System_Name"},
    {"view://RuxFightMainView", "Unlock_RUX_Name"},
    {"view://campWarSingleMainView", "Unlock_GroupBattle_Name"},
    {"view://ActivityMainView", "Unlock_Activity_Name"},
    {"view://MiniGameMainView", "Unlock_Club_Game_Name"},
    {"view://StrengthenView&viewType=push&tabType=6", "Unlock_Hero_Soul_Name"},
    {"view://HeroPotentialView", "Unlock_Hero_Potential_Name"},
    {"view://EquipView&viewType=push&tabType=3", "Unlock_Equip_Refine_Name"},
    {"view://CollectionMainView", "Collect_Home"},
    {"view://chatMainView", "Unlock_Chat_System_Name"},
    {"view://CollectionFoodExchangeSelectView", "Source_Swap"},
    {"view://TaskView", "Task_Title"},
    {"view://rechargeMainView", "Recharge_Title"},
};

/// Whether a link opens an offer as a popup. Other links lead to a screen.
bool isOffer(std::string_view link) { return link.find("viewType=popup") != std::string_view::npos; }

}  // namespace

std::string placeName(World& world, std::string_view link) {
  for (const auto& [place, name] : kPlaces)
    if (link.starts_with(place)) return world.strings().get(name);
  if (isOffer(link)) return world.strings().get("Source_Buy");
  const auto nameIn = [&](const char* table, std::string_view parameter) {
    const auto at = link.find(parameter);
    if (at == std::string_view::npos) return std::string();
    return world.config().getDataByNameIdAndKey(table, link.substr(at + parameter.size()), "Name").text();
  };
  if (const std::string shop = nameIn("Shop", "shopId="); !shop.empty())
    return world.strings().get("Source_Shop", Value::map({{"name", world.strings().get(shop)}}));
  const std::string stage = nameIn("StageSp", "stageId=");
  return world.strings().get(stage.empty() ? "Common_Go" : stage);
}

namespace {

constexpr std::string_view kShopLink = "view://ShopMainView&viewType=push&shopId=";

/// Whether a shop sells the item at the moment. The goods of a shop change, and nobody should look for the item in
/// vain.
bool isOnShelf(World& world, std::string_view itemId, std::string_view link) {
  const auto goods = world.get<Shops>().goods(link.substr(std::min(kShopLink.size(), link.size())));
  return std::ranges::any_of(goods,
                             [&](const ShopGoodsModel& one) { return one.reward.code == itemId && !one.soldOut(); });
}

/// The shop to which the item's link leads, if any, and others that sell the item. Shops that have it now come first.
std::vector<ItemSource> shopsWith(World& world, std::string_view itemId, const std::string& link) {
  constexpr std::size_t kShops = 3;
  std::vector<ItemSource> shops;
  if (link.starts_with(kShopLink)) shops.push_back({placeName(world, link), link, ""});
  ConfigReader& config = world.config();
  for (const std::string& id : config.getKeysOfTable("ShopGoods")) {
    const auto goods = config.row<"ShopGoods">(id);
    const std::string shop = std::string(kShopLink) + goods["Shop"].text();
    if (shops.size() == kShops || goods["Item"].view() != itemId ||
        std::ranges::find(shops, shop, &ItemSource::link) != shops.end())
      continue;
    const std::string function = config.row<"Shop">(goods["Shop"].view())["UnlockSystem"].text();
    shops.push_back({placeName(world, shop), shop, function.empty() ? "" : SystemKeeper(world).isUnlock(function).tip});
  }
  const auto later =
      std::ranges::stable_partition(shops, [&](const ItemSource& shop) { return isOnShelf(world, itemId, shop.link); });
  for (ItemSource& shop : later) shop.name = world.strings().get("Source_ShopLater", Value::map({{"shop", shop.name}}));
  for (ItemSource& shop : shops) shop.link += "&itemId=" + std::string(itemId);
  return shops;
}

/// Adds the places that have diamonds every day.
void addDiamondSources(World& world, std::vector<ItemSource>& sources) {
  for (const auto& [link, function] : {std::pair("view://TaskView&viewType=push", "Task_System"),
                                       {"view://ArenaEntranceView&viewType=push", "Arena_System"},
                                       {"view://rechargeMainView&viewType=push", "Charge_System"}})
    sources.push_back({placeName(world, link), link, SystemKeeper(world).isUnlock(function).tip});
}

}  // namespace

std::vector<ItemSource> itemSources(World& world, std::string_view itemId) {
  const auto item = world.config().row<"Item">(itemId);
  // Equipment is made of its pieces, so the player needs these.
  if (item["SubType"].view() == ItemType::kEquip) return itemSources(world, "IM_F" + item["TargetId"]["equip"].text());
  std::vector<ItemSource> sources;
  const Value& offer = world.config().constant("Hero_BuyExp")[itemId];
  if (world.get<Player>().getLevel() >= offer["Level"].integer(1000))
    sources.push_back({.name = world.strings().get("Source_Buy"),
                       .link = "view://BuyEatItemView&viewType=popup&itemId=" + std::string(itemId)});

  const std::vector<ItemSource> points = pointsThatPay(world, itemId);
  sources.insert(sources.end(), points.begin(), points.end());

  const std::string link = item["Link"].text();
  const bool isForEquipment = link.starts_with("view://RecruitEquipView");
  const bool isDrawn = isForEquipment || link.starts_with("view://recruitHeroView");
  // Shops come before the draw, because a shop sells the very piece that is wanted, and a draw gives any.
  if (isDrawn || (link.starts_with(kShopLink) && points.empty()))
    std::ranges::copy(shopsWith(world, itemId, link), std::back_inserter(sources));
  if (isOffer(link))
    sources.insert(sources.begin(), {placeName(world, link), link, ""});
  else if (isDrawn)
    sources.push_back({placeName(world, link), link,
                       SystemKeeper(world).isUnlock(isForEquipment ? "Hero_Relation" : "Draw_Hero").tip});
  else if (!link.empty() && !link.starts_with(kShopLink) && points.empty())
    sources.push_back({placeName(world, link), link, ""});
  // Every stone that players break in this activity contains the item.
  if (itemId == "IM_Potential" && world.get<ActivityList>().getActivityById(PotentialTreasureActivity::kId))
    sources.push_back(
        {world.strings().get("DrawPotential_Title"), "view://RecruitEquipView&viewType=push&tabType=2", ""});
  if (sources.empty()) addFirstWin(world, itemId, sources);
  if (itemId == CurrencyIdKind::kDiamond) addDiamondSources(world, sources);
  std::stable_partition(sources.begin(), sources.end(), [](const ItemSource& source) { return source.locked.empty(); });
  return sources;
}

}  // namespace qel
