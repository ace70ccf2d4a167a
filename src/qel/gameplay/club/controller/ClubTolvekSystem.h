#pragma once

#include <functional>
#include <string>
#include <vector>

#include "protocol/club.h"
#include "qel/base/Service.h"
#include "qel/gameplay/club/model/ClubTolvek.h"

namespace qel {

/// A pack has been opened again, so the day's totals have changed.
inline constexpr Event<> EVT_CLUB_TOLVEK_REOPEN_SUCC{"EVT_CLUB_TOLVEK_REOPEN_SUCC"};
/// The list of packs has changed, or the day is finished.
inline constexpr Event<> EVT_CLUB_TOLVEK_REWARD_CHANGE{"EVT_CLUB_TOLVEK_REWARD_CHANGE"};
struct TolvekAnnounces {
  bool isFirstRequest = false;
};
inline constexpr Event<TolvekAnnounces> EVT_CLUB_TOLVEK_RECEIVE_ANNOUNCE{"EVT_CLUB_TOLVEK_RECEIVE_ANNOUNCE"};

/// Tolvek's Trunk: its requests, and what other players have found. Callbacks run only after a success.
class ClubTolvekSystem : public Actor {
 public:
  explicit ClubTolvekSystem(Client& client);
  using Opened = std::function<void(const TolvekPack& pack)>;

  const ClubTolvek& getTolvek() const { return _tolvek; }

  void requestOpenNewPack(Opened opened, std::function<void()> failed = {});
  /// Opens pack `index`, from 1, again: for free, or after a question for diamonds. A tip tells when that isn't
  /// possible any more.
  void tryReopenPack(int index, Opened opened);
  /// Finishes the day and takes its rewards. Asks first while packs are still closed, because those would be lost.
  void tryFinish();
  void requestGetAnnounce(bool first = false);
  void requestTolvekRank(int first, int last, std::function<void()> came);

  using Announce = protocol::club::Finds::Find;
  /// The oldest first.
  const std::vector<Announce>& getAnnounceList() const { return _announces; }

  using RankRecord = protocol::club::GemRanking::Row;
  const std::vector<RankRecord>& getRanks() const { return _ranks; }
  /// Has no rank when the player has opened nothing today.
  const RankRecord& getOwnRank() const { return _ownRank; }

  /// Whether the player skips the opening animation; kept on this device.
  bool isSkipAnim() const;
  void setSkipAnim(bool skip);
  /// Sorts the gems of a pack, the best one last.
  static void sortQualityList(std::vector<int>& qualities);
  void playOpenGemsAudio(int quality) const;

 private:
  void requestFinish();
  ClubTolvek _tolvek;
  std::vector<Announce> _announces;
  std::vector<RankRecord> _ranks;
  RankRecord _ownRank;
};

}  // namespace qel
