#pragma once

#include "qel/base/Service.h"
#include "qel/base/View.h"

namespace qel {

/// The popup with what the player missed yesterday and can take today.
inline constexpr Popup<> kQelSupplyView{"qelSupplyView"};

/// The offer is over: the player has taken everything, or another day has begun.
inline constexpr Event<> EVT_SUPPLY_FINISH{"EVT_SUPPLY_FINISH"};

/// Offers what the player missed yesterday: once a day with a popup on the home screen, and with an entrance there as
/// long as the offer lasts.
class QelSupplySystem : public Service {
 public:
  explicit QelSupplySystem(Client& client);

  bool getIsOpen() const;
  void tryEnter();
  bool hasRedPoint() const;
  /// Whether the player has seen today's offer, or no free share is left in it.
  bool getCurLoginShown() const;
  /// Called when the popup opens.
  void setCurLoginShown();
  void requestGetSupplyReward(const std::string& positionId, const std::string& stageId, bool paid);

 private:
  bool wasShownToday() const;
};

}  // namespace qel
