#pragma once

#include <functional>
#include <map>
#include <string>
#include <string_view>
#include <vector>

#include "qel/base/Service.h"

namespace qel {

inline constexpr Popup<> kDebugBoxView{"debugBoxView"};

/// An entry of the debug box: a row of the table "DebugEntry", which stands with the feature that it acts on.
struct DebugViewTemplate {
  /// A line to fill in. Without `input` it only says something and hands over nothing.
  struct Row {
    std::string title, name, text;
    bool input = false;
  };
  std::string id, group;
  // The server's number for it; 0 for what happens in this client alone.
  int opType = 0;
  std::vector<Row> viewConfig;
};

/// Fires the entries. The box itself hangs over every scene of a client that was started for developers.
class DebugBox : public Service {
 public:
  explicit DebugBox(Client& client);

  /// Group by group.
  std::vector<DebugViewTemplate> entries() const;
  /// `told` gets what to show for it.
  void onClick(const DebugViewTemplate& entry, const Value& values, std::function<void(const std::string&)> told);

  /// An entry without a number does this.
  void local(std::string_view entry, std::function<void(const Value& values)> work);
  /// What this client must forget once the server has carried the entry out.
  void afterwards(std::string_view entry, std::function<void()> step);

 private:
  /// Screens show themselves anew, as if the server had changed something.
  void refreshView();
  void changeItemCount(const Value& values);
  void changeConfigData(const Value& values);

  std::map<std::string, std::function<void(const Value&)>, std::less<>> _local;
  std::map<std::string, std::function<void()>, std::less<>> _afterwards;
};

/// Hangs the box's handle over everything, unless whoever runs the game has switched "openDebugBox" off. Without it no
/// link opens the box either.
void showDebugBox(Client& client);

}  // namespace qel
