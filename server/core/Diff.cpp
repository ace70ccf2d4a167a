#include "server/core/Diff.h"

#include <string>

#include "common/Tree.h"

namespace qel::tree {

namespace {

std::string join(std::string_view path, std::string_view key) { return std::string(path) + "." + std::string(key); }

Value renewedChanges(const Value& changes, const Value& now) {
  if (!changes.isMap() || !now.isMap()) return now;
  Value renewed = Value::map();
  for (const auto& [key, change] : changes.members())
    if (const Value* current = now.find(key)) renewed.set(key, renewedChanges(change, *current));
  return renewed;
}

/// Adds values that were deleted and are there again. They are sent whole, because clients carry out deletions first,
/// and the old map may have had more keys.
void addReturned(Value& changes, const std::string& path, const Value& deletions, const Value& now) {
  for (const auto& [key, deletion] : deletions.members()) {
    const Value* current = now.find(key);
    if (!current) continue;
    const std::string place = path.empty() ? std::string(key) : join(path, key);
    deletion.isMap() ? addReturned(changes, place, deletion, *current) : tree::set(changes, place, *current);
  }
}

}  // namespace

void Diff::change(std::string_view path, const Value& before, const Value& after, const Value& known) {
  removeMissing(path, before, after, known);
  tree::set(changes, path, after);
}

// Models update by the keys that are there, so what a new map lacks must be deleted by name.
void Diff::removeMissing(std::string_view path, const Value& before, const Value& after, const Value& known) {
  if (!before.isMap() || !after.isMap()) return;
  for (const auto& [key, old] : before.members())
    if (const Value* kept = after.find(key))
      removeMissing(join(path, key), old, *kept, known);
    else
      remove(join(path, key), known);
}

void Diff::remove(std::string_view path, const Value& known) {
  if (!changes.isNull()) tree::remove(changes, path);
  const Value* there = &known;
  const Value* deleted = &deletions;
  for (std::string_view way = path; !way.empty();) {
    const std::string_view step = takeStep(way);
    there = there->find(step);
    deleted = &(*deleted)[step];
    // The client never had this value, or is already told that it is gone.
    if (!there || deleted->isText()) return;
  }
  tree::set(deletions, path, "1");
}

Diff Diff::renewed(const Value& now) const {
  Diff diff;
  if (!changes.isNull()) diff.changes = renewedChanges(changes, now);
  diff.deletions = deletions;
  addReturned(diff.changes, "", deletions, now);
  return diff;
}

void Diff::addTo(Value& content) const {
  if (!changes.isNull()) content.set("d", changes);
  if (!deletions.isNull()) content.set("del", deletions);
}

}  // namespace qel::tree
