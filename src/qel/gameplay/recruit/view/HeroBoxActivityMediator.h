#pragma once

#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "qel/base/BaseViewMediator.h"
#include "qel/gameplay/recruit/api.h"
#include "qel/gameplay/recruit/model/HeroBoxActivity.h"

namespace qel {

class CostWidget;

/// Opens the page of an activity with the type "SOULBOX" in the recruiting screen.
struct HeroBoxes {
  std::string activityId;
  // Shows or hides the panels of the screen around the page.
  std::function<void(bool shown)> setPanels = {};
  FIELDS(activityId)
};
inline constexpr InnerView<HeroBoxes> kHeroBoxActivityView{"HeroBoxActivityView"};

/// The page of HeroBoxActivity. The player opens one or five boxes. Their rewards are shown one box after another, and
/// then all together.
class HeroBoxActivityMediator : public BaseViewMediator {
 public:
  using BaseViewMediator::BaseViewMediator;
  void setupView(const HeroBoxes& data);
  void refreshView() override;
  void adjustLayout(const ViewFrame& frame) override;

 private:
  const HeroBoxActivity* boxes() const;
  void showSaying(std::string_view hero);
  void showChances();
  void showHeroes();
  void requestFeed();
  void showFeed();
  void doRecruit(int recruitType);
  void beginRecruit(const std::vector<Rewards>& found);
  void lightLamps(std::optional<std::size_t> only);
  void showPassingHeroes(float frame);
  const Reward& bestOf(const Rewards& box) const;
  void revealNext();
  void setPanels(bool shown);
  void restoreUiPanels();

  HeroBoxes _data;
  CostWidget* _costs[HeroBoxActivity::kWays] = {};
  struct Find {
    std::string finder;
    Reward found;
  };
  // Rare finds of all players, the newest first.
  std::vector<Find> _finds;
  // The find in the first line of the feed.
  std::size_t _firstFind = 0;
  // For each kind of reward, the row with its lamp and its chance.
  std::vector<Node*> _chanceRows;
  // The rewards of the opened boxes, and how many of the boxes are revealed.
  std::vector<Rewards> _openedBoxes;
  std::size_t _revealedBoxes = 0;
  // Whether boxes are being opened, from the request until all their rewards were shown.
  bool _busy = false;
};

}  // namespace qel
