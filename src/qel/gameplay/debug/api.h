#pragma once

#include <functional>
#include <map>
#include <string>
#include <string_view>
#include <vector>

#include "qel/base/Service.h"

namespace qel {

inline constexpr Popup<> kDebugBoxView{"debugBoxView"};

/// An entry of the debug box, a row of the table "DebugEntry".
struct DebugViewTemplate {
  /// A line of the entry's form. Without `input` it is only a text and hands over no value.
  struct Row {
    std::string title, name, text;
    bool input = false;
  };
  std::string id, group;
  // The number of the operation on the server; 0 for an entry that only changes this client.
  int opType = 0;
  std::vector<Row> viewConfig;
};

/// Carries out the entries of the debug box. The box can be opened on every screen of a client that was started for
/// developers.
class DebugBox : public Service {
 public:
  explicit DebugBox(Client& client);

  /// All entries; those of a group stand together.
  std::vector<DebugViewTemplate> entries() const;
  /// Carries out an entry with the values of its form. `told` gets the text to show afterwards.
  void onClick(const DebugViewTemplate& entry, const Value& values, std::function<void(const std::string&)> told);

  /// Registers the work of an entry that only changes this client.
  void addLocalWork(std::string_view entry, std::function<void(const Value& values)> work);
  /// Registers what this client has to do once the server has carried out the entry, such as dropping old data.
  void addFollowUp(std::string_view entry, std::function<void()> step);

 private:
  /// Makes all screens refresh, as if the server had changed something.
  void refreshView();
  void changeItemCount(const Value& values);
  void changeConfigData(const Value& values);

  std::map<std::string, std::function<void(const Value&)>, std::less<>> _localWork;
  std::map<std::string, std::function<void()>, std::less<>> _followUps;
};

/// Shows the button that opens the debug box above all screens, unless the server has switched "openDebugBox" off.
/// Without this call, links can't open the box either.
void showDebugBox(Client& client);

}  // namespace qel
