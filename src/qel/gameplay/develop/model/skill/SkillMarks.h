#pragma once

#include <string>
#include <string_view>

namespace qel {

class Strings;

/// What the marks do that a skill's text names, a line each: "Dizzy: can't play"; and what a school is. Their chapter
/// of the Guide Book opens long after the first card speaks of them.
std::string explainMarks(const Strings& strings, std::string_view skillText);

}  // namespace qel
