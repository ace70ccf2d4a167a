#pragma once

#include <map>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "common/Owner.h"
#include "config/RowOf.h"
#include "qel/gameplay/develop/model/bag/Bag.h"
#include "qel/gameplay/shop/model/ShopGoodsModel.h"

namespace qel {

/// What the shops sell to this player. Client and server use the same rules.
class Shops {
 public:
  explicit Shops(World& world) : _world(world) {}

  /// All shops, rows of "Shop", in the order of their tabs. The last one sells packs.
  std::vector<std::string> ids() const;
  /// What unlocks the shop, in words; "" when it is open.
  std::string whyClosed(std::string_view shopId) const;
  std::vector<ShopGoodsModel> goods(std::string_view shopId) const;
  std::optional<ShopGoodsModel> goodsAt(std::string_view shopId, std::string_view positionId) const;
  /// Server seconds when the goods are next replaced for free; 0 for a shop where they stay.
  std::int64_t nextRefresh(std::string_view shopId) const;
  /// The price in diamonds for replacing the goods now; nothing when they can't be replaced.
  std::optional<std::int64_t> refreshPrice(std::string_view shopId) const;
  /// The rows of "ShopGoods" that a position can sell. Those for a function that is still locked are missing.
  std::vector<std::string> candidates(std::string_view shopId, std::string_view positionId) const;
  std::vector<std::string> positions(std::string_view shopId) const;

  /// Costume materials and pieces of heroes that the player needs no more. As many as a new hero would need are kept.
  Amounts spareThings() const;

 private:
  RowOf<"Shop"> row(std::string_view shopId) const;
  std::vector<ShopGoodsModel> packs() const;

  World& _world;
};

}  // namespace qel
