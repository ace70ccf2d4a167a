#pragma once

#include "qel/base/QelPopupViewMediator.h"
#include "qel/gameplay/chat/view/ChatViews.h"

namespace qel {

/// What a bond brings with each level, and how far it has come.
class RelationInfoTipMediator : public QelPopupViewMediator {
 public:
  using QelPopupViewMediator::QelPopupViewMediator;
  void enterWithData(const RelationInfo& data);
};

}  // namespace qel
