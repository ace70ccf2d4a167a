#pragma once

#include "qel/base/QelAreaViewMediator.h"
#include "qel/gameplay/chat/view/ChatViews.h"

namespace qel {

/// The relations of a hero that somebody has shared.
class HeroRelationChatMediator : public QelAreaViewMediator {
 public:
  using QelAreaViewMediator::QelAreaViewMediator;
  void enterWithData(const SharedHero& data);
};

}  // namespace qel
