#pragma once

#include "qel/base/QelAreaViewMediator.h"
#include "qel/gameplay/chat/view/ChatViews.h"

namespace qel {

/// What such a hero and its costume mean to each other.
class HeroRelationChatMediator : public QelAreaViewMediator {
 public:
  using QelAreaViewMediator::QelAreaViewMediator;
  void enterWithData(const SharedHero& data);
};

}  // namespace qel
