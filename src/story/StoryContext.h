#pragma once

#include <functional>
#include <string_view>

#include "common/Owner.h"
#include "common/Value.h"

namespace qel {

class BaseStoryAgent;
class Client;
class RootNode;
class StoryDirector;

/// What one run of one script knows: its scene, its variables, and what screens have marked in it. Scripts branch on
/// its checks.
class StoryContext : public Owner {
 public:
  StoryContext(Client& client, BaseStoryAgent& agent);

  Client& client() const { return _client; }
  BaseStoryAgent& getAgent() const { return _agent; }
  StoryDirector& getDirector() const;
  /// The stage on the screen now; null between two scenes.
  RootNode* getScene() const { return _scene; }
  void setScene(RootNode* scene) { _scene = scene; }

  /// Variables of this run. "curOptionId" and "option" are the player's choices. "translate" has what fills the texts,
  /// at first the player's name. "place" is the scenery for scenes that name none. "isMemory" is true for stories that
  /// players watch again; they can leave such a story at any time. "isFollowed" is true once the player has tapped what
  /// a tutorial points at.
  const Value& getVar(std::string_view name) const { return _variables[name]; }
  void setVar(std::string_view name, Value value) { _variables.set(name, std::move(value)); }
  /// Marks that screens set, such as "isPlayerLevelup".
  Value& getUserData() { return _userData; }

  /// Whether a condition holds, such as {"isGoldEnough": 13500}. Of several checks all must hold; {"not": ...} holds
  /// when the condition in it doesn't.
  bool check(const Value& condition);
  /// What is wrong with a condition of a script, or "".
  static std::string conditionFault(const Value& condition);

  /// Calls back after some seconds, unless the connection has ended by then.
  [[nodiscard]] Connection after(double seconds, std::function<void()> callback) const;

 private:
  Client& _client;
  BaseStoryAgent& _agent;
  RootNode* _scene = nullptr;
  Value _variables = Value::map();
  Value _userData = Value::map();
};

}  // namespace qel
