#pragma once

#include "qel/base/QelPopupViewMediator.h"
#include "qel/gameplay/chat/view/ChatViews.h"

namespace qel {

/// What a relation brings at each level, and which levels are reached.
class RelationInfoTipMediator : public QelPopupViewMediator {
 public:
  using QelPopupViewMediator::QelPopupViewMediator;
  void enterWithData(const RelationInfo& data);
};

}  // namespace qel
