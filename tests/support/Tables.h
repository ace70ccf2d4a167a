#pragma once

#include "config/ConfigReader.h"
#include "config/Strings.h"

namespace qel {

/// The shipped tables and texts, read once a test program. Whoever changes a field for a test changes it back.
inline ConfigReader& testConfig() {
  static ConfigReader config;
  return config;
}
inline const Strings& testStrings() {
  static const Strings strings;
  return strings;
}

}  // namespace qel
