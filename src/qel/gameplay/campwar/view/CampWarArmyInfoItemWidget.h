#pragma once

#include <cstdint>
#include <functional>
#include <string_view>

#include "qel/base/BaseWidget.h"
#include "qel/gameplay/campwar/model/CampWarGame.h"

namespace qel {

class CampWarTeamIconWidget;

/// What happens when the player taps the buttons on an army's card.
struct CampWarArmyHandlers {
  // The army is to turn back, or to leave its seat. `retreatEnabled` is false when it can't.
  std::function<void(int team, bool retreatEnabled)> retreat;
  // The army's recovery is to end at once.
  std::function<void(int team)> rightNow;
  std::function<void(int team)> heal;
  // The player wants to see the seat that the army comes from, or the one that it goes to.
  std::function<void(int place)> toPos;
};

/// The card of an army that isn't at home: where it comes from, where it goes, how long it takes, and buttons for what
/// it can do.
class CampWarArmyInfoItemWidget : public BaseWidget {
 public:
  static constexpr const char* kLayout = "asset/ui/CampWarArmyInfoItemWidget.csb";
  struct Data {
    int team = 1;
    const CampWarGame* game = nullptr;
    CampWarArmyHandlers handlers;
  };
  CampWarArmyInfoItemWidget(Client& client, Node& view, Data data);
  void refresh();

 private:
  void showPlace(std::string_view panel, int place);
  /// Whether the army may still turn back.
  bool isRetreatEnabled(const CampWarArmy& army) const;
  /// The oil that the army gets when it turns back, or that ending its recovery or healing it costs.
  std::int64_t oil(const CampWarArmy& army) const;

  Data _data;
  CampWarTeamIconWidget* _icon;
};

}  // namespace qel
