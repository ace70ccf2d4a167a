#pragma once

#include "qel/base/Service.h"
#include "qel/gameplay/luckybag/model/LuckBagModel.h"

/// Wexlo's bag, for other features.
namespace qel {

inline constexpr Popup<> kLuckyBagView{"LuckyBagView"};
inline constexpr Popup<> kLuckBagTipView{"LuckBagTipView"};
inline constexpr Event<> EVT_LUCKBAG_DIFFSTATE{"EVT_LUCKBAG_DIFFSTATE"};

/// Wexlo's visits: says that he is in town, and asks him for other goods.
class LuckBagSystem : public Service {
 public:
  explicit LuckBagSystem(Client& client);

  const LuckBagModel& getShopModel() const { return world().get<LuckBagModel>(); }
  void requestNewTimeLimitRefresh(std::function<void()> callback);
  /// Says once a visit that he is in town, where the player has a moment to spare.
  void announce();
  /// Its time is over, though the server has not told yet.
  void clear();
};

}  // namespace qel
