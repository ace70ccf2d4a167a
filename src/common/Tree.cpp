/*
 * Walks data trees one path step at a time and changes them in place. at() only reads, while set()
 * and remove() descend with a pointer to the current Value. merge() and erase() recurse where both
 * sides are maps.
 */
#include "common/Tree.h"

#include "common/Number.h"

namespace qel::tree {

std::string_view takeStep(std::string_view& path) {
  const std::size_t dot = path.find('.');
  const std::string_view step = path.substr(0, dot);
  path = dot == std::string_view::npos ? std::string_view() : path.substr(dot + 1);
  return step;
}

const Value& at(const Value& root, std::string_view path) {
  const Value* value = &root;
  while (!path.empty()) {
    const std::string_view step = takeStep(path);
    if (value->isList()) {
      // A step that is no number becomes -1 and, like any place outside the list, is turned into
      // size(), one past the last element.
      const double place = parseNumber(step).value_or(-1);
      const bool there = place >= 0 && place < static_cast<double>(value->size());
      value = &value->at(there ? static_cast<std::size_t>(place) : value->size());
    } else {
      value = &(*value)[step];
    }
  }
  return *value;
}

void set(Value& root, std::string_view path, Value value) {
  Value* place = &root;
  while (!path.empty()) {
    // A list or plain value on the way is lost: setting "a.b" where a is 5 leaves a as a map with
    // only b.
    if (!place->isMap()) *place = Value::map();
    place = &place->edit(takeStep(path));
  }
  *place = std::move(value);
}

bool remove(Value& root, std::string_view path) {
  const std::size_t dot = path.rfind('.');
  if (dot == std::string_view::npos) return root.isMap() && root.erase(path);
  // Checked through the read-only at(), so that edit() below only walks steps that exist.
  if (!at(root, path.substr(0, dot)).contains(path.substr(dot + 1))) return false;
  Value* place = &root;
  for (std::string_view way = path.substr(0, dot); !way.empty();) place = &place->edit(takeStep(way));
  return place->erase(path.substr(dot + 1));
}

void merge(Value& known, const Value& change) {
  if (known.isMap() && change.isMap())
    for (const auto& [key, value] : change.members())
      if (known.contains(key))
        merge(known.edit(key), value);
      else
        known.set(key, value);
  else if (change.present() || (change.isBool() && (known.isBool() || known.isNull())))
    known = change;
}

void erase(Value& known, const Value& deletion) {
  if (!known.isMap()) return;
  for (const auto& [key, value] : deletion.members()) {
    if (!known.contains(key)) continue;
    // An empty map in `deletion` removes nothing, as it names no members.
    if (value.isMap())
      erase(known.edit(key), value);
    else
      known.erase(key);
  }
}

void keepLast(Value& container, std::size_t most) {
  if (container.size() <= most) return;
  // With 5 entries and a limit of 3, skip is 2 and the first two go: position counts as age.
  std::size_t skip = container.size() - most;
  Value kept = container.isMap() ? Value::map() : Value::list();
  if (container.isMap()) {
    for (const auto& [key, value] : container.members())
      if (skip > 0)
        --skip;
      else
        kept.set(key, value);
  } else {
    for (std::size_t i = skip; i < container.size(); ++i) kept.push(container.at(i));
  }
  container = std::move(kept);
}

}  // namespace qel::tree
