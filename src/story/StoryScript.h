#pragma once

#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "common/Value.h"

namespace qel {

/// One script as it plays: its recipes are written out and every step has been checked.
struct StoryScript {
  struct Node {
    std::string type, id;
    Value config;
    // The id of the Container that the node stands in and that comes before it; "" for the stage.
    std::string group = {};
  };
  struct Scene {
    std::string name;
    Value steps;
  };
  std::string name;
  // The name of the scenery; "" for a script that plays over the screen beneath.
  std::string place;
  std::vector<Node> nodes;
  std::vector<Scene> scenes;

  /// What the text keys of a script begin with: "ch1_1b" for "ch1_1b_V3".
  static std::string textPrefix(std::string_view name);
  const Node* findNode(std::string_view id) const;
};

using StoryScripts = std::map<std::string, std::shared_ptr<const StoryScript>, std::less<>>;

/// Reads the scripts of a file; data/stories/README.md describes its format. If anything in the file is unknown,
/// misspelt, nested too deeply or too long, nothing is returned, and `faults` says where, in a line for each fault.
StoryScripts readStories(std::string_view json, std::string_view file, std::vector<std::string>& faults);

}  // namespace qel
