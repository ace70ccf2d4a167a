#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <string_view>

#include "engine/Picture.h"
#include "engine/widgets/Cell.h"
#include "qel/base/Actor.h"
#include "qel/gameplay/reward/model/Reward.h"

namespace qel {

struct IconStyle {
  bool showAmount = true;
  /// A tap shows what it is.
  bool tips = true;
  float size = 96;
};

struct HeroIcon {
  // "H002"
  std::string id;
  int quality = 1;
  // 0 shows none
  int level = 0;
  int star = 0;
};

/// Puts goods, heroes and players into the cells of a layout, or makes cells of their own for rows and tables:
///
///   get<IconFactory>().show(child<Cell>("main.item"), reward);
///   row.add(get<IconFactory>().createRewardIcon(reward));
class IconFactory : public Actor {
 public:
  using Actor::Actor;

  void show(Cell& cell, const Reward& reward, const IconStyle& style = {});
  /// An item or a currency; an amount of 0 shows none.
  void show(Cell& cell, std::string_view id, std::int64_t amount = 0, const IconStyle& style = {});
  void show(Cell& cell, const HeroIcon& hero, const IconStyle& style = {});
  /// Empties the cell.
  void clear(Cell& cell);

  std::unique_ptr<Cell> createRewardIcon(const Reward& reward, const IconStyle& style = {});
  std::unique_ptr<Cell> createIcon(std::string_view id, std::int64_t amount = 0, const IconStyle& style = {});
  std::unique_ptr<Cell> createHeroIcon(const HeroIcon& hero, const IconStyle& style = {});
  /// One cell a reward, added to a row or grid.
  void fill(Node& row, const Rewards& rewards, const IconStyle& style = {});

  /// The small picture of an item or currency, for prices.
  Picture createPic(std::string_view id) const;
  /// A player's head in its frame: rows of "PlayerHead" and "Frame".
  std::unique_ptr<Node> createPlayerIcon(std::string_view headId, float diameter = 64,
                                         std::string_view frameId = {}) const;
  /// Puts a player's head into a panel of a layout, as large as the panel, in place of what was there.
  Node& showPlayer(Node& panel, std::string_view headId, std::string_view frameId = {}) const;

  /// A tap on the node shows what the reward is.
  void bindTouchHander(Node& icon, const Reward& reward);
};

}  // namespace qel
