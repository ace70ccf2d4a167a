#pragma once

#include "qel/base/QelPopupViewMediator.h"
#include "qel/gameplay/ruxfight/api.h"

namespace qel {

/// Tells how many heroes it takes to sign up, and where to find more.
class RuxFightNoHeroMediator : public QelPopupViewMediator {
 public:
  using QelPopupViewMediator::QelPopupViewMediator;
  void enterWithData();
  void resumeWithData(const Payload&) override { refresh(); }

 private:
  void refresh();
  void findHeroes();
};

}  // namespace qel
