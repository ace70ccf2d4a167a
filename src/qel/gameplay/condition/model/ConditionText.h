#pragma once

#include <string>

#include "common/Value.h"

namespace qel {

class World;

/// A wording with what a condition asks for: "${factor1}" is a field, of which a list of one stands for its entry, and
/// "params_2" is the second entry of "params". Converters turn ids into names: "${params_2:point}".
std::string conditionText(World& world, std::string wording, const Value& condition);

}  // namespace qel
