#pragma once

#include "qel/base/QelPopupViewMediator.h"
#include "qel/gameplay/hero/api.h"

namespace qel {

/// Introduces a hero that can be won.
class NewHeroMediator : public QelPopupViewMediator {
 public:
  using QelPopupViewMediator::QelPopupViewMediator;
  void enterWithData(const NewHero& data);
  void onTouchMaskLayer() override;

 private:
  NewHero _data;
  // True between the end of the entrance and the first tap.
  bool _touchable = false;
};

}  // namespace qel
