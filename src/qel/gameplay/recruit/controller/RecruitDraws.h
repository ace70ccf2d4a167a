#pragma once

#include <string>
#include <string_view>

#include "qel/base/Actor.h"
#include "qel/gameplay/develop/model/recruit/Recruit.h"

namespace qel {

/// Sees to it that every draw is shown once: also when its answer was lost, and when the game ended while the cards
/// were still being turned over. The player's notes tell up to which draw everything was seen.
class RecruitDraws : public Actor {
 public:
  explicit RecruitDraws(Client& client);

  /// What a draw costs this player, who may save Invitations for the castings that don't run every day.
  GrowthStep price(const std::string& poolId) const;
  /// The words on a button that calls for nothing, and how often it still does today.
  std::string freeCall(const std::string& poolId) const;
  /// Of a casting that promises one hero: the hero's name, or that Snippets come, for whoever is there already.
  std::string whatComes(std::string_view heroId) const;
  /// How far the next rare hero is, where the casting promises one: "An SR hero within 3 calls."
  std::string promise(const std::string& poolId) const;
  bool savesCoupons() const;
  void setSavesCoupons(bool saves);
  /// Where Invitations are too few it asks before Prisms stand in for them. The result comes as a screen.
  void draw(const std::string& poolId);
  /// Of the last one since the game began.
  const Amounts& lastPrice() const { return _lastPrice; }
  bool hasUnseenDraw() const;
  /// All cards lie open.
  void markSeen();

 private:
  void showUnseenDraw();
  bool savesCouponsAt(const std::string& poolId) const;
  void send(const std::string& poolId);
  Amounts _lastPrice;
  // The screen is on its way.
  bool _opening = false;
};

}  // namespace qel
