#pragma once

#include <string>
#include <vector>

#include "qel/base/Service.h"

namespace qel {

/// A poster as the server lists it.
struct Poster {
  std::string id, name, desc, button, hero, link, url;
  int priority = 0;
  /// Where a button is painted on its picture, in shares of its size from the lower left.
  struct Range {
    double min = 0, max = 0;
    FIELDS(min, max)
  };
  bool hasButton = false;
  Range x, y;
  /// Of its picture.
  enum class Status { None, Downloading, Downloaded, Failed } status = Status::None;
  // On this device, once it is there.
  std::string path;
  FIELDS(id, name, desc, button, hero, link, url, priority, hasButton, x, y)
};
inline constexpr Popup<Poster> kPosterView{"posterView"};

/// Shows what is on tonight to players who come back: in the foyer, each poster once, the most important one first.
/// Pictures are fetched meanwhile; a poster whose picture isn't there yet waits for another evening.
class PailiantuSystem : public Service {
 public:
  explicit PailiantuSystem(Client& client);

 private:
  void init();
  void take(const Value& posters);
  void showAtHome();
  void showNext();

  // Still to be shown.
  std::vector<Poster> _posters;
};

}  // namespace qel
