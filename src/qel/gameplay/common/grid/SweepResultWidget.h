#pragma once

#include <functional>
#include <map>
#include <string>

#include "qel/gameplay/common/grid/BattleTeamWidget.h"
#include "qel/gameplay/reward/model/Reward.h"

namespace qel {

/// Shows the result of a sweep over the popup before the fight: the health of both sides, the rewards, and buttons for
/// what to do next. It stays until the mode removes it, because the server has to confirm the player's choice first.
///
///   _result = &addWidget<SweepResultWidget>(view(), {.win = true, .heroes = faces, .sure = [this] { confirm(); }});
class SweepResultWidget : public BaseWidget {
 public:
  static constexpr const char* kLayout = "asset/ui/SweepResultWidget.csb";
  struct Data {
    bool win = false;
    // By place, from 1.
    std::map<int, BattleFace> heroes, enemies;
    Rewards rewards;
    // Called when the player accepts the result.
    std::function<void()> sure;
    // Called when the player wants to fight again after a defeat. Without it there is no button for that.
    std::function<void()> refight;
    // The text of that button. "" keeps the one in the layout, which offers a fight by hand.
    std::string refightText;
    // A text for a defeat: what it means for the player.
    std::string tip;
    bool showHp = true;
  };
  SweepResultWidget(Client& client, Node& view, const Data& data);
};

}  // namespace qel
