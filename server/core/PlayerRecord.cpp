/*
 * Holds a player's data and secrets in memory and notes what changes between two commits. touch()
 * takes a snapshot before the first change; set() and remove() then collect the differences from
 * it and pass each step to the world, if there is one. Secrets are changed through references, so
 * changedSecrets() finds their changes by comparing. commit() clears these notes, so they have to
 * be read before it, and rollback() puts the snapshot back.
 */
#include "server/core/PlayerRecord.h"

#include <stdexcept>

#include "config/Strings.h"

namespace qel {

const Value& PlayerData::at(std::string_view path) const { return tree::at(tree(), path); }

double PlayerData::add(std::string_view path, double amount) {
  const double sum = at(path).number() + amount;
  set(path, sum);
  return sum;
}

World& PlayerRecord::world() {
  if (!_world) {
    _world = _host.makeWorld();
    // A new world gets the whole tree as one change, which is why changed() can skip the models
    // while there is no world.
    _host.sync(*this, _tree, {});
  }
  return *_world;
}

void PlayerRecord::set(std::string_view path, Value value) {
  if (path.empty()) throw std::logic_error("A player's data needs a path");
  const Value before = at(path);
  if (before == value && !value.isNull()) return;
  touch();
  tree::Diff step;
  // Both diffs are taken before the tree changes: `step` is this change alone, for the models,
  // while `_diff` is measured against the tree of the last commit.
  step.change(path, before, value, _tree);
  _diff.change(path, before, value, _before->tree);
  tree::set(_tree, path, std::move(value));
  changed(path, step);
}

void PlayerRecord::remove(std::string_view path) {
  touch();
  tree::Diff step;
  step.remove(path, _tree);
  if (!tree::remove(_tree, path)) return;
  _diff.remove(path, _before->tree);
  changed(path, step);
}

void PlayerRecord::changed(std::string_view path, const tree::Diff& step) {
  _changedPaths.emplace(path);
  if (_world) _host.sync(*this, step.changes, step.deletions);
}

Value& PlayerRecord::secret(std::string_view key) {
  touch();
  auto found = _secrets.find(key);
  if (found == _secrets.end()) found = _secrets.emplace(key, Value()).first;
  // Only the first call since the last commit stores the old value; later calls find the key taken
  // and leave it.
  _before->secrets.try_emplace(found->first, found->second);
  return found->second;
}

const Value& PlayerRecord::secret(std::string_view key) const {
  static const Value kNothing;
  const auto found = _secrets.find(key);
  return found == _secrets.end() ? kNothing : found->second;
}

int PlayerRecord::because(int code, std::string_view text, const Value& words) {
  _reason = {code, world().strings().get(text, words)};
  return code;
}

void PlayerRecord::push(int op, Value data) {
  touch();
  _pushes.push_back({op, std::move(data)});
}

std::map<std::string, Value> PlayerRecord::changedSecrets() const {
  std::map<std::string, Value> changed;
  if (!_before) return changed;
  for (const auto& [key, before] : _before->secrets)
    if (const Value& now = _secrets.find(key)->second; !(before == now)) changed.emplace(key, now);
  return changed;
}

std::vector<std::string> PlayerRecord::secretKeys(std::string_view beginning) const {
  std::vector<std::string> keys;
  for (auto at = _secrets.lower_bound(beginning); at != _secrets.end() && at->first.starts_with(beginning); ++at)
    if (!at->second.isNull()) keys.push_back(at->first);
  return keys;
}

void PlayerRecord::touch() {
  if (_before) return;
  _before = Snapshot{_tree, {}};
  _host.touched(*this);
}

void PlayerRecord::commit() {
  if (_before)
    for (const auto& [key, before] : _before->secrets)
      if (const auto now = _secrets.find(key); now->second.isNull()) _secrets.erase(now);
  _before.reset();
  _diff = {};
  _changedPaths.clear();
  _pushes.clear();
}

void PlayerRecord::rollback() {
  if (_before) {
    _tree = std::move(_before->tree);
    for (const auto& [key, before] : _before->secrets) _secrets.find(key)->second = before;
  }
  // The models may have changed in ways that no diff tells of; they are made again from the tree.
  _world.reset();
  // Secrets that were new are null again by now, and commit() erases them.
  commit();
}

}  // namespace qel
