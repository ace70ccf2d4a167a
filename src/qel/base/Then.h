#pragma once

#include <functional>
#include <utility>

namespace qel {

/// For whoever only wants to know that it worked, whatever the answer says:
///
///   get<DevelopService>().ask(kUpSectCatalog, params, then(done));
inline auto then(std::function<void()> done) {
  return [done = std::move(done)](const auto&) {
    if (done) done();
  };
}

}  // namespace qel
