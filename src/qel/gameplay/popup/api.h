#pragma once

#include <string>
#include <vector>

#include "qel/base/Service.h"

namespace qel {

/// A poster as the server lists it.
struct Poster {
  std::string id, name, desc, button, hero, link, url;
  int priority = 0;
  std::string path;  // of its picture on this device, once that is there
  template <class F>
  void fields(F& f) {
    f("id", id), f("name", name), f("desc", desc), f("button", button), f("hero", hero), f("link", link);
    f("url", url), f("priority", priority);
  }
};
inline constexpr View<Poster> kPosterView{"posterView"};

/// Shows what is on tonight to players who come back: in the foyer, once a game day, the most important one first.
/// Pictures are fetched meanwhile; a poster whose picture isn't there yet waits for another evening.
class PailiantuSystem : public Service {
 public:
  explicit PailiantuSystem(Client& client);

  const std::vector<Poster>& getPosters() const { return _posters; }

 private:
  void init();
  void take(const Value& posters);
  void showNext();

  std::vector<Poster> _posters;  // still to be shown
};

}  // namespace qel
