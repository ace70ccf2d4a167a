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

/// An index of all people who have ever played here: finds them by strength or name, and counts them by camp, without
/// loading them. Neighbours uses it, and knows the rest about people.
class People {
 public:
  explicit People(Server& server);
  People(const People&) = delete;
  People& operator=(const People&) = delete;

  using Fits = std::function<bool(const std::string& roleId, int level)>;
  /// Up to `count` people whom `fits` allows, the nearest in combat first.
  std::vector<std::string> nearest(double combat, int count, const Fits& fits);
  /// People whose names contain `part`, which is in small letters.
  std::vector<std::string> findByName(std::string_view part);
  /// People whose names look like this one to a reader.
  std::vector<std::string> lookalikes(std::string_view name);
  /// How many people are in this camp.
  int inCamp(const std::string& camp);
  /// The levels of all people.
  std::vector<int> levels();

 private:
  struct Person {
    double combat = 0;
    int level = 0;
    // The name in small letters.
    std::string name;
    std::string camp;
  };
  void update();
  void note(const std::string& roleId, const Value& combat, const Value& level, const Value& name, const Value& camp);

  Server& _server;
  std::map<std::string, Person> _all;
  std::set<std::pair<double, std::string>> _byCombat;
  // What each name looks like to readers, with its role id.
  std::set<std::pair<std::string, std::string>> _byLooks;
  std::map<std::string, int> _inCamp;
  std::set<std::string> _changed;
  bool _hasReadAll = false;
};

}  // namespace qel
