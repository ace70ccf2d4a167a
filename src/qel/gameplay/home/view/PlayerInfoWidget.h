#pragma once

#include "qel/base/BaseWidget.h"

namespace qel {

class PlayerHeadWidget;

/// Who plays: head, name, camp, how far the next level is, how strong the best heroes are. A tap opens the settings.
class PlayerInfoWidget : public BaseWidget {
 public:
  PlayerInfoWidget(Client& client, Node& view);

 private:
  void updateView();
  void openMember();
  PlayerHeadWidget& _head;
};

}  // namespace qel
