#include "qel/gameplay/debug/view/DebugBoxMediator.h"

#include "engine/widgets/Button.h"
#include "engine/widgets/EditBox.h"
#include "engine/widgets/TableView.h"

namespace qel {

void DebugBoxMediator::enterWithData() {
  auto& list = view().child<TableView>("main.list");
  list.onTap("btn_entry", [this](int row) { choose(row); });
  list.show(_entries.size(), [this](Node& cell, int row) {
    cell.child<Label>("btn_entry.name").setText(_entries[static_cast<std::size_t>(row) - 1].id);
  });
  onTap("main.btn_fire", &DebugBoxMediator::fire);
  if (!_entries.empty()) choose(1);
}

void DebugBoxMediator::choose(int row) {
  _chosen = static_cast<std::size_t>(row) - 1;
  setText("main.title", _entries[_chosen].id);
  setText("main.told", "");
  Node& rows = child("main.rows");
  rows.removeChildren();
  for (const DebugViewTemplate::Row& line : _entries[_chosen].viewConfig) {
    Node& added = rows.add(view().child(line.input ? "input" : "note").clone());
    added.setName("row").setVisible(true);
    added.child<Label>("title").setText(line.title);
    if (line.input) added.child<EditBox>("value").setText(line.text);
  }
}

void DebugBoxMediator::fire() {
  const DebugViewTemplate& entry = _entries.at(_chosen);
  Value values = Value::map();
  const auto& rows = child("main.rows").children();
  for (std::size_t i = 0; i < entry.viewConfig.size(); ++i)
    if (entry.viewConfig[i].input) values.set(entry.viewConfig[i].name, rows[i]->child<EditBox>("value").text());
  get<DebugBox>().onClick(entry, values, bind([this](const std::string& told) {
                            setText("main.told", told.empty() ? text("Debug_Done") : told);
                          }));
}

}  // namespace qel
