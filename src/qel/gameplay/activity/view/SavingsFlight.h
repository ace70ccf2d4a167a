#pragma once

#include <map>
#include <string>

#include "qel/base/Actor.h"

namespace qel {

class Node;

/// Shows a player who comes back to the home screen that a Savings activity has more than before: pictures fly to the
/// activity's entrance, which then has a bubble for a while. The first look after login only notes the amounts.
class SavingsFlight : public Actor {
 public:
  explicit SavingsFlight(Client& client);
  bool hasBubble(const std::string& activityId) const;
  void hideBubble(const std::string& activityId) { _bubbles.erase(activityId); }

 private:
  void checkSavings();
  void showGrowth(Node& home, const std::string& activityId);

  // Saved amounts by getRunId.
  std::map<std::string, double> _known;
  // By activity, when its bubble goes, in server ms.
  std::map<std::string, std::int64_t> _bubbles;
};

}  // namespace qel
