#pragma once

#include <vector>

#include "qel/base/Actor.h"
#include "qel/gameplay/strong/model/BeStrong.h"

namespace qel {

/// Advice on growing stronger, for whoever lost:  get<StrongSystem>().tryEnter();
inline constexpr View<> kStrongView{"StrongView"};
struct OpenStrongDetail {
  // Strength, heroes, gold, diamonds.
  int selectTab = 1;
  FIELDS(selectTab)
};
inline constexpr View<OpenStrongDetail> kStrongDetailView{"StrongDetailView"};
/// Articles by other players.
inline constexpr View<> kGodGuideWebView{"GodGuideWebView"};

/// Finds the advice that helps most now.
class StrongSystem : public Actor {
 public:
  using Actor::Actor;
  void tryEnter();
  /// The groups of the four buttons.
  std::vector<BeStrong> getShowDefaultItems() const;
  /// What helps most now, then what is worth a look each day.
  std::vector<BeStrongItem> getShowRecommendItems() const;
};

}  // namespace qel
