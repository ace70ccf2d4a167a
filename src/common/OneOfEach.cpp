/*
 * Stores each finished object twice: in an owning list in order of completion, and in a map from
 * type to raw pointer for lookup. A third list names the constructors still running, which exposes
 * circular needs.
 */
#include "common/OneOfEach.h"

#include <cxxabi.h>

#include <algorithm>
#include <cstdlib>
#include <stdexcept>

namespace qel {

std::string kindName(std::type_index kind) {
  // The demangler allocates with malloc, hence std::free. Null means that it failed.
  const std::unique_ptr<char, decltype(&std::free)> name(abi::__cxa_demangle(kind.name(), nullptr, nullptr, nullptr),
                                                         std::free);
  return name ? name.get() : kind.name();
}

void OneOfEach::end() {
  while (!_objects.empty()) _objects.pop_back();
  _byType.clear();
}

void* OneOfEach::find(std::type_index kind) const {
  const auto found = _byType.find(kind);
  return found == _byType.end() ? nullptr : found->second;
}

void OneOfEach::keep(std::type_index kind, std::shared_ptr<void> object) {
  _byType.emplace(kind, object.get());
  _objects.push_back(std::move(object));
}

OneOfEach::Making::Making(OneOfEach& owner, std::type_index kind) : all(owner) {
  auto asked = std::ranges::find(all._making, kind);
  if (asked != all._making.end()) {
    std::string chain;
    // With A and B under construction, a request for A gives "A needs B needs A".
    for (; asked != all._making.end(); ++asked) chain += kindName(*asked) + " needs ";
    throw std::logic_error("Made from each other: " + chain + kindName(kind));
  }
  all._making.push_back(kind);
}

}  // namespace qel
