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

/// Who is in which club, for people and neighbours, and what comes of it when somebody comes or goes. Each club is a
/// record of its own; those of the town (TownClubs) are kept only once a person has to do with them.
/// server.get<Clubs>() is the only one.
///
/// People come first: a neighbour never keeps a chair that a person wants.
class Clubs {
 public:
  explicit Clubs(Server& server);
  Clubs(const Clubs&) = delete;
  Clubs& operator=(const Clubs&) = delete;

  // --- for whoever has to do with clubs
  /// "" for who is in none.
  std::string clubOf(std::string_view roleId) const;
  std::string nameOf(std::string_view clubId) const;
  std::string iconOf(std::string_view clubId) const;
  std::string leaderOf(std::string_view clubId) const;
  /// The members who are people.
  std::vector<std::string> people(std::string_view clubId) const;
  /// All clubs with their levels, the highest first.
  std::vector<std::pair<std::int64_t, std::string>> byLevel() const;
  std::int64_t today() const;
  /// When this game day began, in server seconds.
  std::int64_t todaySince() const;

  // --- the records
  /// As it is today. Nothing for an id that no club has.
  std::optional<Club> read(std::string_view clubId);
  /// The player's own.
  std::optional<Club> of(const PlayerData& player) { return read(clubOf(player)); }
  std::string clubOf(const PlayerData& player) const;
  /// The club that the player was in at a moment of the past, in server seconds; of the last two, or "".
  std::string clubAt(const PlayerData& player, std::int64_t time) const;
  /// Stores what has changed in it.
  void keep(const Club& club);
  /// As it was stored last, without what days have brought since; null for one that is not kept.
  const Club* asKept(std::string_view clubId) const { return _kept.find(clubId); }
  /// A new one that nobody is in yet.
  Club begin(std::string_view name, std::string_view icon);
  /// A new one, led by the player, with the first neighbours in it.
  Club found(PlayerData& player, std::string_view name, std::string_view icon);

  // --- coming and going. They keep the club; 0, or the ResultCode to refuse with.
  int join(PlayerData& player, Club& club);
  /// Somebody who has asked for it: his screen shows the house at once, and a letter waits for him if he is away.
  int letIn(PlayerData& applicant, Club& club);
  /// His question is still open: he has neither taken it back nor found another club.
  bool isAsking(const PlayerData& applicant, const Club& club) const;
  /// Questions stand for a week. Those that nobody has answered hinder no others.
  void forgetOldQuestions(PlayerData& player) const;
  // Secrets of players, {club: server seconds}.
  static constexpr const char *kAsked = "club.asked", *kInvited = "club.invited";
  /// For a week.
  bool isInvited(const PlayerData& player, std::string_view clubId) const;
  /// Until the day turns he may still change his mind, and the club can't ask him again.
  void sayNotToday(PlayerData& player, std::string_view clubId) const;
  void leave(PlayerData& player, Club& club);
  /// All people leave. Only a club of the town goes on without them.
  void disband(Club& club);
  /// Somebody goes: what the club owes him is settled now.
  void onLeaving(std::function<void(PlayerData&, Club&)> pay) { _leaving.push_back(std::move(pay)); }
  /// Somebody has come in.
  void onJoined(std::function<void(PlayerData&, Club&)> begin) { _joined.push_back(std::move(begin)); }
  /// A day of the club begins, before anybody does anything.
  void onClubDay(std::function<void(Club&)> begin) { _days.push_back(std::move(begin)); }

  // --- neighbours
  /// One who could come into a person's club.
  bool isFree(std::string_view neighbour) const;
  /// He changes clubs.
  void invite(std::string_view neighbour, Club& club);
  void sendHome(std::string_view neighbour, Club& club);

  // --- the key
  /// It goes to somebody: the leader becomes a helper, or a member when there are enough.
  void lead(const std::string& rid, Club& club);
  /// What only the leader sees of the club stands in his own data.
  void tellLeader(PlayerData& leader, const Club& club) const;
  /// Whoever has been there for a week may have the key of a neighbour. 0, or the ResultCode to refuse with.
  int askForKey(PlayerData& player, Club& club);

  // --- what others learn
  /// What a ClubInfo is made of; members see more.
  Value describe(const Club& club, std::string_view forWhom) const;
  protocol::club::ClubNow now(const Club& club, const PlayerData& player) const;
  /// Puts a line into the log and the club's room in the chat.
  void note(Club& club, std::string_view key, Value params);
  /// To all people of the club who are here.
  template <class Data>
  void push(const Club& club, const Push<Data>& push, const std::type_identity_t<Data>& data,
            std::string_view except = {}) const {
    for (PlayerData* player : peopleHere(club, except)) player->push(push, data);
  }
  /// The same for what many do all evening: the next one says it anew, so it need not arrive.
  template <class Data>
  void tell(const Club& club, const Push<Data>& push, const std::type_identity_t<Data>& data,
            std::string_view except) const {
    _server.tell(peopleHere(club, except), push, data);
  }
  /// To those who open the door.
  template <class Data>
  void pushHelpers(const Club& club, const Push<Data>& push, const std::type_identity_t<Data>& data) const {
    for (PlayerData* player : peopleHere(club))
      if (club.positionOf(player->roleId()) <= ClubPosition::kElite) player->push(push, data);
  }

  // --- for ClubStreet
  /// {club: ClubCard} of all that are kept.
  const Value& cards() const;
  std::optional<ClubCard> cardOf(std::string_view clubId) const;

 private:
  void keepCard(const std::string& clubId, const ClubCard& card);
  std::vector<PlayerData*> peopleHere(const Club& club, std::string_view except = {}) const;

  void beginClubDay(Club& club);
  void beginDay(PlayerData& player);
  void fillUp(Club& club);
  /// Somebody's chair goes to a person.
  void makeRoom(Club& club);
  void greet(Club& club, const PlayerData& player);
  bool isNews(PlayerData& player) const;
  void giveKeyToWhoAsked(Club& club);
  bool passKeyOn(Club& club);
  std::string heirOf(const Club& club, std::string_view leaving) const;
  void close(const Club& club);

  Server& _server;
  TownClubs& _town;
  Kept<Club> _kept;
  std::vector<std::function<void(PlayerData&, Club&)>> _leaving, _joined;
  std::vector<std::function<void(Club&)>> _days;
};

}  // namespace qel
