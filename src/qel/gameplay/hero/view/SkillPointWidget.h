#pragma once

#include "qel/base/BaseWidget.h"

namespace qel {

/// How many skill points the player has and when the next one comes. A tap buys more.
class SkillPointWidget : public BaseWidget {
 public:
  SkillPointWidget(Client& client, Node& view);
  void buy();

 private:
  void refresh();
};

}  // namespace qel
