#pragma once

#include <functional>
#include <map>
#include <string>

#include "qel/gameplay/common/grid/BattleTeamWidget.h"
#include "qel/gameplay/reward/model/Reward.h"

namespace qel {

/// How a sweep went, over the popup that asked for it: who stands, what it brings, and what the player makes of it. It
/// stays until the mode removes it, since the server has a word in that.
///
///   _result = &addWidget<SweepResultWidget>(view(), {.win = true, .heroes = faces, .sure = [this] { confirm(); }});
class SweepResultWidget : public BaseWidget {
 public:
  static constexpr const char* kLayout = "asset/ui/SweepResultWidget.csb";
  struct Data {
    bool win = false;
    // By place
    std::map<int, BattleFace> heroes, enemies;
    Rewards rewards;
    std::function<void()> sure;
    // After a defeat
    std::function<void()> refight;
    // On its button; by default one fights by hand.
    std::string refightText;
    // What a defeat means.
    std::string tip;
    bool showHp = true;
  };
  SweepResultWidget(Client& client, Node& view, const Data& data);
};

}  // namespace qel
