#include "qel/base/ViewRegistry.h"

#include <stdexcept>

namespace qel {

ViewInfo& ViewRegistry::add(std::string_view name, std::string_view layout) {
  auto& info = _views[std::string(name)];
  if (info) throw std::logic_error("Two views are called " + std::string(name));
  info = std::make_unique<ViewInfo>();
  info->name = name;
  info->layout = layout;
  return *info;
}

const ViewInfo* ViewRegistry::find(std::string_view name) const {
  const auto found = _views.find(name);
  return found == _views.end() ? nullptr : found->second.get();
}

const ViewInfo& ViewRegistry::require(std::string_view name) const {
  if (const ViewInfo* info = find(name)) return *info;
  throw std::logic_error("No view is called " + std::string(name));
}

std::vector<const ViewInfo*> ViewRegistry::all() const {
  std::vector<const ViewInfo*> all;
  for (const auto& [name, info] : _views) all.push_back(info.get());
  return all;
}

}  // namespace qel
