#pragma once

#include <cstdint>
#include <optional>

#include "protocol/club.h"
#include "qel/base/QelAreaViewMediator.h"
#include "qel/gameplay/club/api.h"

namespace qel {

class TopInfoWidget;

/// The clubhouse: one room whose furniture is the menu. Whoever is in no club stands in the street before the doors.
class ClubMediator : public QelAreaViewMediator {
 public:
  using QelAreaViewMediator::QelAreaViewMediator;
  void enterWithData(const ShowClub& data);
  void resumeWithData(const Payload&) override;
  std::string getBackdrop() const override { return {}; }

 private:
  void refresh();
  /// Asks what has happened, and what is left of the day.
  void lookAround();
  void takeNews(const protocol::club::Clubhouse& house);
  void showPhotos();
  void showClubBoss();
  std::string whenKnown() const;
  void passHat();
  void chooseIcon();
  void tapKettle();
  void showOpen(const std::string& furniture, std::string_view function);
  /// "3", or that it is done for today.
  std::string leftText(std::int64_t count) const;
  ClubSystem& _clubs = get<ClubSystem>();
  ShowClub _data;
  // Left today, while there are any.
  std::optional<std::int64_t> _derbyFights;
  // So many members there were when the photographs were hung.
  std::optional<int> _pictured;
  TopInfoWidget* _top = nullptr;
  bool _inside = false;
};

}  // namespace qel
