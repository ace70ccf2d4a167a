#pragma once

#include <optional>
#include <set>
#include <string>

#include "qel/base/Actor.h"

namespace qel {

/// Tells in the foyer when the company has got new sects: their first pupils have joined. Sects that open to everybody
/// at a player level are no news.
class SectNews : public Actor {
 public:
  explicit SectNews(Client& client);

 private:
  // That somebody of the company belongs to.
  std::set<std::string> sects() const;
  void tell();
  // Attended since before this evening, or told already; none until the first look.
  std::optional<std::set<std::string>> _known;
};

}  // namespace qel
