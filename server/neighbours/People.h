#pragma once

#include <functional>
#include <map>
#include <set>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

namespace qel {

class Server;
class Value;

/// Everybody who has ever played here, to be found by strength or name, or counted by camp, without looking through all
/// of them. Only what that takes is kept; the rest is with Neighbours, who ask here for people.
class People {
 public:
  explicit People(Server& server);
  People(const People&) = delete;
  People& operator=(const People&) = delete;

  using Fits = std::function<bool(const std::string& roleId, int level)>;
  /// The nearest in strength first.
  std::vector<std::string> nearest(double combat, int count, const Fits& fits);
  /// Whose names hold these small letters.
  std::vector<std::string> named(std::string_view part);
  /// Whose names readers would take for this one.
  std::vector<std::string> lookalikes(std::string_view name);
  /// How many have joined it.
  int inCamp(const std::string& camp);
  /// Everybody's.
  std::vector<int> levels();

 private:
  struct Person {
    double combat = 0;
    int level = 0;
    // In small letters
    std::string name;
    std::string camp;
  };
  void look();
  void note(const std::string& roleId, const Value& combat, const Value& level, const Value& name, const Value& camp);

  Server& _server;
  std::map<std::string, Person> _all;
  std::set<std::pair<double, std::string>> _byCombat;
  // What each name looks like to readers, with its role id.
  std::set<std::pair<std::string, std::string>> _byLooks;
  std::map<std::string, int> _inCamp;
  std::set<std::string> _changed;
  bool _known = false;
};

}  // namespace qel
