#pragma once

#include <functional>
#include <string>

#include "common/Value.h"
#include "engine/net/GameLink.h"
#include "qel/base/Actor.h"

namespace qel {

struct ServerInfo;
class TaskBuilder;

/// The way from the login screen into the game: connects to the chosen server, takes the player's data, loads what the
/// home screen needs. Lives longer than the login screen, which goes when loading begins.
class GameEntry : public Actor {
 public:
  explicit GameEntry(Client& client);

  /// `failed` runs when the player can't enter and may try again. He has been told why. After several failures in a row
  /// nobody can enter for a while.
  void enter(const ServerInfo& server, std::function<void()> failed);
  /// The player does not want to wait any longer.
  void cancel();

 private:
  void connected();
  void fail(std::string_view reason);
  void tellOfDamage();
  void beginAnew();
  void takePlayerData(const Value& answer);
  void findNotes(const Value& player);
  void load(const Value& playerInfo);
  void prepareFirstFight(TaskBuilder& work);
  void report(std::string_view type, Value more = Value::map());
  void reportLevel();

  std::function<void()> _failed;
  Connection _connectionWatch;
  // Collects _earlyPushes.
  Connection _pushListener;
  // What the server has pushed while the game loads. It is newer than the player's data, so it is applied afterwards.
  std::vector<Value> _earlyPushes;
  std::string _serverName;
  // Level and VIP level that the publisher was told last.
  std::pair<int, int> _reported;
  // Failures in a row.
  int _failures = 0;
  double _lockedUntil = 0;
};

}  // namespace qel
