#pragma once

#include <string>

namespace qel {

class PlayerData;
class Server;
struct Deed;

/// Posts news for everybody in the chat: rare heroes that players have drawn, and who leads the ranking. Features post
/// their own news with ChatHall::postNews.
class TownNews {
 public:
  explicit TownNews(Server& server);

 private:
  void onDeed(const PlayerData& player, const Deed& deed);
  void tellWhoLeads();
  void announce(const char* key, const std::string& name, const std::string& hero = {});
  Server& _server;
};

}  // namespace qel
