#pragma once

#include <map>
#include <string>

#include "qel/base/Actor.h"

namespace qel {

class Node;

/// Shows on the home screen that a Savings activity has more than at the last visit: pictures fly to the activity's
/// entrance, which then has a bubble for a while. At the first visit after the login only the amounts are noted.
class SavingsFlight : public Actor {
 public:
  explicit SavingsFlight(Client& client);
  bool hasBubble(const std::string& activityId) const;
  void hideBubble(const std::string& activityId) { _bubbles.erase(activityId); }

 private:
  void checkSavings();
  void showGrowth(Node& home, const std::string& activityId);

  // The saved amounts at the last visit, by BaseActivity::getRunId().
  std::map<std::string, double> _known;
  // When the bubble of an activity disappears, in server ms, by the activity's id.
  std::map<std::string, std::int64_t> _bubbles;
};

}  // namespace qel
