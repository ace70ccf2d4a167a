/*
 * Reads the debug entries from their table and carries out a submitted one in one of two ways. An
 * entry with operation number 0 runs its function from _localWork at once, and then the screens
 * refresh. An entry with another number goes to the server, and its follow-up waits for a
 * successful answer. Both maps are keyed by the entry's id, so work has to be registered before
 * onClick needs it.
 */
#include <charconv>
#include <stdexcept>

#include "common/Tree.h"
#include "config/ConfigReader.h"
#include "protocol/debug.h"
#include "qel/gameplay/debug/api.h"
#include "qel/gameplay/develop/model/bag/Bag.h"

namespace qel {

DebugBox::DebugBox(Client& client) : Service(client) {
  // Empty work suits an entry that needs only the refresh after it; with no registration, onClick
  // would throw for a local entry.
  addLocalWork("BaseChangeGameData", [](const Value&) {});
  addLocalWork("ChangeItemCount", [this](const Value& values) { changeItemCount(values); });
  addLocalWork("ChangeConfigData", [this](const Value& values) { changeConfigData(values); });
}

std::vector<DebugViewTemplate> DebugBox::entries() const {
  std::vector<DebugViewTemplate> all;
  ConfigReader& config = world().config();
  for (const std::string& id : config.getKeysOfTable("DebugEntry")) {
    const auto row = config.row<"DebugEntry">(id);
    // The reference holds only until the next emplace_back, which may move the entries, so the
    // form is filled in the same pass.
    DebugViewTemplate& entry = all.emplace_back(DebugViewTemplate{id, row["Group"].text(), row["OpType"].asInt(), {}});
    for (const Value& line : row["ViewConfig"].items())
      entry.viewConfig.push_back(
          {line["title"].text(), line["name"].text(), line["default"].text(), line["type"].view() == "Input"});
  }
  return all;
}

void DebugBox::onClick(const DebugViewTemplate& entry, const Value& values,
                       std::function<void(const std::string&)> told) {
  if (!entry.opType) {
    const auto work = _localWork.find(entry.id);
    if (work == _localWork.end()) throw std::logic_error("Nothing does the debug entry " + entry.id);
    work->second(values);
    refreshView();
    return told("");
  }
  // The callback takes its own copy of the id, because `entry` is a reference and the answer comes
  // later. After a refusal neither the follow-up nor `told` runs.
  send(protocol::debug::kDebugOperation, Value::map({{"op", entry.opType}, {"values", values}}),
       [this, id = entry.id, told = std::move(told)](const Value& answer) {
         if (!succeeded(answer)) return;
         if (const auto step = _followUps.find(id); step != _followUps.end()) step->second();
         told(answer["data"]["text"].text());
       });
}

void DebugBox::addLocalWork(std::string_view entry, std::function<void(const Value&)> work) {
  world().config().requireRow<"DebugEntry">(entry);
  // A second registration for the same entry replaces the first.
  _localWork.insert_or_assign(std::string(entry), std::move(work));
}

void DebugBox::addFollowUp(std::string_view entry, std::function<void()> step) {
  world().config().requireRow<"DebugEntry">(entry);
  _followUps.insert_or_assign(std::string(entry), std::move(step));
}

void DebugBox::refreshView() { client().synchronize(Value::map({{"d", Value::map()}})); }

/// Changes an item's count in this client only, until the server sends the count again. Items that the player doesn't
/// have are not added.
void DebugBox::changeItemCount(const Value& values) {
  const std::string id = values["id"].text(), typed = values["amount"].text();
  std::int64_t amount = 0;
  const auto [end, error] = std::from_chars(typed.data(), typed.data() + typed.size(), amount);
  const BagEntry* held = world().get<Bag>().getEntryById(id);
  // The whole text must be a number: for "12a" the parsing stops at "a", before the end, and
  // nothing changes. Empty text fails with an error.
  if (!held || error != std::errc() || end != typed.data() + typed.size()) return;
  Value change;
  tree::set(change, "d.player.bag." + id, Value::map({{"count", amount}, {"time", held->time}}));
  client().synchronize(change);
}

/// Changes a field of a table until the client starts again.
void DebugBox::changeConfigData(const Value& values) {
  ConfigReader& config = world().config();
  const std::string table = values["configName"].text(), id = values["configId"].text();
  if (!config.getRecordById(table, id).isNull()) config.setField(table, id, values["content"].text(), values["amount"]);
}

}  // namespace qel
