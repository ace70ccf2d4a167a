#pragma once

#include <functional>
#include <string>
#include <vector>

#include "protocol/club.h"
#include "qel/base/Service.h"
#include "qel/gameplay/club/model/ClubTolvek.h"

namespace qel {

/// Another pack has been opened again, and the sums are other ones.
inline constexpr Event<> EVT_CLUB_TOLVEK_REOPEN_SUCC{"EVT_CLUB_TOLVEK_REOPEN_SUCC"};
/// There are other packs, or the day is finished.
inline constexpr Event<> EVT_CLUB_TOLVEK_REWARD_CHANGE{"EVT_CLUB_TOLVEK_REWARD_CHANGE"};
struct TolvekAnnounces {
  bool isFirstRequest = false;
};
inline constexpr Event<TolvekAnnounces> EVT_CLUB_TOLVEK_RECEIVE_ANNOUNCE{"EVT_CLUB_TOLVEK_RECEIVE_ANNOUNCE"};

/// Tolvek's Trunk for its screens: the requests, and what others have found. Callbacks run after a success alone.
class ClubTolvekSystem : public Actor {
 public:
  explicit ClubTolvekSystem(Client& client);
  using Opened = std::function<void(const TolvekPack& pack)>;

  const ClubTolvek& getTolvek() const { return _tolvek; }

  void requestOpenNewPack(Opened opened, std::function<void()> failed = {});
  /// For free, or after a question for Prisms. Says so when nothing is left.
  void tryReopenPack(int index, Opened opened);
  /// Takes the day's things. Asks first while packs are still closed, for those would be lost.
  void tryFinish();
  void requestGetAnnounce(bool first = false);
  void requestTolvekRank(int first, int last, std::function<void()> came);

  using Announce = protocol::club::Finds::Find;
  /// The oldest first.
  const std::vector<Announce>& getAnnounceList() const { return _announces; }

  using RankRecord = protocol::club::Finders::Finder;
  const std::vector<RankRecord>& getRanks() const { return _ranks; }
  /// Without a place for who has opened nothing today.
  const RankRecord& getOwnRank() const { return _ownRank; }

  /// The player's choice to see results at once; it stays on this device.
  bool isSkipAnim() const;
  void setSkipAnim(bool skip);
  /// The finest bead comes last.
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
