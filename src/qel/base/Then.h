#pragma once

#include <functional>
#include <utility>

#include "common/Value.h"

namespace qel {

/// What a Service answers to whoever only wants to know that it worked:
///
///   get<DevelopService>().ask(kUpSectCatalog, params, then(done));
inline std::function<void(const Value&)> then(std::function<void()> done) {
  return [done = std::move(done)](const Value&) {
    if (done) done();
  };
}

}  // namespace qel
