#pragma once

#include <cstdio>
#include <string>

namespace qel {

/// Deletes a database and the files that SQLite and the server put beside it. The log of an earlier run would otherwise
/// be written into the next run's database.
inline void removeDatabase(const std::string& file) {
  for (const char* end : {"", "-wal", "-shm", ".lock"}) std::remove((file + end).c_str());
}

}  // namespace qel
