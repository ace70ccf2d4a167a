#pragma once

#include <functional>
#include <string>

#include "qel/base/BaseWidget.h"

namespace qel {

class Clip;

/// The way out of a floor: closed until the player has enough keys. Shows their number when two or more are needed.
class GridDoorView : public BaseWidget {
 public:
  struct Data {
    std::string picture;
    int curKeys = 0, needKeys = 1;
  };
  GridDoorView(Client& client, Node& view, const Data& data);

  /// Opens the door when there are enough keys.
  void refreshView(int curKeys, int needKeys);
  /// Lets the door disappear, then calls `func`. A second call while the door disappears does nothing, and its `func`
  /// never runs.
  void runDoorDisappearAni(std::function<void()> func);

 private:
  Node& _picture;
  Clip& _clip;
  Node* _count = nullptr;
  bool _disappearing = false;
};

}  // namespace qel
