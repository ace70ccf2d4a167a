#pragma once

#include <functional>
#include <utility>

namespace qel {

/// Makes a callback that ignores the answer, for callers that only need to know that the request has worked:
///
///   get<DevelopService>().ask(kUpSectCatalog, params, then(done));
inline auto then(std::function<void()> done) {
  return [done = std::move(done)](const auto&) {
    if (done) done();
  };
}

}  // namespace qel
