#pragma once

#include <functional>
#include <string>

#include "qel/base/BaseWidget.h"

namespace qel {

class Clip;

/// The way out: closed until there are enough keys. It counts them when it wants two or more.
class GridDoorView : public BaseWidget {
 public:
  struct Data {
    std::string picture;
    int curKeys = 0, needKeys = 1;
  };
  GridDoorView(Client& client, Node& view, const Data& data);

  /// With the last key it swings open.
  void refreshView(int curKeys, int needKeys);
  /// It is gone behind whoever went through. Asked again meanwhile, it does nothing, and forgets `func`.
  void runDoorDisappearAni(std::function<void()> func);

 private:
  Node& _picture;
  Clip& _clip;
  Node* _count = nullptr;
  bool _disappearing = false;
};

}  // namespace qel
