#pragma once

#include <string>
#include <string_view>

#include "qel/base/View.h"

namespace qel {

/// All sects, opened at one of them; without an id at the first with something that can be raised now.
struct OpenSect {
  std::string sectId;
  FIELDS(sectId)
};
inline constexpr View<OpenSect> kSectListView{"SectListView"};

/// The icon of a sect, by its name in the rows of heroes: "sect3" for "SECT3"; "" for none.
inline std::string sectIcon(std::string_view sectType) {
  constexpr std::string_view kSect = "SECT";
  return sectType.size() > kSect.size() ? "sect" + std::string(sectType.substr(kSect.size())) : "";
}

}  // namespace qel
