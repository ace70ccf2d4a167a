#include "server/core/CustomData.h"

#include <set>
#include <string>
#include <utility>

#include "server/core/Server.h"

namespace qel {

namespace {

constexpr const char* kSecret = "core.customData";
// Bytes that a client can store. All of them are written again with each change, so a client that stores without end
// would fill the disk and slow down everybody else. A usual client stores some hundred short notes.
constexpr std::size_t kMostBytes = 64u << 10;
constexpr std::size_t kLongestNote = 4096;

std::size_t bytesOf(const Value& notes) {
  std::size_t bytes = 0;
  for (const auto& [key, value] : notes.members()) bytes += key.size() + value.view().size() + 16;
  return bytes;
}

}  // namespace

void keepCustomData(Server& server) {
  server.handle(kRequestGetCustomData, [](Request request) -> Answer {
    const Value& stored = std::as_const(request.player).secret(kSecret);
    return Value::map({{"data", stored.isMap() ? stored : Value::map()}});
  });
  server.handle(kRequestSaveCustomData, [](Request request) -> Answer {
    Value& stored = request.player.secret(kSecret);
    for (const auto& [key, value] : request.params["data"].members()) {
      if (key.size() > kLongestNote || value.view().size() > kLongestNote || value.isList() || value.isMap())
        return Answer::refuse(GS_BAD_REQUEST);
      stored.set(key, value);
    }
    return bytesOf(stored) > kMostBytes ? Answer::refuse(GS_BAD_REQUEST) : Answer();
  });
  server.handle(kRequestDeleteCustomData, [](Request request) -> Answer {
    std::set<std::string> gone;
    for (const Value& key : request.params["keys"].items()) gone.insert(key.text());
    Value left = Value::map();
    for (const auto& [key, value] : std::as_const(request.player).secret(kSecret).members())
      if (!gone.contains(std::string(key))) left.set(key, value);
    request.player.secret(kSecret) = std::move(left);
    return {};
  });
}

}  // namespace qel
