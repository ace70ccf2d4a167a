#pragma once

#include <string>

namespace qel {

class PlayerData;
class Server;
struct Deed;

/// What everybody should hear: who was cast, and who leads the ranking by now. It stands in the chat among the news,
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
