#pragma once

#include "qel/base/QelPopupViewMediator.h"
#include "qel/gameplay/collection/view/CollectionViews.h"

namespace qel {

/// The three rewards for the stars of a team, and how far the team is.
class CollectionRewardTipsMediator : public QelPopupViewMediator {
 public:
  using QelPopupViewMediator::QelPopupViewMediator;
  void enterWithData(const ShowRewardTips& data);
};

}  // namespace qel
