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
#include "server/core/StoredRecords.h"
#include "server/features/club/Club.h"
#include "server/features/club/ClubCard.h"

namespace qel {

class PlayerData;
class Server;
class TownClubs;

/// All clubs with their members, who are real players or neighbours, and what happens when somebody joins or leaves.
/// Each club is a record of its own. Those of the town (TownClubs) are stored only once a real player has changed
/// something there. server.get<Clubs>() is the only one.
///
/// Real players come first: a neighbour leaves when a real player needs the place.
class Clubs {
 public:
  explicit Clubs(Server& server);
  Clubs(const Clubs&) = delete;
  Clubs& operator=(const Clubs&) = delete;

  // --- for all features
  /// Id of the club that a real player or neighbour is in; "" for none.
  std::string clubOf(std::string_view roleId) const;
  std::string nameOf(std::string_view clubId) const;
  std::string iconOf(std::string_view clubId) const;
  std::string leaderOf(std::string_view clubId) const;
  /// Role ids of the members who are real players.
  std::vector<std::string> people(std::string_view clubId) const;
  /// All clubs with their levels, the highest first.
  std::vector<std::pair<std::int64_t, std::string>> byLevel() const;
  /// The number of the present game day.
  std::int64_t today() const;
  /// Server seconds when the present game day began.
  std::int64_t todayBegan() const;

  // --- the records
  /// The club as it is today; nullopt for an id that no club has.
  std::optional<Club> read(std::string_view clubId);
  /// The club that the player is in; nullopt for none.
  std::optional<Club> of(const PlayerData& player) { return read(clubOf(player)); }
  std::string clubOf(const PlayerData& player) const;
  /// Id of the club that the player was in at `time`, in server seconds. Only the present club and the one before are
  /// known; "" for earlier times, and for times at which the player was in none.
  std::string clubAt(const PlayerData& player, std::int64_t time) const;
  /// Stores a club that the caller has changed.
  void keep(const Club& club);
  /// The club as it was last stored, without the changes that days since then would bring; null when it is not stored.
  const Club* asKept(std::string_view clubId) const { return _kept.find(clubId); }
  /// Returns a new club without members, which the caller stores.
  Club createEmpty(std::string_view name, std::string_view icon);
  /// Makes and stores a new club that the player leads. The first neighbours join at once.
  Club create(PlayerData& player, std::string_view name, std::string_view icon);

  // --- joining and leaving
  /// Makes the player a member, and stores the club. Returns 0, or the ResultCode to refuse with.
  int join(PlayerData& player, Club& club);
  /// Makes an applicant a member, like join. His screen shows the club at once, and he gets a letter.
  int accept(PlayerData& applicant, Club& club);
  /// Whether the player's application to the club still stands: he has not withdrawn it, and is in no club.
  bool hasApplied(const PlayerData& applicant, const Club& club) const;
  /// Drops the player's applications that were not answered for a week. A player can have only a few at a time.
  void forgetOldApplications(PlayerData& player) const;
  // Secrets of players, both {club: server seconds}: clubs to which the player has applied, and clubs that have invited
  // the player.
  static constexpr const char *kApplications = "club.asked", *kInvitations = "club.invited";
  /// Whether the club has invited the player in the last seven days.
  bool isInvited(const PlayerData& player, std::string_view clubId) const;
  /// Declines an invitation. Until the game day ends, the player can still accept it, and the club can't invite him
  /// again.
  void declineForToday(PlayerData& player, std::string_view clubId) const;
  /// Makes the player leave, and stores the club, or closes it when nobody is left.
  void leave(PlayerData& player, Club& club);
  /// Makes all real players leave the club. If real players have founded it, it is closed.
  void disband(Club& club);
  /// `work` runs before a real player leaves a club, while he is still a member: for example to give him rewards that
  /// he has not taken.
  void onLeaving(std::function<void(PlayerData&, Club&)> work) { _leaving.push_back(std::move(work)); }
  /// `work` runs when a real player has joined a club.
  void onJoined(std::function<void(PlayerData&, Club&)> work) { _joined.push_back(std::move(work)); }
  /// `work` runs for each club once a game day, when the club is first read on that day.
  void onClubDay(std::function<void(Club&)> work) { _days.push_back(std::move(work)); }

