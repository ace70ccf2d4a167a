#pragma once

#include "qel/base/QelAreaViewMediator.h"
#include "qel/base/QelPopupViewMediator.h"
#include "qel/gameplay/chat/view/ChatViews.h"

namespace qel {

/// A hero that somebody shows in the chat, as it was at that moment: nothing is asked of the server.
class HeroShareShowMediator : public QelPopupViewMediator {
 public:
  using QelPopupViewMediator::QelPopupViewMediator;
  void enterWithData(const SharedHero& data);

 private:
  void showHero(const Value& hero);
  void showSouls(const Value& souls);
  void showPotential(const Value& potential);
};

/// What a bond brings with each level, and how far it has come.
class RelationInfoTipMediator : public QelPopupViewMediator {
 public:
  using QelPopupViewMediator::QelPopupViewMediator;
  void enterWithData(const RelationInfo& data);
};

/// What such a hero and its costume mean to each other.
class HeroRelationChatMediator : public QelAreaViewMediator {
 public:
  using QelAreaViewMediator::QelAreaViewMediator;
  void enterWithData(const SharedHero& data);
};

}  // namespace qel
