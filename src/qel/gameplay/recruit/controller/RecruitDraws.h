#pragma once

#include <string>
#include <string_view>

#include "qel/base/Actor.h"
#include "qel/gameplay/develop/model/recruit/Recruit.h"

namespace qel {

/// Draws from the pools, and shows the result of each draw once: if its answer was lost, or the game ended before all
/// cards were turned over, then later. The player's custom data has the number of the last draw that was shown.
class RecruitDraws : public Actor {
 public:
  explicit RecruitDraws(Client& client);

  /// False for a pool of an activity that is over, and for an unknown id.
  bool isOpen(const std::string& poolId) const;
  /// The price of a draw. A player can choose to save his coupons for the pools of activities; then he pays in the
  /// usual pools without them.
  GrowthStep price(const std::string& poolId) const;
  /// The text on a button for a free draw, with the number of free draws that are left today.
  std::string freeDrawText(const std::string& poolId) const;
  /// What the player gets when a promised hero comes, in words: the hero's name, or his pieces if the player owns him.
  std::string promisedName(std::string_view heroId) const;
  /// In how many draws a pool promises its hero, or its next rare one: "A rare hero (SR) within 3 calls."; "" for a
  /// pool without a promise or a pool that is closed.
  std::string promiseText(const std::string& poolId) const;
  /// Whether the player keeps his coupons for the pools of activities.
  bool savesCoupons() const;
  void setSavesCoupons(bool saves);
  /// Draws from a pool. Asks first when diamonds have to cover missing coupons. The result opens as
  /// kRecruitHeroDiamondResultView.
  void draw(const std::string& poolId);
  /// The price of the last draw since the game was started.
  const Amounts& lastPrice() const { return _lastPrice; }
  bool hasUnseenDraw() const;
  /// Notes that the newest draw was shown to its end.
  void markSeen();

 private:
  void showUnseenDraw();
  bool savesCouponsAt(const std::string& poolId) const;
  void send(const std::string& poolId);
  Amounts _lastPrice;
  // Whether the screen with the result is about to open.
  bool _opening = false;
};

}  // namespace qel
