#pragma once

#include <string>

#include "common/Value.h"

namespace qel {

class World;

/// Fills the fields of a condition into a text. "${factor1}" is a field; if that is a list with one entry, the entry
/// counts. "${params_2}" is the second entry of "params". Converters turn ids into names: "${params_2:point}".
std::string conditionText(World& world, std::string wording, const Value& condition);

}  // namespace qel
