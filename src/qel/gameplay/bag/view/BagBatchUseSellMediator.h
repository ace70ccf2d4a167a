#pragma once

#include "qel/base/QelPopupViewMediator.h"
#include "qel/gameplay/bag/api.h"
#include "qel/gameplay/develop/BagSystem.h"
#include "qel/gameplay/develop/Events.h"

namespace qel {

class CountSliderWidget;

/// Sells or uses several of one thing with a single request.
class BagBatchUseSellMediator : public QelPopupViewMediator {
 public:
  using QelPopupViewMediator::QelPopupViewMediator;
  void enterWithData(const UseMany& data);

 private:
  void refresh();
  void onClickOk();
  void onUsed(const BagChanged& used);

  BagSystem& _bag = get<BagSystem>();
  UseMany _data;
  // Gold for selling one item.
  std::int64_t _price = 0;
  CountSliderWidget* _amount = nullptr;
};

}  // namespace qel
