#pragma once

#include <functional>
#include <string>
#include <vector>

#include "qel/gameplay/arena/view/ArenaStand.h"

namespace qel {

/// The first three players of a season, shown until the next one begins. The best stands in the middle.
class ArenaPodium : public BaseWidget {
 public:
  struct Data {
    std::function<void(const ArenaReport::Side& member)> tap;
    // The text on a tag above a player's name; "" for none.
    std::function<std::string(const ArenaReport::Side& member)> note = {};
  };
  ArenaPodium(Client& client, Node& view, Data data) : BaseWidget(client, view), _data(std::move(data)) {}
  void show(const std::vector<ArenaReport::Side>& members);

 private:
  Data _data;
  std::vector<ArenaStand*> _stands;
};

}  // namespace qel
