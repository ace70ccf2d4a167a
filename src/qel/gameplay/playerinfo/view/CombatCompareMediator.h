#pragma once

#include "qel/base/QelPopupViewMediator.h"
#include "qel/gameplay/playerinfo/api.h"

namespace qel {

/// Compares two teams in all ways to grow. Where the player's own team is behind, the row tells what helps.
class CombatCompareMediator : public QelPopupViewMediator {
 public:
  using QelPopupViewMediator::QelPopupViewMediator;
  void enterWithData(const CombatCompare& data);

 private:
  void showSide(const char* name, const Value& card);
  void addWay(const Value& way);
};

}  // namespace qel
