#pragma once

#include <functional>
#include <string>
#include <vector>

#include "protocol/club.h"
#include "qel/base/Service.h"
#include "qel/gameplay/club/model/ClubTolvek.h"

namespace qel {

/// A pack from Tolvek's Trunk was opened again, so the sums of the day have changed.
inline constexpr Event<> EVT_CLUB_TOLVEK_REOPEN_SUCC{"EVT_CLUB_TOLVEK_REOPEN_SUCC"};
/// The player has opened another pack from Tolvek's Trunk, or has finished the day.
inline constexpr Event<> EVT_CLUB_TOLVEK_REWARD_CHANGE{"EVT_CLUB_TOLVEK_REWARD_CHANGE"};
/// The server has sent what other players have found in Tolvek's Trunk.
struct TolvekAnnounces {
  // The answer to the first request of a screen, which shows several finds at once.
  bool isFirstRequest = false;
};
inline constexpr Event<TolvekAnnounces> EVT_CLUB_TOLVEK_RECEIVE_ANNOUNCE{"EVT_CLUB_TOLVEK_RECEIVE_ANNOUNCE"};

/// Tolvek's Trunk, from which each member of a club opens packs of gems: its requests, and what other players have
/// found. Callbacks run only after a success.
class ClubTolvekSystem : public Actor {
 public:
  explicit ClubTolvekSystem(Client& client);
  using Opened = std::function<void(const TolvekPack& pack)>;

  const ClubTolvek& getTolvek() const { return _tolvek; }

  void requestOpenNewPack(Opened opened, std::function<void()> failed = {});
  /// Opens the pack at place `index`, from 1, again. Where that costs diamonds, the player is asked first. When he
  /// can't open packs again any more, he reads so in a tip.
  void tryReopenPack(int index, Opened opened);
  /// Finishes the day and takes the rewards of all packs. While some are still closed, the player is asked first,
  /// because he can't open them any more after that.
  void tryFinish();
  /// Asks what players have found since the last answer. `first` is true when a screen has just opened.
  void requestGetAnnounce(bool first = false);
  void requestTolvekRank(int first, int last, std::function<void()> came);

  using Announce = protocol::club::Finds::Find;
  /// What players have found, the oldest find first.
  const std::vector<Announce>& getAnnounceList() const { return _announces; }

  using RankRecord = protocol::club::GemRanking::Row;
  const std::vector<RankRecord>& getRanks() const { return _ranks; }
  /// The player's own row in the ranking. Its rank is 0 when he has opened no pack today.
  const RankRecord& getOwnRank() const { return _ownRank; }

  /// Whether the player skips the animation of opening a pack. Stored on this device.
  bool isSkipAnim() const;
  void setSkipAnim(bool skip);
  /// Sorts the gem qualities of a pack, the best one last.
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
