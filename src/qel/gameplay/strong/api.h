#pragma once

#include <vector>

#include "qel/base/Actor.h"
#include "qel/gameplay/strong/model/BeStrong.h"

namespace qel {

/// Advice on growing stronger, for example after a defeat:  get<StrongSystem>().tryEnter();
inline constexpr View<> kStrongView{"StrongView"};
struct OpenStrongDetail {
  // The tab to open, from 1: combat value, heroes, gold, diamonds.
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
  /// The four groups of ways to grow or earn, one for each button.
  std::vector<BeStrong> getShowDefaultItems() const;
  /// The entries to recommend: first those that help most now, then those that are useful every day.
  std::vector<BeStrongItem> getShowRecommendItems() const;
};

}  // namespace qel
