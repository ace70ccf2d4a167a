#pragma once

#include "engine/Node.h"

namespace qel {

class Label;

/// The total damage of the player's unique skills, shown under the clock while they play.
class TotalDmgWidget : public Node {
 public:
  TotalDmgWidget();

  /// A unique skill begins. While another one still runs, the sum goes on.
  void begin();
  void addDamageCount(double raw);
  /// A unique skill is over. After the last one the sum vanishes in a moment.
  void end();
  void clear();

 private:
  Label* _label;
  double _sum = 0;
  int _running = 0;
};

}  // namespace qel
