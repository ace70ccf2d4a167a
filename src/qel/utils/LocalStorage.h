#pragma once

#include <concepts>
#include <cstdint>
#include <memory>
#include <string>
#include <string_view>

namespace qel {

class Client;

/// Settings and small notes that stay on this device, by key.
class LocalStorage {
 public:
  /// An empty path keeps everything in memory only. A damaged file is replaced by a new one. If the file can't be
  /// opened, it stays as it is, and everything is kept in memory until the program ends; the log tells so.
  explicit LocalStorage(const std::string& path);

  std::string text(std::string_view key, std::string_view fallback = {}) const;
  std::int64_t integer(std::string_view key, std::int64_t fallback = 0) const;
  bool boolean(std::string_view key, bool fallback = false) const;
  void set(std::string_view key, std::string_view text);
  void set(std::string_view key, const char* text) { set(key, std::string_view(text)); }
  void set(std::string_view key, std::integral auto number) { set(key, std::string_view(std::to_string(number))); }
  void erase(std::string_view key);

  /// The part of the storage for one player: the player's id is put before each key.
  LocalStorage of(std::string_view player) const;
  /// Gives one player a copy of another's notes, whether the id stands before or behind their keys.
  void copyNotes(std::string_view from, std::string_view to);

 private:
  struct Database;
  /// The key with the player's id before it, if this is the part of one player.
  std::string fullKey(std::string_view key) const { return _player + std::string(key); }

  std::shared_ptr<Database> _database;
  std::string _player;
};

/// Notes about whoever plays now, apart from those of others who play on this device, and from those of the same player
/// on other servers.
LocalStorage notesOf(Client& client);

}  // namespace qel
