#pragma once

#include <functional>
#include <string>
#include <vector>

#include "qel/gameplay/arena/view/ArenaStand.h"

namespace qel {

/// The player and his rivals, each on a step: the higher the step, the better the place. A tap on a rival only selects
/// him, and lights him up. It never starts a fight, because rivals stand where other screens have buttons. The widget's
/// node has the row "steps" and the light "beam".
class ArenaSteps : public BaseWidget {
 public:
  struct Data {
    std::function<void(const ArenaReport::Side& rival)> choose;
    std::function<void()> tapOwn;
  };
  struct Stander {
    ArenaReport::Side side;
    std::string rank;
    bool own = false;
    std::string note = {};
  };
  ArenaSteps(Client& client, Node& view, Data data) : BaseWidget(client, view), _data(std::move(data)) {}

  /// `all` begins with the lowest place. A selected rival stays selected. Without one, `first` is selected, or else the
  /// next rival above the player.
  void show(std::vector<Stander> all, const std::string& first = {});
  /// The selected rival; null for none.
  const ArenaReport::Side* chosen() const;

 private:
  void choose(const std::string& rid);

  Data _data;
  std::vector<Stander> _standers;
  std::vector<ArenaStand*> _stands;
  // The role id of the selected rival.
  std::string _chosen;
};

}  // namespace qel
