#pragma once

#include "qel/base/QelPopupViewMediator.h"
#include "qel/gameplay/playerinfo/api.h"

namespace qel {

/// Two teams on the scales, way by way. Where the player's own is lighter stands what helps.
class CombatCompareMediator : public QelPopupViewMediator {
 public:
  using QelPopupViewMediator::QelPopupViewMediator;
  void enterWithData(const CombatCompare& data);

 private:
  void showSide(const char* name, const Value& card);
  void addWay(const Value& way);
};

}  // namespace qel
