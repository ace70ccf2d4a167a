#pragma once

#include <algorithm>

#include "qel/base/QelPopupViewMediator.h"
#include "qel/gameplay/common/GetRewardView.h"

namespace qel {

/// Unfolds a lit card and puts the rewards on it one after another, ten to a page. A hero among them has a show of its
/// own first. Only the button and the Back key lead on, so that nobody misses a reward by a hasty tap.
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

  /// Five stand in a row; more are smaller and stand in two, so that few have to turn a page.
  bool inRows() const { return onPage() > kInRow; }
  bool isLastPage() const { return _first + kPerPage >= _data.rewards.size(); }
  std::size_t onPage() const { return std::min(_data.rewards.size() - _first, kPerPage); }
  /// Of the next one.
  Node& row();

  static constexpr std::size_t kInRow = 5, kPerPage = 10;
  GetReward _data;
  // Of the page
  std::size_t _first = 0;
  // On the page
  std::size_t _shown = 0;
  // Counts the pages, so that a late step of an old one does nothing.
  int _round = 0;
  // What lay above it was the show of a hero among them.
  bool _comesFromShow = false;
};

}  // namespace qel
