#pragma once

#include <vector>

#include "protocol/Ask.h"

namespace qel {
struct Poster;
}

/// The posters that players see when they come back: {id, name, desc, button, hero, priority, link, url}. `name`,
/// `desc` and `button` are text keys or texts; `url` is a picture to show, without one `hero` stands there.
namespace qel::protocol::popup {

struct Posters {
  Written<std::vector<Poster>> posters;
  FIELDS(posters)
};
inline constexpr Ask<Nothing, Posters> kGetPosters{10018};

}  // namespace qel::protocol::popup
