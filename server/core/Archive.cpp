/*
 * Keeps numbered contents that several owners can share. New contents and releases gather in
 * memory, where find() already sees the new ones, until store() writes them to the table;
 * forgetChanges() has to follow, or the next store() would insert the same numbers again.
 */
#include "server/core/Archive.h"

#include <string>

#include "common/Json.h"

namespace qel {

Archive::Archive(Database& database) : _database(database) {
  _database.run("CREATE TABLE IF NOT EXISTS shelf (number INTEGER PRIMARY KEY, owners INTEGER, content TEXT)");
  _last = std::stoll(_database.query("SELECT coalesce(max(number), 0) FROM shelf")[0][0]);
}

std::int64_t Archive::put(Value content, int owners) {
  _added.push_back({++_last, std::move(content), owners});
  return _last;
}

void Archive::release(std::int64_t number) { _released.push_back(number); }

Value Archive::find(std::int64_t number) const {
  for (const Added& one : _added)
    if (one.number == number) return one.content;
  const auto rows = _database.query("SELECT content FROM shelf WHERE number = ?", {number});
  return rows.empty() ? Value() : parseJson(rows[0][0]).value;
}

void Archive::store() {
  for (const Added& one : _added)
    _database.run("INSERT INTO shelf VALUES (?, ?, ?)", {one.number, std::int64_t{one.owners}, writeJson(one.content)});
  for (const std::int64_t number : _released) {
    // Deleting comes first: a row with 2 owners stays and then drops to 1. The other way round it
    // would drop to 1 and be deleted while somebody still owns it.
    _database.run("DELETE FROM shelf WHERE number = ? AND owners <= 1", {number});
    _database.run("UPDATE shelf SET owners = owners - 1 WHERE number = ?", {number});
  }
}

void Archive::forgetChanges() {
  _added.clear();
  _released.clear();
}

}  // namespace qel
