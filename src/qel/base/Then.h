#pragma once

#include <functional>
#include <utility>

namespace qel {

/// What a Service answers to whoever only wants to know that it worked:
///
///   get<DevelopService>().ask(kUpSectCatalog, params, then(done));
inline auto then(std::function<void()> done) {
  return [done = std::move(done)](const auto&) {
    if (done) done();
  };
}

}  // namespace qel
