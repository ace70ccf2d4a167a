#pragma once

#include <functional>
#include <optional>
#include <string>
#include <string_view>
#include <type_traits>
#include <utility>
#include <vector>

#include "common/Value.h"
#include "protocol/club.h"
#include "server/core/Kept.h"
#include "server/features/club/Club.h"
#include "server/features/club/ClubCard.h"

namespace qel {

class PlayerData;
class Server;
class TownClubs;

/// All clubs with their members, who are real players (`people`) or neighbours, and what happens when somebody joins or
/// leaves. Each club is a record of its own; those of the town (TownClubs) are stored only once a real player has to do
/// with them. server.get<Clubs>() is the only one.
///
/// Real players come first: a neighbour leaves when a real player needs the place.
class Clubs {
 public:
  explicit Clubs(Server& server);
  Clubs(const Clubs&) = delete;
  Clubs& operator=(const Clubs&) = delete;

  // --- for all features
  /// Id of the club that somebody is in; "" for none.
  std::string clubOf(std::string_view roleId) const;
  std::string nameOf(std::string_view clubId) const;
  std::string iconOf(std::string_view clubId) const;
  std::string leaderOf(std::string_view clubId) const;
  /// Role ids of the members who are real players.
  std::vector<std::string> people(std::string_view clubId) const;
  /// All clubs with their levels, the highest first.
  std::vector<std::pair<std::int64_t, std::string>> byLevel() const;
  std::int64_t today() const;
  /// When this game day began, in server seconds.
  std::int64_t todayBegan() const;

  // --- the records
  /// The club as it is today; nothing for an id that no club has.
  std::optional<Club> read(std::string_view clubId);
  /// The club that the player is in; nothing for none.
  std::optional<Club> of(const PlayerData& player) { return read(clubOf(player)); }
  std::string clubOf(const PlayerData& player) const;
  /// The club that the player was in at a moment of the past, in server seconds; "" before the last two clubs.
  std::string clubAt(const PlayerData& player, std::int64_t time) const;
  /// Stores a club that was changed.
  void keep(const Club& club);
  /// The club as it was stored last, without what the days since have changed; null for one that is not stored.
  const Club* asKept(std::string_view clubId) const { return _kept.find(clubId); }
  /// A new club without members.
  Club createEmpty(std::string_view name, std::string_view icon);
  /// A new club, led by the player, with the first neighbours in it.
  Club create(PlayerData& player, std::string_view name, std::string_view icon);

  // --- joining and leaving. These functions store the club. An int is 0, or the ResultCode to refuse with.
  int join(PlayerData& player, Club& club);
  /// Accepts a player who has applied. The player's screen shows the club at once, and a letter tells of it.
  int accept(PlayerData& applicant, Club& club);
  /// True while the player still wants to join: the question was not taken back, and no other club was found.
  bool hasApplied(const PlayerData& applicant, const Club& club) const;
  /// Drops the player's questions that no club has answered for a week, so that they don't hinder new ones.
  void forgetOldApplications(PlayerData& player) const;
  // Secrets of players, {club: server seconds}: clubs that the player has asked, and that have invited the player.
  static constexpr const char *kApplications = "club.asked", *kInvitations = "club.invited";
  /// An invitation holds for a week.
  bool isInvited(const PlayerData& player, std::string_view clubId) const;
  /// Declines an invitation. The player may still accept it until the game day ends, and the club can't invite again
  /// before.
  void declineForToday(PlayerData& player, std::string_view clubId) const;
  void leave(PlayerData& player, Club& club);
  /// Makes all real players leave. A club of the town goes on without them, any other one is closed.
  void disband(Club& club);
  /// `pay` runs before a player leaves, and settles what the club owes.
  void onLeaving(std::function<void(PlayerData&, Club&)> pay) { _leaving.push_back(std::move(pay)); }
  /// `begin` runs when a player has joined.
  void onJoined(std::function<void(PlayerData&, Club&)> begin) { _joined.push_back(std::move(begin)); }
  /// `begin` runs once a game day for each club, before anything else happens there.
  void onClubDay(std::function<void(Club&)> begin) { _days.push_back(std::move(begin)); }

  // --- neighbours
  /// True for a neighbour who could move to a club with real players.
  bool isFree(std::string_view neighbour) const;
  /// Moves a neighbour into this club, which the caller stores.
  void addNeighbour(std::string_view neighbour, Club& club);
  void removeNeighbour(std::string_view neighbour, Club& club);

  // --- who leads
  /// Makes a member the leader. The one before becomes a helper (kElite) if there is room, else a plain member.
  void makeLeader(const std::string& rid, Club& club);
  /// Writes what only the leader sees of the club into the leader's own data.
  void storeForLeader(PlayerData& leader, const Club& club) const;
  /// A member asks to lead in place of a neighbour, which takes some days in the club (leadsClubFrom). 0, or the
  /// ResultCode to refuse with.
  int askToLead(PlayerData& player, Club& club);

  // --- what clients are told
  /// The fields of a ClubInfo. Members get more of them than others.
  Value describe(const Club& club, std::string_view forWhom) const;
  protocol::club::ClubNow now(const Club& club, const PlayerData& player) const;
  /// Puts a line into the log and the club's room in the chat.
  void note(Club& club, std::string_view key, Value params);
  /// Sends news to all members who are online.
  template <class Data>
  void push(const Club& club, const Push<Data>& push, const std::type_identity_t<Data>& data,
            std::string_view except = {}) const {
    for (PlayerData* player : peopleOnline(club, except)) player->push(push, data);
  }
  /// The same for news that comes often. It may get lost, because the next one replaces it.
  template <class Data>
  void tell(const Club& club, const Push<Data>& push, const std::type_identity_t<Data>& data,
            std::string_view except) const {
    _server.tell(peopleOnline(club, except), push, data);
  }
  /// Sends news to the leader and the helpers who are online, since they answer those who want to join.
  template <class Data>
  void pushToElite(const Club& club, const Push<Data>& push, const std::type_identity_t<Data>& data) const {
    for (PlayerData* player : peopleOnline(club))
      if (club.positionOf(player->roleId()) <= ClubPosition::kElite) player->push(push, data);
  }

  // --- for ClubFinder
  /// {club: ClubCard} of all clubs that are stored.
  const Value& cards() const;
  std::optional<ClubCard> cardOf(std::string_view clubId) const;

 private:
  void keepCard(const std::string& clubId, const ClubCard& card);
  std::vector<PlayerData*> peopleOnline(const Club& club, std::string_view except = {}) const;

  void beginClubDay(Club& club);
  void beginDay(PlayerData& player);
  void addDailyNeighbours(Club& club);
  /// Removes a neighbour, so that a real player can join.
  void makeRoom(Club& club);
  void greet(Club& club, const PlayerData& player);
  bool mayBeNews(PlayerData& player) const;
  void chooseWhoLeads(Club& club);
  bool replaceAbsentLeader(Club& club);
  std::string nextLeaderOf(const Club& club, std::string_view leaving) const;
  void close(const Club& club);

  Server& _server;
  TownClubs& _town;
  Kept<Club> _kept;
  std::vector<std::function<void(PlayerData&, Club&)>> _leaving, _joined;
  std::vector<std::function<void(Club&)>> _days;
};

}  // namespace qel
