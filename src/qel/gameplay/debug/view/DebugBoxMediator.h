#pragma once

#include <string_view>
#include <vector>

#include "qel/base/QelPopupViewMediator.h"
#include "qel/gameplay/debug/api.h"

namespace qel {

/// All entries in a list, beside it what the chosen one asks for. It stays open, since makers seldom need one alone.
class DebugBoxMediator : public QelPopupViewMediator {
 public:
  using QelPopupViewMediator::QelPopupViewMediator;
  void enterWithData();

 private:
  /// What holds the words, in its name, its group or its lines; each group under its own heading.
  void list(std::string_view words);
  void choose(const DebugViewTemplate& entry);
  void fire();

  struct Line {
    const DebugViewTemplate* entry;
    // Of this entry's group.
    bool heading;
  };
  const std::vector<DebugViewTemplate> _entries = get<DebugBox>().entries();
  std::vector<Line> _lines;
  const DebugViewTemplate* _chosen = nullptr;
};

}  // namespace qel
