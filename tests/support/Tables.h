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

/// The paint that heroes of a level usually wear: not every number is a row of "HeroQualityGrade".
inline int usualQuality(std::int64_t level) { return level < 20 ? 20 : level < 30 ? 22 : level < 50 ? 33 : 40; }

}  // namespace qel
