#pragma once

#include <string>

#include "qel/base/BaseWidget.h"

namespace qel {

class SkillCardWidget;

/// A card of the Backdrop Dash. It is disabled until `activeTime` is over and there is enough energy, and it fades
/// while its stroke lasts.
class BreakoutSkillCard : public BaseWidget {
 public:
  struct Data {
    std::string skillId;
    // Seconds until the card can be used for the first time.
    float activeTime = 0;
  };
  BreakoutSkillCard(Client& client, Node& view, Data info);

  void doEnergyChanged(double energy);
  bool isCanUse() const { return !_inUse && !_isDisabled; }
  bool getIsDisabled() const { return _isDisabled; }
  double getCost() const { return _cost; }
  /// Shows the card as used until `comeBack`.
  void willBeUsed();
  /// The stroke is over, and the card can be used again.
  void comeBack();

 private:
  void addStars();
  void refreshDisabled();

  SkillCardWidget& _card;
  double _cost = 0;
  // `_active`: the wait at the beginning is over. `_isEnough`: there is enough energy. `_inUse`: the card's stroke
  // runs.
  bool _active = false, _isEnough = false, _inUse = false, _isDisabled = true;
};

}  // namespace qel
