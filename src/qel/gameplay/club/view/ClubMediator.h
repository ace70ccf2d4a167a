#pragma once

#include <cstdint>
#include <optional>

#include "protocol/club.h"
#include "qel/base/QelAreaViewMediator.h"
#include "qel/gameplay/club/api.h"

namespace qel {

class TopInfoWidget;

/// The clubhouse: a room whose furniture opens the club's screens. A player without a club sees the clubs to join
/// instead.
class ClubMediator : public QelAreaViewMediator {
 public:
  using QelAreaViewMediator::QelAreaViewMediator;
  void enterWithData(const ShowClub& data);
  void resumeWithData(const Payload&) override;
  std::string getBackdrop() const override { return {}; }

 private:
  void refresh();
  /// Refreshes the room, and asks the server for news and for what is left to do today.
  void refreshAndAsk();
  void takeNews(const protocol::club::Clubhouse& house);
  void showPhotos();
  void showClubBoss();
  std::string bossWaitText() const;
  void openDonation();
  void chooseIcon();
  void takeDailyGift();
  void showIfLocked(const std::string& furniture, std::string_view function);
  /// "3", or that it is done for today.
  std::string leftText(std::int64_t count) const;
  ClubSystem& _clubs = get<ClubSystem>();
  ShowClub _data;
  // Club arena fights left today; nullopt while the player can't fight there.
  std::optional<std::int64_t> _derbyFights;
  // The number of members when the photographs were last loaded.
  std::optional<int> _membersOnPhotos;
  TopInfoWidget* _top = nullptr;
  // The player was in a club at the last refresh.
  bool _inside = false;
};

}  // namespace qel
