#pragma once

#include <string_view>
#include <vector>

#include "qel/base/QelPopupViewMediator.h"
#include "qel/gameplay/debug/api.h"

namespace qel {

/// The list of all entries, and beside it the form of the selected one. The popup stays open after an entry, because
/// developers seldom need only one.
class DebugBoxMediator : public QelPopupViewMediator {
 public:
  using QelPopupViewMediator::QelPopupViewMediator;
  void enterWithData();

 private:
  /// Lists the entries that have `words` in their name, group or form, with a heading above each group.
  void list(std::string_view words);
  void choose(const DebugViewTemplate& entry);
  void runEntry();

  struct Line {
    const DebugViewTemplate* entry;
    // The line is the heading of the entry's group, not the entry itself.
    bool heading;
  };
  const std::vector<DebugViewTemplate> _entries = get<DebugBox>().entries();
  std::vector<Line> _lines;
  const DebugViewTemplate* _chosen = nullptr;
};

}  // namespace qel
