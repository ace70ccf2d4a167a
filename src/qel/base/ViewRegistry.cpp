/*
 * Keeps the views in a map by name and searches the config tables for links that can't open
 * anything. Each ViewInfo has its own allocation, so references and pointers to it stay valid
 * while more views are added.
 */
#include "qel/base/ViewRegistry.h"

#include <stdexcept>

#include "config/ConfigReader.h"

namespace qel {

ViewInfo& ViewRegistry::add(std::string_view name, std::string_view layout) {
  // operator[] makes an empty entry for a new name, so an entry that is already filled means the
  // name is taken.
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

std::map<std::string, std::string> ViewRegistry::deadLinks(ConfigReader& config) const {
  std::map<std::string, std::string> dead;
  const std::function<void(const Value&, const std::string&)> search = [&](const Value& value,
                                                                           const std::string& place) {
    if (value.isText() && value.view().starts_with("view://")) {
      const auto route = Route::fromLink(value.view());
      // A link that can't be read counts as dead, like one to an unknown view. When the same link
      // turns up again, emplace keeps the first place.
      const ViewInfo* info = route ? find(route->view) : nullptr;
      // A link that doesn't say how to open its view opens nothing, unless the feature knows how.
      if (!info || (route->viewType.empty() && !info->tryEnter)) dead.emplace(value.text(), place);
    }
    // Keys add to the place, list items don't: a link in a list is reported under the list's own
    // key.
    for (const auto& [key, member] : value.members()) search(member, place + "." + std::string(key));
    for (const Value& item : value.items()) search(item, place);
  };
  for (const std::string& table : config.tables()) search(config.getDataTable(table), table);
  return dead;
}

std::vector<const ViewInfo*> ViewRegistry::all() const {
  std::vector<const ViewInfo*> all;
  for (const auto& [name, info] : _views) all.push_back(info.get());
  return all;
}

}  // namespace qel
