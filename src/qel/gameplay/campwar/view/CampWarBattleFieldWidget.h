#pragma once

#include "qel/base/BaseWidget.h"

namespace qel {

/// One of the six rugs: lit where somebody stands, and hit where it is drawn, not in its corners.
class CampWarBattleFieldWidget : public BaseWidget {
 public:
  struct Data {
    int index = 1;
  };
  CampWarBattleFieldWidget(Client& client, Node& view, Data data);

  int getIndex() const { return _index; }
  bool checkCollision(Vec2 worldPt) const;
  void setHighlight(bool isHighlight);

 private:
  int _index;
};

}  // namespace qel
