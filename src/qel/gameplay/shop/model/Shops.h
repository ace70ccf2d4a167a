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

/// The shops of the town as this player finds them. Client and server ask the same object.
class Shops {
 public:
  explicit Shops(World& world) : _world(world) {}

  /// Rows of "Shop" in order; the last sells packs for a time.
  std::vector<std::string> ids() const;
  /// What opens it, or "".
  std::string whyClosed(std::string_view shopId) const;
  std::vector<ShopGoodsModel> goods(std::string_view shopId) const;
  std::optional<ShopGoodsModel> goodsAt(std::string_view shopId, std::string_view positionId) const;
  /// When all goods are free to change next; 0 for a shop where they stay.
  std::int64_t nextRefresh(std::string_view shopId) const;
  /// What other goods cost now; nothing when there are none.
  std::optional<std::int64_t> refreshPrice(std::string_view shopId) const;
  /// The rows of "ShopGoods" that a position may show: not those that are for a function which is still locked.
  std::vector<std::string> candidates(std::string_view shopId, std::string_view positionId) const;
  std::vector<std::string> positions(std::string_view shopId) const;

  /// Things that no hero of the player can use any more, without what one newcomer would need.
  Amounts spareThings() const;

 private:
  RowOf<"Shop"> row(std::string_view shopId) const;
  std::vector<ShopGoodsModel> packs() const;

  World& _world;
};

}  // namespace qel
