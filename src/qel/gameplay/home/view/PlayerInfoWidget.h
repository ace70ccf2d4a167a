#pragma once

#include "qel/base/BaseWidget.h"

namespace qel {

class PlayerHeadWidget;

/// The player's panel: head, name, camp, experience for the next level, combat value of the best heroes. A tap opens
/// the settings.
class PlayerInfoWidget : public BaseWidget {
 public:
  PlayerInfoWidget(Client& client, Node& view);

 private:
  void updateView();
  void openMember();
  PlayerHeadWidget& _head;
};

}  // namespace qel
