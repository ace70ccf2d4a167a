#pragma once

#include <cstdint>
#include <functional>
#include <string>
#include <string_view>
#include <vector>

#include "qel/base/Actor.h"
#include "qel/gameplay/develop/model/bag/Bag.h"

namespace qel {

/// The tabs of the bag screen, by place. An item's own tab is one of those behind kAll.
enum class BagItemShowType { kAll = 1, kEquip = 2, kConsumable = 3, kPiece = 4, kCost = 5 };

/// What to do when a price can't be paid.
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
  /// In the order of the bag screen.
  std::vector<std::string> getAllEntryIds(BagItemShowType tab = BagItemShowType::kAll) const;
  std::vector<std::string> getEntryIdsByType(std::string_view itemType) const;
  std::vector<std::string> getPowerEntryIds() const { return getEntryIdsByType(ItemType::kActionPoint); }
  std::vector<std::string> getRedPocketEntryIds() const { return getEntryIdsByType(ItemType::kRedPocket); }
  /// Pieces of souls of that star.
  std::vector<std::string> getHeroSoulNByStar(int star) const;

  bool checkCostEnough(std::string_view id, std::int64_t amount, Shortage feedback = Shortage::Silent);
  bool checkCostEnough(const Amounts& costs, Shortage feedback = Shortage::Silent);

  std::int64_t getRecoveryPowerLimit(int playerLevel) const {
    return bag().recoveryLimit(CurrencyIdKind::kPower, playerLevel);
  }
  /// The most stamina that can be held.
  std::int64_t getMaxPowerLimit() const { return bag().holdingLimit(CurrencyIdKind::kPower); }
  bool isPowerFull(std::int64_t more = 1) const;
  bool isMaxVip() const;

  /// The text key of what stands in the way of using it now, or "".
  std::string whyNotUsable(const Item& item) const;
  struct BatchUse {
    // Held: from here on the bag offers to use several.
    std::int64_t from = 0;
    std::int64_t most = 0;
  };
  BatchUse getItemBatchUseCount() const { return {5, Item::kMostUses}; }
  /// A box that can be opened now.
  bool isItemHasRedPoint(std::string_view id) const;

  /// `choice` is the place in a select box, from 1.
  void tryUseOneItem(const std::string& entryId, int count, int choice = 0, std::function<void()> done = {});
  void requestSellItem(const std::string& entryId, int count);
  /// `failed` runs when nothing came of it, so that the next try can begin.
  void requestComposeItem(const std::string& itemId, int count, std::function<void()> failed = {});
  void requestComposeHero(const std::string& itemId, std::function<void()> done = {});
  void requestDecombineSoulItem(const std::string& entryId, int count);
  void requestTransferSoulEssence(const std::string& entryId, int count);
  void requestBuyEnergy();
  void requestBuyGold(int times = 1);
  /// `heroId` is for whom: some heroes get it cheaper.
  void requestBuyEatItem(const std::string& itemId, int count, const std::string& heroId = {});
  void requestBuyRareFood(const std::string& itemId, int count, std::function<void()> done = {});
  void requestDebrisChange(const std::string& heroPieceId, int count, std::function<void()> done = {});
  /// `pieces` that go, of which each change takes several.
  void requestDebrisChangeSuperDebris(int pieces, std::function<void()> done = {});

 private:
  Bag& bag() const { return world().get<Bag>(); }
  void followGrowth();

  // As it was when the screens were told.
  std::int64_t _grown = 0;
};

}  // namespace qel
