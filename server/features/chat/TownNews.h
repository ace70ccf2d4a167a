#pragma once

#include <string>

namespace qel {

class PlayerData;
class Server;
struct Deed;

/// News for everybody: rare heroes that players have drawn, and who leads the ranking by now. They are in the chat,
/// where features add their own with ChatHall::news.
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
