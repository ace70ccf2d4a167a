#pragma once

#include "qel/base/QelPopupViewMediator.h"
#include "qel/gameplay/ruxfight/api.h"

namespace qel {

/// How many heroes it takes, and where to find the others.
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
