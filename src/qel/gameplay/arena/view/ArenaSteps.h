#pragma once

#include <functional>
#include <string>
#include <vector>

#include "qel/gameplay/arena/view/ArenaStand.h"

namespace qel {

/// The player among his rivals, each on a step: whoever stands higher has the better place. A tap moves the light to a
/// rival. It never fights him: rivals stand where other screens have their buttons. Its panel holds the row "steps" and
/// the light "beam".
class ArenaSteps : public BaseWidget {
 public:
  struct Data {
    std::function<void(const ArenaReport::Side& rival)> choose;
    std::function<void()> tapOwn;
  };
  struct Company {
    ArenaReport::Side side;
    std::string rank;
    bool own = false;
    std::string note = {};
  };
  ArenaSteps(Client& client, Node& view, Data data) : BaseWidget(client, view), _data(std::move(data)) {}

  /// The lowest first. The rival in the light stays there; without one it is `first`, or else the next above the
  /// player.
  void show(std::vector<Company> all, const std::string& first = {});
  /// Null when there is nobody.
  const ArenaReport::Side* chosen() const;

 private:
  void choose(const std::string& rid);

  Data _data;
  std::vector<Company> _all;
  std::vector<ArenaStand*> _stands;
  // A role id
  std::string _chosen;
};

}  // namespace qel
