#pragma once

#include <string>
#include <string_view>

#include "qel/base/View.h"

namespace qel {

/// All schools, opened at one of them; without an id at the first that has something to learn.
struct OpenSect {
  std::string sectId;
  FIELDS(sectId)
};
inline constexpr View<OpenSect> kSectListView{"SectListView"};

/// The icon of a school, by what tables call it at its heroes: "sect3" for "SECT3"; "" for none.
inline std::string schoolSign(std::string_view sectType) {
  constexpr std::string_view kSect = "SECT";
  return sectType.size() > kSect.size() ? "sect" + std::string(sectType.substr(kSect.size())) : "";
}

}  // namespace qel
