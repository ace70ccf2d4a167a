#pragma once

#include <string>

namespace qel {

/// Written on a node that doesn't sound like others of its kind when it is tapped:
///   Note<TapSound>::on(button).value = {"Se_Click_Level"};
struct TapSound {
  std::string id;
};

}  // namespace qel
