#pragma once

#include "qel/base/QelPopupViewMediator.h"
#include "qel/gameplay/bag/api.h"
#include "qel/gameplay/bag/controller/Combining.h"
#include "qel/gameplay/develop/BagSystem.h"
#include "qel/gameplay/reward/model/Reward.h"

namespace qel {

class CountSliderWidget;

/// Combines pieces, as often as the player chooses, with a single request.
class ItemBatchCombineMediator : public QelPopupViewMediator {
 public:
  using QelPopupViewMediator::QelPopupViewMediator;
  void enterWithData(const CombineItem& data);
  void willBeClosed(Payload&) override { showMadeItems(); }

 private:
  std::int64_t most() const { return _bag.getItemCount(_combining.from) / _combining.cost; }
  void chooseAll();
  void refresh();
  void onClickCombine();
  void onCombined(const Rewards& rewards);
  void showMadeItems();

  BagSystem& _bag = get<BagSystem>();
  Combining _combining;
  CountSliderWidget* _amount = nullptr;
  // True from the request until the animation of combining has ended.
  bool _busy = false;
  // The items that were made, until a popup has shown them.
  Rewards _made;
};

}  // namespace qel
