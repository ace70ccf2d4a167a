#pragma once

#include <map>
#include <string_view>

#include "qel/base/QelPopupViewMediator.h"
#include "qel/gameplay/playerinfo/api.h"

namespace qel {

class PlayerHeadWidget;

/// Compares two teams in all ways to grow. Where the player's own team is behind, the row tells what helps.
class CombatCompareMediator : public QelPopupViewMediator {
 public:
  using QelPopupViewMediator::QelPopupViewMediator;
  void enterWithData(const CombatCompare& data);
  void resumeWithData(const Payload&) override;

 private:
  void show(const Value& compared);
  void showSide(const char* name, const Value& card);
  void addWay(const Value& way);

  // The request that has brought the comparison.
  protocol::playerinfo::Rival _asked;
  std::map<std::string_view, PlayerHeadWidget*> _heads;
};

}  // namespace qel
