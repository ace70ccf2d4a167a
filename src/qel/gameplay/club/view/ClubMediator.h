#pragma once

#include <cstdint>
#include <optional>

#include "protocol/club.h"
#include "qel/base/QelAreaViewMediator.h"
#include "qel/gameplay/club/api.h"

namespace qel {

class TopInfoWidget;

/// The clubhouse: a room whose furniture opens the club's screens. A player without a club sees a list of clubs
/// instead.
class ClubMediator : public QelAreaViewMediator {
 public:
  using QelAreaViewMediator::QelAreaViewMediator;
  void enterWithData(const ShowClub& data);
  void resumeWithData(const Payload&) override;
  std::string getBackdrop() const override { return {}; }
  bool canComeBack() const override { return true; }

 private:
  void refresh();
  /// Refreshes the room, and asks the server for the club's news and for what the player can still do there today.
  void refreshAndAsk();
  void takeNews(const protocol::club::Clubhouse& house);
  void showPhotos();
  void showClubBoss();
  std::string bossWaitText() const;
  void openDonation();
  void chooseIcon();
  void takeDailyGift();
  void showIfLocked(const std::string& furniture, std::string_view function);
  /// How often the player can still do something today, such as "3", or a text that he has done it.
  std::string leftText(std::int64_t count) const;
  ClubSystem& _clubs = get<ClubSystem>();
  ShowClub _data;
  // How many fights in the club arena the player has left today; nullopt while he can't fight there.
  std::optional<std::int64_t> _derbyFights;
  // The number of members when the photographs were last loaded.
  std::optional<int> _membersOnPhotos;
  TopInfoWidget* _top = nullptr;
  // The player was in a club at the last refresh.
  bool _inside = false;
};

}  // namespace qel
