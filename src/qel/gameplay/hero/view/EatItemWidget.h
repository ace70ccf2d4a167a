#pragma once

#include <functional>
#include <string>
#include <vector>

#include "qel/base/BaseWidget.h"
#include "qel/gameplay/hero/controller/HeroFeeding.h"

namespace qel {

struct Touch;

/// A row of exp items for a hero. A tap gives one item; holding an item down gives more, faster and faster. A tap on an
/// item that has run out opens the popup that sells it.
class EatItemWidget : public BaseWidget {
 public:
  struct Data {
    HeroFeeding* feeding = nullptr;
    StrengCostExpItemType kind = StrengCostExpItemType::kNormal;
    /// Called after each item that the hero got, with the item's tile.
    std::function<void(Node& tile, const std::string& itemId)> itemGiven;
    /// Called when the player has let go of an item, with the experience that all items since the touch have given.
    std::function<void(std::int64_t exp)> pressEnded;
  };
  EatItemWidget(Client& client, Node& row, Data data);

  /// Call this after `feeding` has changed.
  void refresh();
  /// Stops giving items to the hero, even while the player still holds one down.
  void release();
  /// Whether items that are left get red points, because the hero could reach a new level.
  void setNews(bool hasNews);
  Node& tile(int place) const { return *_tiles.at(static_cast<std::size_t>(place - 1)); }

 private:
  /// What a tap on an item does: it gives the item to the hero, offers to buy more, or tells from which level of the
  /// player on that will be possible.
  enum class Tap { Give, Buy, LevelTooLow };
  void onTouch(Node& tile, const Touch& touch);
  void beginPress(Node& tile);
  void giveWhileHeld();
  void giveNextBatch();
  /// Gives the hero one item. If the hero can't take it, tells the player why and returns false.
  bool giveOne();
  void stop();
  Tap tapOn(const std::string& itemId) const;
  void explain(HeroFeeding::Refusal refusal);

  Data _data;
  std::vector<Node*> _tiles;
  Node* _heldTile = nullptr;
  // When the player touched the item, in seconds of the client's clock.
  double _pressTime = 0;
  std::string _itemId;
  Tap _tap = Tap::Give;
  bool _hasRedPoints = false;
  // Items given since the touch.
  int _count = 0;
  // Experience given since the touch.
  std::int64_t _exp = 0;
};

}  // namespace qel
