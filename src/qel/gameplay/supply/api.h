#pragma once

#include "qel/base/Service.h"
#include "qel/base/View.h"

namespace qel {

/// What the player missed yesterday, to be taken today.
inline constexpr Popup<> kQelSupplyView{"qelSupplyView"};

/// Nothing is kept any more: all was taken, or another day has begun.
inline constexpr Event<> EVT_SUPPLY_FINISH{"EVT_SUPPLY_FINISH"};

/// Offers it: by itself at home, once a day, and from then on behind an entrance that is there as long as the offer.
class QelSupplySystem : public Service {
 public:
  explicit QelSupplySystem(Client& client);

  bool getIsOpen() const;
  void tryEnter();
  bool hasRedPoint() const;
  /// The player has seen today's offer, or there is none.
  bool getCurLoginShown() const;
  /// The popup is on the screen.
  void setCurLoginShown();
  void requestGetSupplyReward(const std::string& positionId, const std::string& stageId, bool paid);

 private:
  bool wasShownToday() const;
};

}  // namespace qel
