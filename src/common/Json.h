#pragma once

#include <string>
#include <string_view>

#include "common/Value.h"

namespace qel {

struct JsonLimits {
  std::size_t depth = 64;
  std::size_t bytes = 64u << 20;
  // A map may name a member twice; the first one counts.
  bool doubleNames = true;
};
/// For messages from clients and servers.
inline constexpr JsonLimits kMessageLimits{.bytes = 1u << 20, .doubleNames = false};

/// What came of reading JSON: a value, or an error that names line and column.
struct JsonResult {
  Value value;
  std::string error;
  explicit operator bool() const { return error.empty(); }
};

JsonResult parseJson(std::string_view text, const JsonLimits& limits = {});

/// Reads into memory that is never freed and that copies share without counting: for data that lives as long as the
/// program, such as config tables.
JsonResult parseFrozenJson(std::string_view text, const JsonLimits& limits = {});

/// Writes an empty map as {} and an empty list as []. With `indent` each member gets its own line, for files that
/// people read.
std::string writeJson(const Value& value, int indent = -1);

}  // namespace qel
