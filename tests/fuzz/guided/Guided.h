#pragma once

#include <string>
#include <string_view>
#include <vector>

namespace qel {

// `make fuzz` tries out each file here for some minutes. The fuzzer sees which code an input reaches, and goes on from
// those that reach something new. Each file defines these two:

/// Sensible inputs to begin with.
std::vector<std::string> seeds();
/// Reads the input as the game would. Crashes, reports of sanitizers and inputs that take very long are faults. The
/// working folder is for this program alone.
void tryOut(std::string_view input);

/// Ends the program as a fault when something doesn't hold.
void require(bool holds, std::string_view what);

}  // namespace qel
