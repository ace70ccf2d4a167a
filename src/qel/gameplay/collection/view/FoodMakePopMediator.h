#pragma once

#include "qel/base/QelPopupViewMediator.h"
#include "qel/gameplay/collection/view/CollectionViews.h"

namespace qel {

/// Makes one food for a hero. Shows its effect and its costs.
class FoodMakePopMediator : public QelPopupViewMediator {
 public:
  using QelPopupViewMediator::QelPopupViewMediator;
  void enterWithData(const FoodMake& data);
  void didFinishEnterTransition() override { notifyWaiting("enter_food_make_view"); }
  void onTouchMaskLayer() override {}
  void onBack() override { close(); }

 private:
  GrowthStep step() const;
  void refresh();
  void onClickMaterial(const Amount& cost);
  void onClickMake();
  FoodMake _data;
};

}  // namespace qel
