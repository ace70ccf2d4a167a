#include "server/core/PlayerRecord.h"

#include <stdexcept>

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
  const auto found = _secrets.find(key);
  return found != _secrets.end() ? found->second : _secrets.emplace(key, Value()).first->second;
}

const Value& PlayerRecord::secret(std::string_view key) const {
  static const Value kNothing;
  const auto found = _secrets.find(key);
  return found == _secrets.end() ? kNothing : found->second;
}

void PlayerRecord::push(int op, Value data) {
  touch();
  _pushes.push_back({op, std::move(data)});
}

std::map<std::string, Value> PlayerRecord::changedSecrets() const {
  std::map<std::string, Value> changed;
  if (!_before) return changed;
  for (const auto& [key, value] : _secrets) {
    const auto before = _before->secrets.find(key);
    if (before == _before->secrets.end() ? !value.isNull() : !(before->second == value)) changed.emplace(key, value);
  }
  return changed;
}

void PlayerRecord::touch() {
  if (_before) return;
  _before = Snapshot{_tree, _secrets};
  _host.touched(*this);
}

void PlayerRecord::commit() {
  _before.reset();
  _diff = {};
  _changedPaths.clear();
  _pushes.clear();
}

void PlayerRecord::rollback() {
  if (_before) {
    _tree = std::move(_before->tree);
    _secrets = std::move(_before->secrets);
  }
  // The models may have changed in ways that no diff tells of; they are made again from the tree.
  _world.reset();
  commit();
}

}  // namespace qel
