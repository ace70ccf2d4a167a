#include "server/core/CustomData.h"

#include "server/core/Server.h"

namespace qel {

namespace {

constexpr const char* kSecret = "core.customData";
constexpr std::size_t kMostEntries = 5000;  // a client that stores without end must not fill the disk
constexpr std::size_t kLongestText = 4096;

}  // namespace

void keepCustomData(Server& server) {
  server.handle(kRequestGetCustomData, [](Request request) -> Answer {
    const Value& stored = request.player.secret(kSecret);
    return Value::map({{"data", stored.isMap() ? stored : Value::map()}});
  });
  server.handle(kRequestSaveCustomData, [](Request request) -> Answer {
    Value& stored = request.player.secret(kSecret);
    for (const auto& [key, value] : request.params["data"].members()) {
      if (key.size() > kLongestText || value.view().size() > kLongestText || value.isList() || value.isMap())
        return Answer::refuse(GS_BAD_REQUEST);
      stored.set(key, value);
    }
    return stored.size() > kMostEntries ? Answer::refuse(GS_BAD_REQUEST) : Answer();
  });
  server.handle(kRequestDeleteCustomData, [](Request request) -> Answer {
    Value& stored = request.player.secret(kSecret);
    for (const Value& key : request.params["keys"].items()) stored.erase(key.text());
    return {};
  });
}

}  // namespace qel
