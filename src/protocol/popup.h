#pragma once

#include <vector>

#include "protocol/Ask.h"

namespace qel {
struct Poster;
}

/// The posters that players see when they come back. `name`, `desc` and `button` of a Poster are text keys or texts;
/// `url` is a picture to show, and without a picture the poster shows the hero.
namespace qel::protocol::popup {

struct Posters {
  Written<std::vector<Poster>> posters;
  FIELDS(posters)
};
inline constexpr Ask<Nothing, Posters> kGetPosters{10018};

}  // namespace qel::protocol::popup
