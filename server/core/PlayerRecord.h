#pragma once

#include <cstdint>
#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <set>
#include <string>
#include <utility>
#include <vector>

#include "common/Tree.h"
#include "server/core/Diff.h"
#include "server/core/Server.h"

namespace qel {

/// One player in the server's memory: the tree, what changed in it since the last commit, and the world that runs the
/// rules on it. Storing and sending are GameServer's.
class PlayerRecord : public PlayerData {
 public:
  /// What the record needs of the server around it.
  struct Host {
    std::function<std::unique_ptr<World>()> makeWorld;
    std::function<void(PlayerData&, const Value& changes, const Value& deletions)> sync;
    std::function<void(PlayerData&, const Deed&)> did;
    // Called before the first change since the last commit or rollback.
    std::function<void(PlayerRecord&)> touched;
  };
  struct Push {
    int op;
    Value data;
  };

  PlayerRecord(std::string roleId, const Host& host) : _roleId(std::move(roleId)), _host(host) {}

  const std::string& roleId() const override { return _roleId; }
  World& world() override;
  const Value& tree() const override { return _tree; }
  void set(std::string_view path, Value value) override;
  void remove(std::string_view path) override;
  Value& secret(std::string_view key) override;
  const Value& secret(std::string_view key) const override;
  std::vector<std::string> secretKeys(std::string_view beginning) const override;
  void did(const Deed& deed) override { _host.did(*this, deed); }
  int because(int code, std::string_view text, const Value& words = {}) override;
  /// The text that because() has set for this code since the last forgetReason(); "" for none.
  std::string reason(int code) const { return _reason.first == code ? _reason.second : std::string(); }
  void forgetReason() { _reason = {}; }
  void push(int op, Value data) override;
  bool online() const override { return _online; }
  void setOnline(bool online) { _online = online; }
  /// When the record was last asked for, in milliseconds. Records that nobody needs are dropped from memory.
  std::int64_t neededAt = 0;

  /// Puts stored data back, which doesn't count as a change.
  void restore(std::string_view path, Value value) { tree::set(_tree, path, std::move(value)); }
  void restoreSecret(const std::string& key, Value value) { _secrets[key] = std::move(value); }

  // --- since the last commit or rollback
  const tree::Diff& diff() const { return _diff; }
  const std::vector<Push>& pushes() const { return _pushes; }
  const std::set<std::string, std::less<>>& changedPaths() const { return _changedPaths; }
  /// Secrets with another value than before; null for one that is gone.
  std::map<std::string, Value> changedSecrets() const;
  /// Call it when the client gets the whole tree instead.
  void forgetDiff() { _diff = {}; }
  void commit();
  void rollback();

 private:
  struct Snapshot {
    Value tree;
    // Only the secrets that were handed out to be changed.
    std::map<std::string, Value, std::less<>> secrets;
  };
  void touch();
  void changed(std::string_view path, const tree::Diff& step);

  std::string _roleId;
  const Host& _host;
  Value _tree = Value::map();
  std::map<std::string, Value, std::less<>> _secrets;
  std::unique_ptr<World> _world;
  bool _online = false;
  std::pair<int, std::string> _reason;

  std::optional<Snapshot> _before;
  tree::Diff _diff;
  std::set<std::string, std::less<>> _changedPaths;
  std::vector<Push> _pushes;
};

}  // namespace qel
