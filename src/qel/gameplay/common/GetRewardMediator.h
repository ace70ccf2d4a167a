#pragma once

#include <algorithm>

#include "qel/base/QelPopupViewMediator.h"
#include "qel/gameplay/common/GetRewardView.h"

namespace qel {

/// Shows rewards on a card, one after another, ten to a page. A new hero among them is first shown on a screen of its
/// own. Only the button and the Back key go on, so that nobody misses a reward by a hasty tap.
class GetRewardMediator : public QelPopupViewMediator {
 public:
  using QelPopupViewMediator::QelPopupViewMediator;
  void enterWithData(const GetReward& data);
  void onTouchMaskLayer() override {}
  void onBack() override { onClickOk(); }
  void willBeClosed(Payload& answer) override;
  void resumeWithData(const Payload& result) override;

 private:
  void showPage();
  void showNext();
  void showHeadFrame();
  void showGoldenEgg();
  Node& addEntry(std::string_view name, int quality);
  void fitCard();
  void unfold();
  void onClickOk();

  /// Whether the rewards of the page are shown in two rows and smaller: when there are more than five.
  bool inRows() const { return onPage() > kInRow; }
  bool isLastPage() const { return _first + kPerPage >= _data.rewards.size(); }
  std::size_t onPage() const { return std::min(_data.rewards.size() - _first, kPerPage); }
  /// The row for the next reward.
  Node& row();

  static constexpr std::size_t kInRow = 5, kPerPage = 10;
  GetReward _data;
  // Index of the first reward on the page.
  std::size_t _first = 0;
  // How many rewards of the page are shown so far.
  std::size_t _shown = 0;
  // Counts the pages that were shown, so that a delayed step of an earlier page does nothing.
  int _pageNumber = 0;
  // Whether the screen that covers this popup shows a new hero, so that the popup stays open afterwards.
  bool _isBelowNewHero = false;
};

}  // namespace qel
