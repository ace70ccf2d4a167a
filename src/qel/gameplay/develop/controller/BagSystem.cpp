/*
 * Answers what the bag holds, what can be paid and which items deserve a mark, and sends the
 * requests that use, sell, make or buy goods. Questions are answered at once from the bag's model,
 * the config and the rule classes, without asking the server. Requests go through DevelopService,
 * and their success handlers turn the answer into an event, a call of `done`, or both. Between
 * answers, a scheduled check notices goods that recover with time and raises the same event as a
 * sync, so screens need only one way to refresh.
 */
#include "qel/gameplay/develop/BagSystem.h"

#include <algorithm>

#include "config/ConfigReader.h"
#include "engine/Stage.h"
#include "qel/base/Events.h"
#include "qel/base/Then.h"
#include "qel/gameplay/common/ItemTipsView.h"
#include "qel/gameplay/develop/DevelopService.h"
#include "qel/gameplay/develop/Events.h"
#include "qel/gameplay/develop/model/Player.h"
#include "qel/gameplay/develop/model/bag/ItemUse.h"
#include "qel/gameplay/develop/model/bag/Purchases.h"
#include "qel/gameplay/develop/model/soul/HeroSoulLibRow.h"
#include "qel/utils/Audio.h"

namespace qel {
namespace {

using namespace protocol::develop;

}  // namespace

BagSystem::BagSystem(Client& client) : Actor(client) {
  // Any sync, from the server or from refreshAfterRecovery, makes the current recovery the shown
  // one. The timer below relies on this to fall quiet again.
  mapEvent(EVT_PLAYER_SYNCHRONIZED, [this](const Value&) { _shownRecovery = bag().recoveredInAll(); });
  keep(client.stage().scheduler().every(0, [this](float) { refreshAfterRecovery(); }));
}

/// Refreshes screens when stamina and the like have recovered, because the server sends nothing then.
void BagSystem::refreshAfterRecovery() {
  // `_shownRecovery` isn't set in this method: the handler from the constructor does it when the
  // next line dispatches the event. Without that handler the values would stay different, and
  // every tick would refresh all over again.
  if (bag().recoveredInAll() == _shownRecovery) return;
  dispatch(EVT_PLAYER_SYNCHRONIZED, Value::map());
  dispatch(EVT_REDPOINT_REFRESH);
}

std::vector<std::string> BagSystem::getAllEntryIds(BagItemShowType tab) const {
  std::vector<std::string> ids = bag().getAllEntryIds();
  // The tab's enum value must equal the number that getTabType gives, since the two are compared
  // as integers. kAll skips the filter.
  if (tab != BagItemShowType::kAll)
    std::erase_if(ids,
                  [&](const std::string& id) { return getEntryById(id)->item->getTabType() != static_cast<int>(tab); });
  return ids;
}

std::vector<std::string> BagSystem::getEntryIdsByType(std::string_view itemType) const {
  std::vector<std::string> ids = bag().getAllEntryIds();
  std::erase_if(ids, [&](const std::string& id) { return getEntryById(id)->item->getType() != itemType; });
  return ids;
}

std::vector<std::string> BagSystem::getHeroSoulNByStar(int star) const {
  std::vector<std::string> ids = getEntryIdsByType(ItemType::kHeroSoulPiece);
  // The star belongs to the soul that the piece makes, so it is looked up through the piece's
  // target in the soul's config row, not on the item.
  std::erase_if(ids, [&](const std::string& id) {
    const std::string soul = getEntryById(id)->item->getTargetId()["soul"].text();
    return world().config().row<HeroSoulLibRow>(soul).star != star;
  });
  return ids;
}

bool BagSystem::checkCostEnough(std::string_view id, std::int64_t amount, Shortage feedback) {
  return checkCostEnough(Amounts{{std::string(id), amount}}, feedback);
}

bool BagSystem::checkCostEnough(const Amounts& costs, Shortage feedback) {
  // Only one missing item is reported, even when several costs can't be paid. Its amount is the
  // part that is lacking, not the whole price.
  const std::optional<Amount> missing = bag().shortage(costs);
  if (!missing) return true;
  // Tip and Source both play the error sound; Silent leaves no trace, which suits checks that the
  // player didn't start.
  if (feedback != Shortage::Silent) get<Audio>().play("Se_Ty_Error");
  if (feedback == Shortage::Tip)
    showTip(text("Item_Short", Value::map({{"name", Item(world(), missing->id).getName()}})));
  // The popup wants the full need, so what the player has is added back: with 3 in the bag and 2
  // missing, `needNum` is 5.
  if (feedback == Shortage::Source)
    popup(kSourceView, {.id = missing->id, .needNum = bag().count(missing->id) + missing->amount, .hasWipeTip = true});
  return false;
}

bool BagSystem::isPowerFull(std::int64_t more) const { return Purchases(world()).isPowerFull(more); }

bool BagSystem::isMaxVip() const {
  // A level above the configured maximum counts as the maximum, too.
  return world().get<Player>().getVipLevel() >= world().config().constant("Player_MaxVIPLevel").integer();
}

std::string BagSystem::whyNotUsable(const Item& item) const { return ItemUse::of(world(), item).why; }

bool BagSystem::isItemHasRedPoint(std::string_view id) const {
  const BagEntry* entry = getEntryById(id);
  if (!entry || entry->count <= 0) return false;
  const std::string type = entry->item->getType();
  // Only boxes get a mark. Other usable items stay unmarked, however many there are.
  const bool box = type == ItemType::kBoxRandom || type == ItemType::kBoxSelect || type == ItemType::kBoxSelectOpen;
  // An empty reason means that the item can be used; a box that still has to wait is not marked.
  return box && whyNotUsable(*entry->item).empty() && bag().secondsToUse(id) <= 0;
}

void BagSystem::tryUseOneItem(const std::string& entryId, int count, int choice, std::function<void()> done) {
  UsedItem used{.itemId = entryId, .amount = count, .index = {}};
  // Choices count from 1. With 0 or less, `index` stays empty and the plain use event is sent
  // instead of the one for select boxes.
  if (choice > 0) used.index = choice;
  get<DevelopService>().ask(
      kUseItem, used, bind([=, this, done = std::move(done)](const Given& given) {
        // The event goes out before `done`, so its listeners have run by the time the caller goes
        // on. requestComposeHero does it the other way round.
        dispatch(choice > 0 ? EVT_USESELECTBOX_SUCC : EVT_BAGUSEITEM_SUCC, {entryId, given.rewards.read(), ""});
        if (done) done();
      }));
}

void BagSystem::requestSellItem(const std::string& entryId, int count) {
  get<DevelopService>().ask(kSellItem, {entryId, count}, bind([this](const Given&) { dispatch(EVT_SELL_ITEM_SUCC); }));
}

// `failed` is handed to the service beside the success handler, which never calls it; success is
// told by the event alone.
void BagSystem::requestComposeItem(const std::string& itemId, int count, std::function<void()> failed) {
  get<DevelopService>().ask(kComposeItem, {itemId, count}, bind([=, this](const Given& given) {
                              dispatch(EVT_BAG_COMPOSEITEM_SUCC, {itemId, given.rewards.read(), ""});
                            }),
                            std::move(failed));
}

void BagSystem::requestComposeHero(const std::string& itemId, std::function<void()> done) {
  get<DevelopService>().ask(kComposeHero, {itemId, 1}, bind([=, this, done = std::move(done)](const Given&) {
                              if (done) done();
                              // The request names the piece, but listeners need the hero, so the
                              // id comes from the piece's target.
                              dispatch(EVT_COMPAREHERO_SUCC, {Item(world(), itemId).getTargetId()["hero"].text()});
                            }));
}

void BagSystem::requestDecombineSoulItem(const std::string& entryId, int count) {
  get<DevelopService>().ask(kDecombineSoulItem, {entryId, count}, bind([=, this](const Given& given) {
                              dispatch(EVT_BAGSOULCHANGE_SUCC, {entryId, given.rewards.read(), ""});
                            }));
}

void BagSystem::requestTransferSoulEssence(const std::string& entryId, int count) {
  get<DevelopService>().ask(kTransferSoulEssence, {entryId, count}, bind([=, this](const Given& given) {
                              dispatch(EVT_BAGUSESOULESSENCE_SUCC, {entryId, given.rewards.read(), ""});
                            }));
}

void BagSystem::requestBuyEnergy() {
  get<DevelopService>().ask(kBuyEnergy, {}, bind([this](const EnergyBought& bought) {
                              // The general price event precedes the one with the bought amount;
                              // requestBuyGold keeps the same order.
                              dispatch(EVT_REFRESHBYGOLDORDIMOND_SUCC);
                              dispatch(EVT_BUYENERGY_SUCC, bought);
                            }));
}

void BagSystem::requestBuyGold(int times) {
  get<DevelopService>().ask(kBuyGold, {times}, bind([this](const GoldBought& bought) {
                              dispatch(EVT_REFRESHBYGOLDORDIMOND_SUCC);
                              dispatch(EVT_BUYGOLD_SUCC, bought);
                            }));
}

void BagSystem::requestBuyEatItem(const std::string& itemId, int count, const std::string& heroId) {
  get<DevelopService>().ask(kBuyEatItem, {itemId, count, heroId},
                            bind([this](const Given&) { dispatch(EVT_BUYEXPITEM_SUCC); }));
}

void BagSystem::requestBuyRareFood(const std::string& itemId, int count, std::function<void()> done) {
  // No event is sent from here, so a caller that must react has to pass `done`.
  get<DevelopService>().ask(kBuyRareFood, {itemId, count}, then(std::move(done)));
}

void BagSystem::requestDebrisChange(const std::string& heroPieceId, int count, std::function<void()> done) {
  get<DevelopService>().ask(kDebrisChange, {heroPieceId, count}, bind([this, done = std::move(done)](const Given&) {
                              if (done) done();
                              dispatch(EVT_DEBRISCHANGE_SUCC);
                            }));
}

void BagSystem::requestDebrisChangeSuperDebris(int pieces, std::function<void()> done) {
  const int each = world().config().constant("Item_FAllExchange").at(0)["amount"].asInt(1);
  // The server is asked for a number of exchanges, not of pieces. The division rounds down: if one
  // exchange takes 10 pieces, 25 pieces ask for 2 and the other 5 are not part of the request.
  get<DevelopService>().ask(kChangeSuperDebris, {pieces / each}, bind([this, done = std::move(done)](const Given&) {
                              if (done) done();
                              dispatch(EVT_DEBRISCHANGESUPERDEBRIS_SUCC);
                            }));
}

}  // namespace qel
