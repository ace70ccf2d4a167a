#pragma once

#include <cstdint>
#include <functional>
#include <string_view>

#include "qel/base/BaseWidget.h"
#include "qel/gameplay/campwar/model/CampWarGame.h"

namespace qel {

class CampWarTeamIconWidget;

/// What a ticket lets its army do. Places are seats of the hall.
struct CampWarArmyHandlers {
  // Turn back, or leave the seat.
  std::function<void(int team, bool retreatEnabled)> retreat;
  // No more ironing
  std::function<void(int team)> rightNow;
  std::function<void(int team)> mend;
  // A look at where it is from, or where it goes.
  std::function<void(int place)> toPos;
};

/// A seat ticket for one army that is out: from, to, how long, and what may be done, which hangs on the stub.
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
  /// Whether it may still turn back; what that brings in oil, or what hurrying or mending costs.
  bool isRetreatEnabled(const CampWarArmy& army) const;
  std::int64_t oil(const CampWarArmy& army) const;

  Data _data;
  CampWarTeamIconWidget* _icon;
};

}  // namespace qel
