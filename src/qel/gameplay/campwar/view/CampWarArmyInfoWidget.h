#pragma once

#include <functional>
#include <vector>

#include "qel/base/BaseWidget.h"
#include "qel/gameplay/campwar/model/CampWarGame.h"

namespace qel {

/// An army in three heads, its captain before the others, and its health.
class CampWarTeamIconWidget : public BaseWidget {
 public:
  using BaseWidget::BaseWidget;
  void updateView(const CampWarArmy& army);
};

/// What a ticket lets its army do. Places are seats of the hall.
struct CampWarArmyHandlers {
  std::function<void(int team, bool retreatEnabled)> retreat;  // turn back, or leave the seat
  std::function<void(int team)> rightNow;                      // no more ironing
  std::function<void(int team)> mend;
  std::function<void(int place)> toPos;                        // a look at where it is from, or where it goes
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
  /// Whether it may still turn back; what that, or hurrying, brings or costs in oil.
  bool isRetreatEnabled(const CampWarArmy& army) const;
  std::int64_t oil(const CampWarArmy& army) const;

  Data _data;
  CampWarTeamIconWidget* _icon;
};

/// Tickets of one army, or of all that sit on a seat. Two show at once.
class CampWarArmyInfoWidget : public BaseWidget {
 public:
  struct Data {
    const CampWarGame* game = nullptr;
    CampWarArmyHandlers handlers;
  };
  CampWarArmyInfoWidget(Client& client, Node& view, Data data) : BaseWidget(client, view), _data(std::move(data)) {}

  void refreshArmyByTeamIndex(int index) { show({index}); }
  void refreshByLocation(int place);
  void clear() { show({}); }
  /// Whatever the armies on the tickets do by now; one that has come home needs none.
  void refresh();
  bool shows(int index) const;

 private:
  void show(std::vector<int> teams);

  Data _data;
  std::vector<int> _teams;
  std::vector<CampWarArmyInfoItemWidget*> _items;
};

}  // namespace qel
