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

/// A page of the recruiting screen; its activity has the type "SOULBOX".
struct HeroBoxes {
  std::string activityId;
  // Of the screen around it, which then leaves it all the room.
  std::function<void(bool shown)> setPanels = {};
  FIELDS(activityId)
};
inline constexpr InnerView<HeroBoxes> kHeroBoxActivityView{"HeroBoxActivityView"};

/// A trap in the stage, with one hero above all under it. It opens once or five times; what comes up is shown one after
/// another, and then all together.
class HeroBoxActivityMediator : public BaseViewMediator {
 public:
  using BaseViewMediator::BaseViewMediator;
  void setupView(const HeroBoxes& data);
  void refreshView() override;
  void adjustLayout(const ViewFrame& frame) override;

 private:
  const HeroBoxActivity* boxes() const;
  void greet(std::string_view hero);
  void showChances();
  void showHeroes();
  void requestFeed();
  void showFeed();
  void doRecruit(int recruitType);
  void beginRecruit(const std::vector<Rewards>& found);
  void lightCues(std::optional<std::size_t> only);
  void showPassers(float frame);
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
  // Of the town, the newest first.
  std::vector<Find> _finds;
  // The one that stands on top now.
  std::size_t _first = 0;
  // The lamps, with their odds.
  std::vector<Node*> _cues;
  std::vector<Rewards> _found;
  std::size_t _revealed = 0;
  bool _busy = false;
};

}  // namespace qel
