#pragma once

#include <cstdint>
#include <vector>

#include "common/Value.h"
#include "server/core/Database.h"

namespace qel {

/// What is written once and seldom looked at, such as a fight that can be watched again. It lies on the disk alone, not
/// in memory with its player, and whoever owns it keeps only its number.
///
///   const std::int64_t number = server.archive().put(writeFields(fight), 2);  // for both sides
///   server.archive().find(number);
///   server.archive().release(number);                                           // by one of them
class Archive {
 public:
  explicit Archive(Database& database);

  /// Returns a number for find(). The content is deleted when `owners` have called release(). Both are stored with the
  /// request, or undone with it.
  std::int64_t put(Value content, int owners = 1);
  void release(std::int64_t number);
  /// Null when the content was deleted.
  Value find(std::int64_t number) const;

  /// Writes all changes to the database, inside the transaction of the request.
  void store();
  /// Call it when what store() wrote was kept, or all was undone.
  void forgetChanges();

 private:
  /// A content that put() has got since changes were last stored or undone.
  struct Added {
    std::int64_t number;
    Value content;
    int owners;
  };
  Database& _database;
  // The highest number so far.
  std::int64_t _last = 0;
  std::vector<Added> _added;
  // Numbers that release() has got since changes were last stored or undone, once for each owner who has released them.
  std::vector<std::int64_t> _released;
};

}  // namespace qel
