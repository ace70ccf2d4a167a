#pragma once

#include "qel/base/BaseWidget.h"
#include "qel/gameplay/develop/model/hero/HeroNumbers.h"

namespace qel {

/// The four attributes that matter most, and what the next step would add to them. When an attribute changes, its
/// number counts up to the new value.
class HeroAttrWidget : public BaseWidget {
 public:
  HeroAttrWidget(Client& client, Node& view);

  /// `next`: the numbers after the next step; null shows no gains.
  void show(const HeroNumbers& now, const HeroNumbers* next = nullptr);
  /// Call this before another hero is shown, so that the numbers don't count up from those of the last hero.
  void forget() { _hasShown = false; }

 private:
  void showTile(const char* name, std::int64_t before, std::int64_t now, std::int64_t gain);
  HeroNumbers _shown;
  bool _hasShown = false;
};

}  // namespace qel
