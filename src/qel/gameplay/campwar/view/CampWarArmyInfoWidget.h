#pragma once

#include <utility>
#include <vector>

#include "qel/base/BaseWidget.h"
#include "qel/gameplay/campwar/view/CampWarArmyInfoItemWidget.h"

namespace qel {

/// The card of one of the player's armies, or those of all his armies on a seat. Two are visible at a time.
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
  /// Updates the cards, and removes those of armies that have come home.
  void refresh();
  bool isShown(int index) const;

 private:
  void show(std::vector<int> teams);

  Data _data;
  std::vector<int> _teams;
  std::vector<CampWarArmyInfoItemWidget*> _items;
};

}  // namespace qel
