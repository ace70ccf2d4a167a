#pragma once

#include <string_view>

#include "config/TextTemplate.h"

namespace qel {

class World;

/// What turns the ids of a condition into names: "${factor1:quality}", "${params_2:point}".
TextTemplate::Converters conditionConverters(World& world);

/// A field as texts ask for it: a list of one stands for its entry, and "params_2" is the second entry of "params".
Value conditionField(const Value& condition, std::string_view name);

}  // namespace qel
