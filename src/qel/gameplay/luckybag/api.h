#pragma once

#include "qel/base/Service.h"
#include "qel/gameplay/luckybag/model/LuckBagModel.h"

/// Wexlo's bag, for other features.
namespace qel {

inline constexpr Popup<> kLuckyBagView{"LuckyBagView"};
inline constexpr Popup<> kLuckBagTipView{"LuckBagTipView"};
/// The bag on offer has changed or is gone.
inline constexpr Event<> EVT_LUCKBAG_DIFFSTATE{"EVT_LUCKBAG_DIFFSTATE"};

/// The offers of Wexlo's bag: announces them, and exchanges the goods for others.
class LuckBagSystem : public Service {
 public:
  explicit LuckBagSystem(Client& client);

  const LuckBagModel& getShopModel() const { return world().get<LuckBagModel>(); }
  void requestNewTimeLimitRefresh(std::function<void()> callback);
  /// Tells the player about the bag, once for each offer. Call it when he has a moment to spare.
  void announce();
  /// Removes a bag whose time is over, even if the server has not said so yet.
  void clear();
};

}  // namespace qel
