#pragma once

#include <functional>
#include <string>
#include <vector>

#include "qel/gameplay/arena/view/ArenaStand.h"

namespace qel {

/// Between two seasons the first three take their bows, the best in the middle.
class ArenaPodium : public BaseWidget {
 public:
  struct Data {
    std::function<void(const ArenaReport::Side& member)> tap;
    // On a tag above his name.
    std::function<std::string(const ArenaReport::Side& member)> note = {};
  };
  ArenaPodium(Client& client, Node& view, Data data) : BaseWidget(client, view), _data(std::move(data)) {}
  void show(const std::vector<ArenaReport::Side>& members);

 private:
  Data _data;
  std::vector<ArenaStand*> _stands;
};

}  // namespace qel
