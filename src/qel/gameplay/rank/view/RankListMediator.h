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
    // Text keys: its name, and what its values are.
    std::string tab, value;
    int tabNumber = 1;
    // As players' cards are asked for from here.
    std::string infoType = {};
  };
  void showRankings(std::string_view title, std::vector<Ranking> rankings, int selected = 1);
  const Ranking& ranking() const { return _rankings[_chosen]; }
  std::string key() const { return protocol::rank::listKey(ranking().type, ranking().subId); }

  /// What a row tells at its end, and the podium below a name.
  virtual std::string valueOf(const BaseRankRecord& record) const;
  /// The small line below a name: the club, unless something else matters more.
  virtual std::string homeOf(const BaseRankRecord& record) const;
  /// "No Club" for who is in none.
  std::string clubOf(const BaseRankRecord& record) const;
  virtual void fillRow(Node& row, const BaseRankRecord& record);
  /// The button below whoever leads.
  virtual bool mayBow(const BaseRankRecord& first) const;
  virtual bool hasBows() const;
  virtual void bow(const BaseRankRecord& first);

 private:
  void showRanking(int tab);
  void showPodium();
  void askRows(int last, std::function<void(bool ok)> came);
  void showPlayer(const BaseRankRecord* record);

  RankSystem& _ranks = get<RankSystem>();
  std::vector<Ranking> _rankings;
  std::size_t _chosen = 0;
  PagedList* _list = nullptr;
};

}  // namespace qel