  // --- neighbours
  /// Whether a neighbour may move to a club with real players.
  bool isFree(std::string_view neighbour) const;
  /// Moves a neighbour from his club into this one, which the caller stores.
  void addNeighbour(std::string_view neighbour, Club& club);
  /// Removes a neighbour from the club, and stores it.
  void removeNeighbour(std::string_view neighbour, Club& club);

  // --- who leads
  /// Makes a member the leader. The leader before becomes an elite member if the club has room for one, else a plain
  /// member. `left` is that leader, if he is out of the club already.
  void makeLeader(const std::string& rid, Club& club, std::string_view left = {});
  /// Writes the fields of the club that only its leader sees into the leader's own data.
  void storeForLeader(PlayerData& leader, const Club& club) const;
  /// A member asks to lead the club in place of a neighbour. He must have been a member for some days, see
  /// mayLeadClubFrom. Returns 0, or the ResultCode to refuse with.
  int askToLead(PlayerData& player, Club& club);

  // --- what clients are told
  /// The fields of a ClubInfo for the player `forWhom`. Members also get `techs` and `applyCount`.
  Value describe(const Club& club, std::string_view forWhom) const;
  protocol::club::ClubNow now(const Club& club, const PlayerData& player) const;
  /// Writes a line into the club's log and into its room in the chat. `key` is a text key.
  void note(Club& club, std::string_view key, Value params);
  /// Sends a push to all members who are online, except one.
  template <class Data>
  void push(const Club& club, const Push<Data>& push, const std::type_identity_t<Data>& data,
            std::string_view except = {}) const {
    for (PlayerData* player : peopleOnline(club, except)) player->push(push, data);
  }
  /// Like push, but for data that changes often: a client that is busy may miss it, since the next push replaces it.
  template <class Data>
  void tell(const Club& club, const Push<Data>& push, const std::type_identity_t<Data>& data,
            std::string_view except) const {
    _server.tell(peopleOnline(club, except), push, data);
  }
  /// Sends a push to the leader and the elite members who are online. They answer applicants.
  template <class Data>
  void pushToElite(const Club& club, const Push<Data>& push, const std::type_identity_t<Data>& data) const {
    for (PlayerData* player : peopleOnline(club))
      if (club.positionOf(player->roleId()) <= ClubPosition::kElite) player->push(push, data);
  }

  // --- for ClubFinder
  /// The cards of all clubs that are stored: {club: ClubCard}.
  const Value& cards() const;
  std::optional<ClubCard> cardOf(std::string_view clubId) const;

 private:
  void keepCard(const std::string& clubId, const ClubCard& card);
  std::vector<PlayerData*> peopleOnline(const Club& club, std::string_view except = {}) const;

  void beginClubDay(Club& club);
  void beginDay(PlayerData& player);
  void addDailyNeighbours(Club& club);
  /// Removes a neighbour from a full club, so that a real player can join.
  void makeRoom(Club& club);
  void greet(Club& club, const PlayerData& player);
  bool mayBeNews(PlayerData& player) const;
  void chooseWhoLeads(Club& club);
  bool replaceAbsentLeader(Club& club);
  std::string nextLeaderOf(const Club& club, std::string_view leaving) const;
  void close(const Club& club);

  Server& _server;
  TownClubs& _town;
  StoredRecords<Club> _kept;
  std::vector<std::function<void(PlayerData&, Club&)>> _leaving, _joined;
  std::vector<std::function<void(Club&)>> _days;
};

}  // namespace qel
