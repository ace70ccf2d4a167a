#pragma once

#include <cstdlib>

namespace qel {

/// A number from the environment, with which somebody lets a test run longer or otherwise.
inline int setting(const char* name, int fallback) {
  const char* value = std::getenv(name);
  return value && *value ? std::atoi(value) : fallback;
}

}  // namespace qel
