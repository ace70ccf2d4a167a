#pragma once

#include <cstdint>
#include <functional>
#include <string>
#include <string_view>
#include <vector>

#include "qel/base/Actor.h"
#include "qel/gameplay/develop/model/bag/Bag.h"

namespace qel {

/// The tabs of the bag screen, in order. Column TabType of "Item" has the same numbers; no item has kAll.
enum class BagItemShowType { kAll = 1, kEquip = 2, kConsumable = 3, kPiece = 4, kCost = 5 };

/// What to show when a price can't be paid: nothing, a tip, or a popup that tells where to get what is missing.
enum class Shortage { Silent, Tip, Source };

/// The player's goods for the screens: what there is, what may be done with it, and the requests for it.
class BagSystem : public Actor {
 public:
  explicit BagSystem(Client& client);

  /// Items and currencies alike; 0 for none.
  std::int64_t getItemCount(std::string_view id) const { return bag().count(id); }
  std::int64_t getDiamond() const { return getItemCount(CurrencyIdKind::kDiamond); }
  std::int64_t getGold() const { return getItemCount(CurrencyIdKind::kGold); }
  std::int64_t getPower() const { return getItemCount(CurrencyIdKind::kPower); }
  std::int64_t getSkillPoint() const { return getItemCount(CurrencyIdKind::kSkillPoint); }
  const BagEntry* getEntryById(std::string_view id) const { return bag().getEntryById(id); }
  /// The ids of the items in a tab of the bag, in the order of its screen.
  std::vector<std::string> getAllEntryIds(BagItemShowType tab = BagItemShowType::kAll) const;
  std::vector<std::string> getEntryIdsByType(std::string_view itemType) const;
  std::vector<std::string> getPowerEntryIds() const { return getEntryIdsByType(ItemType::kActionPoint); }
  std::vector<std::string> getRedPocketEntryIds() const { return getEntryIdsByType(ItemType::kRedPocket); }
  /// The soul pieces in the bag whose soul has this star.
  std::vector<std::string> getHeroSoulNByStar(int star) const;

  bool checkCostEnough(std::string_view id, std::int64_t amount, Shortage feedback = Shortage::Silent);
  bool checkCostEnough(const Amounts& costs, Shortage feedback = Shortage::Silent);

  std::int64_t getRecoveryPowerLimit(int playerLevel) const {
    return bag().recoveryLimit(CurrencyIdKind::kPower, playerLevel);
  }
  /// The most stamina that can be held.
  std::int64_t getMaxPowerLimit() const { return bag().holdingLimit(CurrencyIdKind::kPower); }
  /// Whether `more` stamina would go beyond what the player can hold.
  bool isPowerFull(std::int64_t more = 1) const;
  bool isMaxVip() const;

  /// Why the item can't be used now, as a text key or in words; "" when it can.
  std::string whyNotUsable(const Item& item) const;
  struct BatchUse {
    // From this many held, the bag offers to use several at once.
    std::int64_t from = 0;
    // The most that can be used at once.
    std::int64_t most = 0;
  };
  BatchUse getItemBatchUseCount() const { return {5, Item::kMostUses}; }
  /// Whether the item is a box that can be opened now.
  bool isItemHasRedPoint(std::string_view id) const;

  /// `choice`: the chosen reward of a select box, from 1; 0 for all other items.
  void tryUseOneItem(const std::string& entryId, int count, int choice = 0, std::function<void()> done = {});
  void requestSellItem(const std::string& entryId, int count);
  /// `failed` runs when the request fails, so that the screen can offer another try.
  void requestComposeItem(const std::string& itemId, int count, std::function<void()> failed = {});
  void requestComposeHero(const std::string& itemId, std::function<void()> done = {});
  void requestDecombineSoulItem(const std::string& entryId, int count);
  void requestTransferSoulEssence(const std::string& entryId, int count);
  void requestBuyEnergy();
  void requestBuyGold(int times = 1);
  /// `heroId`: the hero who will get the items. Effects make them cheaper for some heroes.
  void requestBuyEatItem(const std::string& itemId, int count, const std::string& heroId = {});
  void requestBuyRareFood(const std::string& itemId, int count, std::function<void()> done = {});
  /// Exchanges pieces that fit every hero of a rarity for pieces of one hero, which `heroPieceId` names.
  void requestDebrisChange(const std::string& heroPieceId, int count, std::function<void()> done = {});
  /// Exchanges pieces that fit every hero of a rarity for such pieces of the next rarity. `pieces`: how many to give
  /// away; each exchange takes several of them.
  void requestDebrisChangeSuperDebris(int pieces, std::function<void()> done = {});

 private:
  Bag& bag() const { return world().get<Bag>(); }
  void refreshAfterRecovery();

  // Bag::recoveredInAll() when the screens were last refreshed.
  std::int64_t _shownRecovery = 0;
};

}  // namespace qel
