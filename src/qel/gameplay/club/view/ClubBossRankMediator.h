#pragma once

#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "engine/Skin.h"
#include "qel/base/QelPopupViewMediator.h"
#include "qel/gameplay/club/controller/ClubBossSystem.h"
#include "qel/gameplay/club/view/ClubViews.h"

namespace qel {

/// The ranking of a club boss: players by damage, or clubs by when they defeated him.
class ClubBossRankMediator : public QelPopupViewMediator {
 public:
  using QelPopupViewMediator::QelPopupViewMediator;
  void enterWithData(const ClubBossRank& data);

 private:
  using Came = std::function<void(std::optional<int>)>;
  void askHitters(int first, int last, const Came& came);
  void askClubs(int first, int last, const Came& came);
  Surface surfaceOf(const Node& row) const;
  void fill(Node& row, const protocol::club::Hitters::Hitter& hitter) const;
  void fill(Node& row, const protocol::club::Fellers::ClubRow& club) const;
  ClubBossRank _data;
  std::vector<protocol::club::Hitters::Hitter> _hitters;
  std::vector<protocol::club::Fellers::ClubRow> _clubs;
  // The player's role id, or the id of his club.
  std::string _own;
};

}  // namespace qel
