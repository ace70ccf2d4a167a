#pragma once

#include <string>
#include <vector>

#include "qel/base/QelAreaViewMediator.h"
#include "qel/gameplay/rank/api.h"

namespace qel {

class PagedList;

/// Any ranking on a full screen: the first three on the podium, the rest on the list, the player's own row always in
/// sight. What is ranked is for the classes below to say.
class RankListMediator : public QelAreaViewMediator {
 public:
  using QelAreaViewMediator::QelAreaViewMediator;

 protected:
  struct Ranking {
    int type = 0;
    std::string subId;
    std::string tab, value;  // text keys: its name, and what its values are
    int tabNumber = 1;
  };
  void showRankings(std::string_view title, std::vector<Ranking> rankings, int selected = 1);
  const Ranking& ranking() const { return _rankings[_chosen]; }
  std::string key() const { return protocol::rank::listKey(ranking().type, ranking().subId); }

 private:
  void showRanking(int tab);
  void showPodium();
  void askRows(int last, std::function<void(bool ok)> came);
  void fillRow(Node& row, const BaseRankRecord& record);
  void showPlayer(int rank);
  void bow();

  RankSystem& _ranks = get<RankSystem>();
  std::vector<Ranking> _rankings;
  std::size_t _chosen = 0;
  PagedList* _list = nullptr;
};

class RankMediator : public RankListMediator {
 public:
  using RankListMediator::RankListMediator;
  void enterWithData(const ShowRank& data);
  void onRemove() override;
};

class MythRankMediator : public RankListMediator {
 public:
  using RankListMediator::RankListMediator;
  void enterWithData(const ShowRank& data);
};

class ArenaGroupRankMediator : public RankListMediator {
 public:
  using RankListMediator::RankListMediator;
  void enterWithData(const ShowArenaGroupRank& data);
};

class SubRankMediator : public RankListMediator {
 public:
  using RankListMediator::RankListMediator;
  void enterWithData(const ShowSubRank& data);
};

class HeritageRankMediator : public RankListMediator {
 public:
  using RankListMediator::RankListMediator;
  void enterWithData();
};

/// Who has the strongest of one hero. Its list begins anew with every visit.
class HeroRankMediator : public RankListMediator {
 public:
  using RankListMediator::RankListMediator;
  void enterWithData(const ShowHeroRank& data);
  void onRemove() override;
};

}  // namespace qel
