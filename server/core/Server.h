#pragma once

#include <functional>
#include <map>
#include <memory>
#include <string>
#include <string_view>

#include "common/Value.h"
#include "legs/World.h"

namespace qel {

/// What a request is answered with. Any code but 0 refuses it: then nothing that the handler changed remains.
struct Answer {
  int resCode = 0;
  Value data;
  Answer() = default;
  Answer(Value content) : data(std::move(content)) {}
  static Answer refuse(int code) {
    Answer answer;
    answer.resCode = code;
    return answer;
  }
};

/// One player's data in the form in which it goes over the wire, and the same rules that the client runs on it.
///
/// Every change made here goes into the answer's diff ("d", "del") by itself, is stored with it, and reaches the models
/// of world() at once.
class PlayerData {
 public:
  virtual ~PlayerData() = default;
  virtual const std::string& roleId() const = 0;
  virtual World& world() = 0;
  /// The whole tree as the login sends it: "heroes", "bag", "player" ...
  virtual const Value& tree() const = 0;
  /// player.set("heroes.H002.level", 5). Makes the maps on the way.
  virtual void set(std::string_view path, Value value) = 0;
  virtual void remove(std::string_view path) = 0;
  /// What only the server may know: seeds handed out, draws so far. Stored, never sent.
  virtual Value& secret(std::string_view key) = 0;
  /// To this player's client, now or when it is back.
  virtual void push(int op, Value data) = 0;
};

struct Request {
  PlayerData& player;
  const Value& params;
};

/// The game server for one player or a few: it keeps what they own and decides what they may do. Features bring their
/// handlers; the core brings storage, answers, diffs and pushes.
class Server {
 public:
  virtual ~Server() = default;
  /// Changes and answer are stored together, or not at all. A second handler for an opcode throws.
  virtual void handle(int opcode, std::function<Answer(Request)> handler) = 0;
  /// Runs for every new player, to give what a feature starts with.
  virtual void onNewPlayer(std::function<void(PlayerData&)> callback) = 0;
  /// Runs at every login and once each game day, before the player's data is sent.
  virtual void onNewDay(std::function<void(PlayerData&)> callback) = 0;
  /// The player of a role id, online or not; null for an unknown one.
  virtual PlayerData* player(std::string_view roleId) = 0;
};

}  // namespace qel
