#pragma once

#include "qel/base/QelPopupViewMediator.h"
#include "qel/gameplay/bag/api.h"
#include "qel/gameplay/develop/BagSystem.h"
#include "qel/gameplay/reward/model/Reward.h"

namespace qel {

class CountSliderWidget;

/// Opens boxes of which the player chooses one reward.
class BoxSelectTipMediator : public QelPopupViewMediator {
 public:
  using QelPopupViewMediator::QelPopupViewMediator;
  void enterWithData(const ChooseFromBox& data);

 private:
  void addChoice(int place, const Reward& reward);
  void choose(int place);
  void refresh();
  void onClickOk();

  BagSystem& _bag = get<BagSystem>();
  std::string _boxId;
  // The number of the chosen reward, from 1; 0 for none.
  int _chosen = 0;
  CountSliderWidget* _amount = nullptr;
};

}  // namespace qel
