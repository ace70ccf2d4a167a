/*
 * Runs the debug popup: the search text picks the lines of the list, a tap on a line builds the
 * form, and the fire button hands the form's values to DebugBox. _lines and _chosen point into
 * _entries, which is const, so the pointers stay valid while the popup exists. The table counts
 * its rows from 1, hence the subtraction before each access to _lines.
 */
#include "qel/gameplay/debug/view/DebugBoxMediator.h"

#include <algorithm>

#include "common/Utf8.h"
#include "engine/widgets/Button.h"
#include "engine/widgets/EditBox.h"
#include "engine/widgets/TableView.h"

namespace qel {
namespace {

// Only the entry's texts are put in small letters here, so `words` must be so already. Empty words
// are found in every text, which makes list("") show all entries.
bool mentions(const DebugViewTemplate& entry, std::string_view words) {
  const auto holds = [&](std::string_view text) { return inSmallLetters(text).find(words) != std::string::npos; };
  return holds(entry.id) || holds(entry.group) ||
         std::ranges::any_of(entry.viewConfig, [&](const auto& line) { return holds(line.title); });
}

}  // namespace

void DebugBoxMediator::enterWithData() {
  auto& table = view().child<TableView>("main.list");
  table.onTap("btn_entry", [this](int row) { choose(*_lines[static_cast<std::size_t>(row) - 1].entry); });
  table.setRowLength([this](int row) { return _lines[static_cast<std::size_t>(row) - 1].heading ? 34.0f : 46.0f; });
  auto& search = view().child<EditBox>("main.search");
  keep(search.events().connect([this, &search](EditBox::Event event) {
    if (event == EditBox::Event::Changed) list(search.text());
  }));
  // Enter in the search field must not carry out the selected entry.
  search.onEnterKey([] {});
  onTap("main.btn_fire", &DebugBoxMediator::runEntry);
  // The list is filled before an entry is chosen, because choose() reloads the table.
  list("");
  if (!_entries.empty()) choose(_entries.front());
}

void DebugBoxMediator::list(std::string_view words) {
  const std::string wanted = inSmallLetters(words);
  _lines.clear();
  std::string_view group;
  for (const DebugViewTemplate& entry : _entries) {
    if (!mentions(entry, wanted)) continue;
    // A heading comes wherever the group differs from that of the last entry listed. Entries x and
    // y of group A and z of group B give five lines: A, x, y, B, z.
    if (entry.group != group) _lines.push_back({&entry, true});
    group = entry.group;
    _lines.push_back({&entry, false});
  }
  view().child<TableView>("main.list").show(_lines.size(), [this](Node& cell, int row) {
    const Line& line = _lines[static_cast<std::size_t>(row) - 1];
    cell.child("btn_entry").setVisible(!line.heading);
    cell.child("group").setVisible(line.heading);
    if (line.heading)
      cell.child<Label>("group").setText(line.entry->group);
    else
      cell.child<Label>("btn_entry.name").setText(line.entry->id);
    // Filtering leaves _chosen alone, so the form and the fire button keep to their entry even
    // when the list no longer shows it.
    cell.child<Button>("btn_entry").setStyle(line.entry == _chosen ? Button::Style::Main : Button::Style::Plain);
  });
}

void DebugBoxMediator::choose(const DebugViewTemplate& entry) {
  _chosen = &entry;
  view().child<TableView>("main.list").reload();
  setText("main.title", entry.id);
  setText("main.told", "");
  Node& rows = child("main.rows");
  rows.removeChildren();
  for (const DebugViewTemplate::Row& line : entry.viewConfig) {
    // Notes get a row too, so that row i of the form belongs to viewConfig[i]; runEntry relies on
    // this.
    Node& added = rows.add(view().child(line.input ? "input" : "note").clone());
    added.setName("row").setVisible(true);
    added.child<Label>("title").setText(line.title);
    if (line.input) added.child<EditBox>("value").setText(line.text);
  }
}

void DebugBoxMediator::runEntry() {
  if (!_chosen) return;
  Value values = Value::map();
  const auto& rows = child("main.rows").children();
  for (std::size_t i = 0; i < _chosen->viewConfig.size(); ++i)
    if (const auto& line = _chosen->viewConfig[i]; line.input)
      values.set(line.name, rows[i]->child<EditBox>("value").text());
  get<DebugBox>().onClick(*_chosen, values, bind([this](const std::string& told) {
    setText("main.told", told.empty() ? text("Debug_Done") : told);
  }));
}

}  // namespace qel
