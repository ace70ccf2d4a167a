#pragma once

#include "engine/Node.h"

namespace qel {

class Label;

/// The harm that the player's unique skills do, summed up under the clock while they play.
class TotalDmgWidget : public Node {
 public:
  TotalDmgWidget();

  /// A skill begins. One that joins another goes on counting.
  void begin();
  void addDamageCount(double raw);
  /// A skill is over; the last one takes the sum away after a moment.
  void end();
  void clear();

 private:
  Label* _label;
  double _sum = 0;
  int _running = 0;
};

}  // namespace qel
