#pragma once

#include <functional>
#include <string>
#include <vector>

#include "qel/base/BaseWidget.h"
#include "qel/gameplay/hero/controller/HeroFeeding.h"

namespace qel {

struct Touch;

/// A row of drinks to feed a hero with. A tap gives one; a held finger pours, faster and faster.
/// An empty cup leads to where it can be filled.
class EatItemWidget : public BaseWidget {
 public:
  struct Data {
    HeroFeeding* feeding = nullptr;
    StrengCostExpItemType kind = StrengCostExpItemType::kNormal;
    /// One was drunk: its tile.
    std::function<void(Node& tile, const std::string& itemId)> drunk;
    /// A press has ended; so much experience went in.
    std::function<void(std::int64_t exp)> pressed;
  };
  EatItemWidget(Client& client, Node& row, Data data);

  /// After the feeding has changed.
  void refresh();
  /// The finger on a cup pours no more: another hero, shelf or screen comes under it.
  void release();
  /// Red points on the cups that are not empty: the hero could reach a new level.
  void setNews(bool hasNews);
  Node& tile(int place) const { return *_tiles.at(static_cast<std::size_t>(place - 1)); }

 private:
  enum class Verdict { MayDrink, MayBuy, TooYoung };
  void onTouch(Node& tile, const Touch& touch);
  void begin(Node& tile);
  void pour();
  void pourOn();
  bool drinkOne();
  void stop();
  Verdict judge(const std::string& itemId) const;
  void explain(HeroFeeding::Refusal refusal);

  Data _data;
  std::vector<Node*> _tiles;
  Node* _pressed = nullptr;
  // When that began, in seconds of the client's clock.
  double _since = 0;
  std::string _itemId;
  Verdict _verdict = Verdict::MayDrink;
  bool _hasNews = false;
  // In this press
  int _count = 0;
  // In this press
  std::int64_t _exp = 0;
};

}  // namespace qel
