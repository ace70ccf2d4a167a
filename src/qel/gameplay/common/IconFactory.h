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
  /// Whether a tap on the icon opens a popup that explains the item.
  bool tips = true;
  float size = 96;
};

struct HeroIcon {
  // "H002"
  std::string id;
  int quality = 1;
  // The hero's level; 0 hides it.
  int level = 0;
  // The number of stars; 0 hides them.
  int star = 0;
};

/// Shows items, heroes and players in the cells of a layout, or makes new cells for rows and tables:
///
///   get<IconFactory>().show(child<Cell>("main.item"), reward);
///   row.add(get<IconFactory>().createRewardIcon(reward));
class IconFactory : public Actor {
 public:
  using Actor::Actor;

  void show(Cell& cell, const Reward& reward, const IconStyle& style = {});
  /// Shows an item or a currency; an amount of 0 is hidden.
  void show(Cell& cell, std::string_view id, std::int64_t amount = 0, const IconStyle& style = {});
  void show(Cell& cell, const HeroIcon& hero, const IconStyle& style = {});
  /// Empties the cell.
  void clear(Cell& cell);

  std::unique_ptr<Cell> createRewardIcon(const Reward& reward, const IconStyle& style = {});
  std::unique_ptr<Cell> createIcon(std::string_view id, std::int64_t amount = 0, const IconStyle& style = {});
  std::unique_ptr<Cell> createHeroIcon(const HeroIcon& hero, const IconStyle& style = {});
  /// Replaces what is in a row or grid by a cell for each reward.
  void fill(Node& row, const Rewards& rewards, const IconStyle& style = {});

  /// The small picture of an item or currency, for prices.
  Picture createPic(std::string_view id) const;
  /// A player's head in its frame: rows of "PlayerHead" and "Frame".
  std::unique_ptr<Node> createPlayerIcon(std::string_view headId, float diameter = 64,
                                         std::string_view frameId = {}) const;
  /// Puts a player's head into a panel of a layout, as large as the panel, in place of what was there.
  Node& showPlayer(Node& panel, std::string_view headId, std::string_view frameId = {}) const;

  /// Makes a tap on the node open a popup that explains the reward.
  void bindTouchHander(Node& icon, const Reward& reward);
};

}  // namespace qel
