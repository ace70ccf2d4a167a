#pragma once

#include <set>
#include <string>

#include "qel/base/Actor.h"

namespace qel {

/// Tells in the foyer when the company has got a new sect: its first pupil has joined. One sect a visit. Sects
/// that open to everybody at a player level are not news one by one.
class SectNews : public Actor {
 public:
  explicit SectNews(Client& client);

 private:
  // That somebody of the company belongs to.
  std::set<std::string> sects() const;
  void tellNext();
  // Attended since before this evening, or told already.
  std::set<std::string> _known;
};

}  // namespace qel
