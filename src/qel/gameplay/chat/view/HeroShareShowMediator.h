#pragma once

#include "qel/base/QelPopupViewMediator.h"
#include "qel/gameplay/chat/view/ChatViews.h"

namespace qel {

/// A hero that somebody has shared in the chat, as it was at that moment. The server isn't asked.
class HeroShareShowMediator : public QelPopupViewMediator {
 public:
  using QelPopupViewMediator::QelPopupViewMediator;
  void enterWithData(const SharedHero& data);

 private:
  void showHero(const Value& hero);
  void showSouls(const Value& souls);
  void showPotential(const Value& potential);
};

}  // namespace qel
