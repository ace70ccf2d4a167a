/*
 * Builds the lists of goods and month cards from the config tables, then keeps them and the
 * player's payment figures current through handlers on the player's data. The constructor fills
 * the lists before it registers the handlers, because the handlers look up goods and cards in
 * them. The sum paid and the play money change only when an update carries them, whereas the
 * charge guides are replaced as a whole. The VIP methods read one config array of thresholds, and
 * the need for a level also takes the experience held by Player.
 */
#include "qel/gameplay/recharge/model/RechargeAndVipModel.h"

#include <algorithm>

#include "config/ConfigReader.h"
#include "legs/World.h"
#include "qel/gameplay/develop/model/Player.h"
#include "qel/gameplay/develop/model/PlayerSync.h"

namespace qel {

namespace {

template <class Model>
void readAll(World& world, const char* table, std::vector<std::unique_ptr<Model>>& list) {
  for (const std::string& id : world.config().getKeysOfTable(table)) list.push_back(std::make_unique<Model>(world, id));
  // Rows with equal positions keep the order in which the table's keys came.
  std::ranges::stable_sort(
      list, [](const auto& one, const auto& other) { return one->getPosition() < other->getPosition(); });
}

}  // namespace

RechargeAndVipModel::RechargeAndVipModel(World& world)
    : _world(world), _member(world, "member"), _subscribe(world, "subscribe") {
  readAll(world, "Mall", _goods);
  readAll(world, "MonthCard", _cards);
  auto& player = world.get<PlayerSync>();
  // Only the ids are used here. The card itself stays in the list, so indexes into it don't shift.
  _connections.push_back(player.onDelete("mallInfo", [this](const Value& mall) {
    for (const auto& [id, mark] : mall["monthCards"].members())
      if (MonthCardModel* card = getMonthCardById(id)) card->delData();
  }));
  _connections.push_back(player.onChange("mallInfo", [this](const Value& mall) { synchronizeModel(mall); }));
  _connections.push_back(player.onChange("privilegeInfo", [this](const Value& info) {
    _member.synchronize(info["member"]);
    _subscribe.synchronize(info["subscribe"]);
    _valued.synchronize(info["VVip"]);
    synchronizeVipRewards(info["vipRewards"]);
    synchronizeVipFreeRewards(info["vipFreeRewards"]);
  }));
  // The list is emptied first, so an offer that the server no longer names disappears.
  _connections.push_back(player.onChange("chargeGuideInfo.chargeGuides", [this](const Value& guides) {
    _guides.clear();
    for (const Value& id : guides.items()) _guides.push_back(id.text());
  }));
}

// The lists own their models, so erasing destroys them and shifts the indexes behind them. Call
// this before a view keeps an index or a card pointer.
void RechargeAndVipModel::keepOnly(const std::function<bool(const std::string& payId)>& isSold) {
  const auto isMissing = [&isSold](const auto& one) { return !isSold(one->getPayId()); };
  std::erase_if(_goods, isMissing);
  std::erase_if(_cards, isMissing);
}

// The first-purchase mark is only ever cleared here, and ids without a matching entry in the lists
// are ignored.
void RechargeAndVipModel::synchronizeModel(const Value& mall) {
  for (const Value& id : mall["rechargedIds"].items())
    for (const auto& goods : _goods)
      if (goods->getProductId() == id.view()) goods->setIsFirstRecharge(false);
  for (const auto& [id, data] : mall["monthCards"].members())
    if (MonthCardModel* card = getMonthCardById(id)) card->synchronizeModel(data);
  if (mall.contains("sumCharge")) _sumCharge = mall["sumCharge"].number();
  if (mall.contains("pocketMoney")) _pocketMoney = mall["pocketMoney"].integer();
}

void RechargeAndVipModel::synchronizeVipRewards(const Value& ids) {
  for (const Value& id : ids.items()) _vipRewards.insert(id.text());
}

void RechargeAndVipModel::synchronizeVipFreeRewards(const Value& ids) {
  for (const Value& id : ids.items()) _vipFreeRewards.insert(id.text());
}

// Rounds up to whole days: with a price of 100, a purse of 30 and 20 a day, (70 + 19) / 20 gives
// 4. The lower limit of 1 for the daily amount prevents a division by zero.
int RechargeAndVipModel::daysUntil(std::int64_t price) const {
  const std::int64_t day = std::max<std::int64_t>(_world.config().constant("PocketMoney_Day").integer(), 1);
  return static_cast<int>((std::max<std::int64_t>(price - _pocketMoney, 0) + day - 1) / day);
}

MonthCardModel* RechargeAndVipModel::getMonthCardById(std::string_view id) const {
  for (const auto& card : _cards)
    if (card->getId() == id) return card.get();
  return nullptr;
}

// Level 1 is entry 0 of the array; level 0 and below begin at 0.
std::int64_t RechargeAndVipModel::getVipExp(int level) const {
  return level <= 0 ? 0 : _world.config().constant("Player_VIPExp").at(static_cast<std::size_t>(level - 1)).integer();
}

// Climbs until the next threshold isn't reached, so the thresholds have to ascend: with 10, 50 and
// 100, an experience of 60 makes level 2. The array's size is the highest level.
int RechargeAndVipModel::levelOf(std::int64_t vipExp) const {
  const int highest = static_cast<int>(_world.config().constant("Player_VIPExp").size());
  int level = 0;
  while (level < highest && vipExp >= getVipExp(level + 1)) ++level;
  return level;
}

// A level that is already reached needs 0, not a negative amount.
std::int64_t RechargeAndVipModel::getVipNeedDiamond(int level) const {
  return std::max<std::int64_t>(getVipExp(level) - _world.get<Player>().getVipExp(), 0);
}

}  // namespace qel
