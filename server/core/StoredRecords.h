#pragma once

#include <map>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "common/Fields.h"
#include "server/core/Server.h"

namespace qel {

/// Records that the server keeps by their ids, such as clubs. Each is a struct that lists its fields.
///
///   StoredRecords<Club> _clubs{server, "club"};               // in the service that clubs belong to
///   if (const Club* club = _clubs.find("12_1")) ...           // to look at
///   _clubs.edit("12_1").notice = "Rehearsal at eight";        // stored with the request, or undone with it
///
/// A record is read when it is first asked for, and stays in memory. What a struct has beside its fields is not stored,
/// and is gone after an undone request: a good place for what is worked out from the fields. Pointers and references
/// hold until the request ends.
template <class T>
class StoredRecords {
 public:
  /// Records are stored as the server's secrets "name.id".
  StoredRecords(Server& server, std::string name)
      : _server(server),
        _name(std::move(name) + "."),
        _beforeStoring(server.beforeStoring().connect([this] { write(); })),
        _settled(server.settled().connect([this](bool stored) { storedOrUndone(stored); })) {}
  StoredRecords(const StoredRecords&) = delete;
  StoredRecords& operator=(const StoredRecords&) = delete;

  /// The record with this id; null when there is none.
  const T* find(std::string_view id) const {
    const Server& server = _server;
    const Value& stored = server.secret(_name + std::string(id));
    const auto known = _copies.find(id);
    if (known != _copies.end() && (known->second.edited || known->second.stored == stored))
      return &known->second.record;
    if (stored.isNull()) return nullptr;
    Copy& copy = known != _copies.end() ? known->second : _copies[std::string(id)];
    copy = {readFields<T>(stored), stored};
    return &copy.record;
  }
  /// The record with this id, to be changed; a new one when there is none.
  T& edit(std::string_view id) {
    // The secret is asked for as one to change, so that the server knows that something has to be stored.
    Value& stored = _server.secret(_name + std::string(id));
    if (!find(id)) {
      stored = writeFields(T{});
      find(id);
    }
    Copy& copy = _copies.find(id)->second;
    if (!std::exchange(copy.edited, true)) _edited.emplace_back(id);
    return copy.record;
  }
  void erase(std::string_view id) {
    // Not "{}": in a template clang 16 forgets its destructor, and it leaks.
    _server.secret(_name + std::string(id)) = Value();
    if (const auto known = _copies.find(id); known != _copies.end()) _copies.erase(known);
  }
  /// The ids of all records. No record is read for it.
  std::vector<std::string> ids() const {
    std::vector<std::string> ids = _server.secretKeys(_name);
    for (std::string& id : ids) id.erase(0, _name.size());
    return ids;
  }

 private:
  struct Copy {
    T record;
    // The value that `record` was read from, or last written as.
    Value stored;
    bool edited = false;
  };
  template <class Work>
  void eachEdited(Work work) {
    for (const std::string& id : _edited)
      if (const auto copy = _copies.find(id); copy != _copies.end()) work(copy);
  }
  void write() {
    eachEdited([this](auto copy) {
      _server.secret(_name + copy->first) = copy->second.stored = writeFields(copy->second.record);
    });
  }
  void storedOrUndone(bool stored) {
    eachEdited([&](auto copy) {
      copy->second.edited = false;
      if (!stored) _copies.erase(copy);
    });
    _edited.clear();
  }

  Server& _server;
  std::string _name;
  mutable std::map<std::string, Copy, std::less<>> _copies;
  // The ids of records that were edited since changes were last stored or undone.
  std::vector<std::string> _edited;
  Connection _beforeStoring, _settled;
};

}  // namespace qel
