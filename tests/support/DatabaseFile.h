#pragma once

#include <cstdio>
#include <string>

namespace qel {

/// With what lies beside it: an earlier run's log would be written into the next one's database.
inline void removeDatabase(const std::string& file) {
  for (const char* end : {"", "-wal", "-shm", ".lock"}) std::remove((file + end).c_str());
}

}  // namespace qel
