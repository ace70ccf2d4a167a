#pragma once

#include <set>
#include <string>

#include "qel/base/Actor.h"

namespace qel {

/// Tells in the foyer when a school opens its doors: it is open to the player, and somebody of the company belongs to
/// it. One school a visit.
class SchoolNews : public Actor {
 public:
  explicit SchoolNews(Client& client);

 private:
  std::set<std::string> openSchools() const;
  void tellNext();
  std::set<std::string> _known;  // open since before this evening, or told already
};

}  // namespace qel
