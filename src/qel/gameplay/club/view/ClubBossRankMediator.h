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

/// The ranking for a club boss: players by the damage that they have dealt to him, or clubs by when they defeated him.
class ClubBossRankMediator : public QelPopupViewMediator {
 public:
  using QelPopupViewMediator::QelPopupViewMediator;
  void enterWithData(const ClubBossRank& data);

 private:
  using Came = std::function<void(std::optional<int>)>;
  void askHitters(int first, int last, const Came& came);
  void askClubs(int first, int last, const Came& came);
  Surface surfaceOf(const Node& row) const;
  void fill(Node& row, const protocol::club::BossDamageRanking::Hitter& hitter) const;
  void fill(Node& row, const protocol::club::BossDefeatRanking::ClubRow& club) const;
  ClubBossRank _data;
  std::vector<protocol::club::BossDamageRanking::Hitter> _hitters;
  std::vector<protocol::club::BossDefeatRanking::ClubRow> _clubs;
  // The player's role id, or the id of his club.
  std::string _own;
};

}  // namespace qel
