#pragma once

#include <cstdint>
#include <map>
#include <memory>
#include <string>
#include <vector>

#include "common/Value.h"
#include "protocol/club.h"
#include "qel/gameplay/club/model/ClubInfo.h"

namespace qel {

/// What a PagedClubRecords lists: members, applicants, players who could be invited, or clubs.
enum class ClubRecordType { kMember, kAudit, kInvite, kClub, kApply };

/// A player in a club's list: a member, an applicant, or somebody who could be invited.
struct ClubMemberRecord {
  /// Fields that `data` lacks keep their values.
  void synchronize(const Value& data);

  int rank = -1;
  std::string rid, nickname, headImg, headFrame, groupId, slogan, avatar;
  int level = 0, vip = 0;
  double combat = 0;
  // The player's team: [[hero, level, star, quality]].
  Value heroes;
  // A neighbour is played by the server.
  bool online = false, isNeighbour = false;
  // Server seconds when the player was last online; 0 while that is unknown.
  std::int64_t lastOnlineTime = 0;
  ClubPosition position = ClubPosition::kNone;
  // Server seconds when a member joined the club, and when an applicant applied.
  std::int64_t joined = 0, applyTime = 0;
  // How often a member has donated to the club since Monday.
  int gifts = 0;
  // The club has invited this player.
  bool isInvited = false;
  // The player of this client has cheered for this member today.
  bool cheered = false;

  // --- only for the card of a player: whoever opens the card sets these
  std::string unionName;
  // The card shows unionName, the player's club, or if that is empty, that he is in none.
  bool hasUnion = false;
  // The card has buttons to report the player, and to put him on the blacklist.
  bool hasReport = false, blacklist = false;

  template <class F>
  void fields(F& f) {
    f("rank", rank), f("rid", rid), f("nickname", nickname), f("headImg", headImg), f("headFrame", headFrame);
    f("groupId", groupId), f("manifesto", slogan), f("slogan", slogan), f("avatar", avatar), f("level", level);
    f("vipLevel", vip), f("vip", vip), f("combat", combat), f("heroes", heroes), f("online", online);
    f("paper", isNeighbour), f("lastOfflineTime", lastOnlineTime), f("position", position), f("joined", joined);
    f("applyTime", applyTime), f("gifts", gifts), f("isInvited", isInvited), f("cheered", cheered);
    f("hasReport", hasReport), f("blacklist", blacklist);
  }
};

/// A list that the server sends page by page, such as a club's members. Records are known by their rank, from 1.
template <class Record>
class PagedClubRecords {
 public:
  static constexpr int kRequestRankCountPerTime = 20, kMaxCount = 30000;
  explicit PagedClubRecords(ClubRecordType type) : _recordType(type) {}

  /// Takes a page from the server. Records that are known already are changed in place, and none is removed.
  void synchronize(const protocol::club::Rows& data, std::int64_t lastSyncTime = 0) {
    if (data.pr) _selfRecord = std::make_unique<Record>(), _selfRecord->synchronize(*data.pr);
    int place = 0;
    for (const Value& row : data.lb) {
      ++place;
      // The order of players who could be invited changes each time, so they are known by their place in the page.
      const bool byPlace = _recordType == ClubRecordType::kInvite || !row.has("rank");
      _list[byPlace ? place : row["rank"].asInt()].synchronize(row);
    }
    _dataEnough = place >= kRequestRankCountPerTime;
    _lastSyncTime = lastSyncTime;
    invitationTotalNum = data.total.value_or(invitationTotalNum);
    hasApplyCount = data.hasApplyCount.value_or(hasApplyCount);
  }
  void cleanUp() {
    _list.clear();
    _selfRecord.reset();
    _lastSyncTime = 0, _dataEnough = true, lastQueryApplyTs = -1;
  }

  ClubRecordType getRecordType() const { return _recordType; }
  const std::map<int, Record>& getList() const { return _list; }
  /// The record with this rank; null when there is none.
  const Record* getRecordByRank(int rank) const {
    const auto found = _list.find(rank);
    return found == _list.end() ? nullptr : &found->second;
  }
  const Record* getSelfRecord() const { return _selfRecord.get(); }
  /// Counts the records from rank 1 up to the first gap.
  int getRecordCount() const {
    int count = 0;
    while (_list.contains(count + 1)) ++count;
    return count;
  }
  bool hasData() const { return !_list.empty(); }
  /// True when the last page was full, so that there may be another one.
  bool getDataEnough() const { return _dataEnough; }
  std::int64_t getLastSyncTime() const { return _lastSyncTime; }

  /// Removes a player. Everybody with a lower rank moves up by one.
  void removeByRid(std::string_view rid) {
    std::map<int, Record> left;
    for (auto& [rank, record] : _list)
      if (record.rid != rid) left[static_cast<int>(left.size()) + 1] = std::move(record);
    _list = std::move(left);
  }
  void markInvited(std::string_view rid) {
    for (auto& [rank, record] : _list)
      if (record.rid == rid) record.isInvited = true;
  }
  void markCheered(std::string_view rid) {
    for (auto& [rank, record] : _list)
      if (record.rid == rid) record.cheered = true;
  }

  /// Only for applicants: server seconds when the player last opened the list. Those who have applied since then are
  /// marked as new. -1 before he first opens it.
  std::int64_t lastQueryApplyTs = -1;
  /// How many players the club could invite, on all pages.
  int invitationTotalNum = 0;
  /// How many applicants the club has, on all pages.
  int hasApplyCount = 0;

 private:
  ClubRecordType _recordType;
  std::map<int, Record> _list;
  std::unique_ptr<Record> _selfRecord;
  bool _dataEnough = true;
  std::int64_t _lastSyncTime = 0;
};

using ClubRecordList = PagedClubRecords<ClubMemberRecord>;

}  // namespace qel
