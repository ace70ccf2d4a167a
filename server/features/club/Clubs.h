#pragma once

#include <functional>
#include <optional>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "common/Value.h"
#include "server/core/Kept.h"
#include "server/features/club/Club.h"

namespace qel {

class ClubTechnologyList;
class PlayerData;
class Server;

/// Who is in which club, for people and neighbours. Each club is a record of its own; the clubs of the town follow from
/// its seed and are kept only once a person has to do with them. server.get<Clubs>() is the only one.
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
  /// A new one that nobody is in yet.
  Club begin(std::string_view name, std::string_view icon);
  /// A new one, led by the player, with the first neighbours in it.
  Club found(PlayerData& player, std::string_view name, std::string_view icon);
  bool isNameTaken(std::string_view name) const;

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
  /// A neighbour changes clubs.
  void invite(std::string_view neighbour, Club& club);
  void leave(PlayerData& player, Club& club);
  void sendHome(std::string_view neighbour, Club& club);
  /// All people leave. Only a club of the town goes on without them.
  void disband(Club& club);
  /// Somebody goes: what the club owes him is settled now.
  void onLeaving(std::function<void(PlayerData&, Club&)> settle) { _leaving.push_back(std::move(settle)); }
  /// Somebody has come in.
  void onJoined(std::function<void(PlayerData&, Club&)> begin) { _joined.push_back(std::move(begin)); }
  /// A day of the club begins, before anybody does anything.
  void onClubDay(std::function<void(Club&)> begin) { _days.push_back(std::move(begin)); }
  /// The key goes to somebody: the leader becomes a helper, or a member when there are enough.
  void lead(const std::string& rid, Club& club);
  /// What only the leader sees of the club stands in his own data.
  void tellLeader(PlayerData& leader, const Club& club) const;
  /// Whoever has been there for a week may have the key of a neighbour.
  int askForKey(PlayerData& player, Club& club);
  /// A neighbour who could come into a person's club.
  bool isFree(std::string_view neighbour) const;

  /// Everybody who may want members, people's clubs first.
  std::vector<std::string> withChairs() const;
  std::vector<std::string> named(std::string_view part) const;
  /// Where a newcomer is best off; "" for nowhere.
  std::string bestFor(const PlayerData& player);

  /// All clubs with their levels, the highest first.
  std::vector<std::pair<std::int64_t, std::string>> byLevel() const;
  /// Of each club with so many members who may fight in the Derby: how strong its ten best are together. People's clubs
  /// are as strong as this morning.
  std::vector<std::pair<double, std::string>> strengths(std::size_t members) const;

  // --- what others learn
  ClubTechnologyList technologyOf(const Club& club) const;
  int memberLimit(const Club& club) const;
  /// So many people that not even a neighbour's chair is left.
  bool isFull(const Club& club) const;
  /// As protocol/club.h describes one; `member` sees more.
  Value describe(const Club& club, std::string_view forWhom) const;
  /// Puts a line into the log and the club's room in the chat.
  void note(Club& club, std::string_view key, Value params);
  /// To all people of the club who are here.
  void push(const Club& club, int op, const Value& data, std::string_view except = {}) const;
  /// To those who open the door.
  void pushHelpers(const Club& club, int op, const Value& data) const;
  std::int64_t today() const;
  /// When this game day began, in server seconds.
  std::int64_t todaySince() const;

 private:
  /// What lists need to know of a club without reading it.
  struct Card {
    std::string name, icon;
    int people = 0, limit = 0;
    std::string leader;
    int level = 0;  // of who leads
    int clubLevel = 1;
    std::int64_t seen = 0;  // the last day on which a person came
    bool open = true;
    std::vector<double> combats;  // of the ten best who may fight in the Derby, this morning
    FIELDS(name, icon, people, limit, leader, level, clubLevel, seen, open, combats)
  };
  std::optional<Card> cardOf(std::string_view clubId) const;
  void keepCard(const std::string& clubId, const Card& card);
  /// What follows from the record.
  void describeOn(Card& card, const Club& club) const;

  /// From 1; 0 for a club that people have founded.
  int townNumber(std::string_view clubId) const;
  std::string townId(int number) const;
  /// One that follows from the seed, as it is today.
  struct TownClub {
    Club grown;                          // with all who were there when the town began
    std::vector<std::string> residents;  // the most faithful first
    Club club;                           // without those who have moved
    Card card;                           // without a name until somebody asks for it
  };
  TownClub& townClub(int number) const;
  void seat(TownClub& one) const;
  void move(std::string_view neighbour, std::string_view clubId);

  std::vector<double> bestOf(const Club& club) const;
  /// All that days bring: gifts of neighbours, counts that begin anew. Gives the points that have grown.
  std::vector<std::string> passDays(Club& club) const;
  std::int64_t takePaperGifts(Club& club, ClubTechnologyList& points, std::int64_t day) const;
  void fillUp(Club& club);
  bool isNews(PlayerData& player) const;
  void settleKey(Club& club);
  void beginDay(PlayerData& player);
  bool passKeyOn(Club& club);
  std::string heirOf(const Club& club, std::string_view leaving) const;
  void close(const Club& club);

  Server& _server;
  Kept<Club> _kept;
  std::vector<std::function<void(PlayerData&, Club&)>> _leaving, _joined;
  std::vector<std::function<void(Club&)>> _days;
  mutable std::vector<TownClub> _town;
  mutable Value _townMoved;  // who had moved when they were seated
  mutable std::int64_t _townDay = -1;
};

}  // namespace qel
