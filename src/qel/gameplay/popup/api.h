#pragma once

#include <string>
#include <vector>

#include "qel/base/Service.h"

namespace qel {

/// A poster as the server lists it.
struct Poster {
  std::string id, name, desc, button, hero, link, url;
  int priority = 0;
  /// Where the picture shows a button, as shares of the picture's size from the lower left.
  struct Range {
    double min = 0, max = 0;
    FIELDS(min, max)
  };
  bool hasButton = false;
  Range x, y;
  /// The state of the picture's download.
  enum class Status { None, Downloading, Downloaded, Failed } status = Status::None;
  // The picture's file on this device, once it is downloaded.
  std::string path;
  FIELDS(id, name, desc, button, hero, link, url, priority, hasButton, x, y)
};
inline constexpr Popup<Poster> kPosterView{"posterView"};

/// Shows posters to players who come back: on the home screen, each poster once, the most important one first. A poster
/// waits until its picture is downloaded.
class PailiantuSystem : public Service {
 public:
  explicit PailiantuSystem(Client& client);

 private:
  void init();
  void take(const Value& posters);
  void removeOldPictures();
  void showAtHome();
  void showNext();

  // Posters that are still to be shown.
  std::vector<Poster> _posters;
};

}  // namespace qel
