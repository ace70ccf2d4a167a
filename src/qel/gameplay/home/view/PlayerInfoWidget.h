#pragma once

#include "qel/base/BaseWidget.h"

namespace qel {

class PlayerHeadWidget;

/// Who plays: head, name, level, and how far the next level is. A tap on it opens the settings.
class PlayerInfoWidget : public BaseWidget {
 public:
  PlayerInfoWidget(Client& client, Node& view);

 private:
  void updateView();
  PlayerHeadWidget& _head;
};

}  // namespace qel
