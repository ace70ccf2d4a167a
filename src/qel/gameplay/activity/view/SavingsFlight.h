#pragma once

#include <map>
#include <string>

#include "qel/base/Actor.h"

namespace qel {

class Node;

/// Whoever comes back to the foyer sees what they have saved meanwhile: it flies from where one plays to the entrance
/// of its activity, which shows it in a bubble for a while. Logging in is no news.
class SavingsFlight : public Actor {
 public:
  explicit SavingsFlight(Client& client);
  bool hasBubble(const std::string& activityId) const;
  void hideBubble(const std::string& activityId) { _bubbles.erase(activityId); }

 private:
  void look();
  void fly(Node& home, const std::string& activityId);

  // By run
  std::map<std::string, double> _known;
  // Until when, in server ms.
  std::map<std::string, std::int64_t> _bubbles;
};

}  // namespace qel
