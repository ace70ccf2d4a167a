#pragma once

#include "qel/base/BaseWidget.h"

namespace qel {

/// One of a formation's six positions, drawn as a rug that is lit while a hero stands on it. Only touches of the drawn
/// shape count, not those of its corners.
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
