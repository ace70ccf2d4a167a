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

  /// Variables of this run, such as "curOptionId" and "option", the player's choices. "translate" fills the texts, from
  /// the start with the player's name. "place" is for scenes without scenery, which else play over the present screen.
  /// "isMemory" is true of what players watch for pleasure: they can leave the whole of it at any time.
  const Value& getVar(std::string_view name) const { return _variables[name]; }
  void setVar(std::string_view name, Value value) { _variables.set(name, std::move(value)); }
  /// Marks that screens set, such as "isPlayerLevelup".
  Value& getUserData() { return _userData; }

  /// A check by its name, such as {"isGoldEnough": 13500}; several must all hold, and {"not": ...} turns one round.
  bool check(const Value& condition);
  /// What is wrong with a condition, or nothing.
  static std::string conditionFault(const Value& condition);

  /// Calls back later, unless the connection is dropped.
  [[nodiscard]] Connection after(double seconds, std::function<void()> callback) const;

 private:
  Client& _client;
  BaseStoryAgent& _agent;
  RootNode* _scene = nullptr;
  Value _variables = Value::map();
  Value _userData = Value::map();
};

}  // namespace qel
